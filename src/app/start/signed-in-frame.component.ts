import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonMenu } from '@ionic/angular/ion-menu';
import { FabService } from '../ui/fab.service';
import { InTurnDirective } from '../frame/menus/in-turn.directive';
import { CircularMenuComponent } from '../frame/menus/circular-menu/circular-menu.component';
import { SideMenuComponent } from '../frame/menus/side-menu/side-menu.component';
import { BaseModalNavComponent } from '../ui/modal/base-modal-nav.component';
import { ReelPlayerComponent } from '../engagement/reels/reel-player.component';
import { ReelPlayerService } from '../engagement/reels/reel-player.service';
import { SectionServices } from '../frame/sections';
import { BackToQuestionComponent } from '../planner/recent/back-to-question.component';
import { MinimisedSessionComponent } from '../planner/recent/minimised-session.component';
import { FirstPageService } from '../core/first-page.service';
import { latePart } from '../core/late-part';
import { injectUser } from '../account/signed-in';
import { OtherTabsService } from './other-tabs.service';
import { ParamModalService } from './param-modal.service';
import { PostLoginDutiesService } from './post-login-duties.service';

/** What only signed-in users have around their pages; it loads once somebody is signed in. */
@Component({
  selector: 'app-signed-in-frame',
  imports: [
    BackToQuestionComponent,
    BaseModalNavComponent,
    CircularMenuComponent,
    InTurnDirective,
    IonMenu,
    MinimisedSessionComponent,
    ReelPlayerComponent,
  ],
  templateUrl: './signed-in-frame.component.html',
  styleUrl: './signed-in-frame.component.scss',
})
export class SignedInFrameComponent {
  private readonly fab = inject(FabService);
  private readonly sections = inject(SectionServices);
  protected readonly currentUser = injectUser();
  protected readonly sideMenu = SideMenuComponent;
  protected readonly firstPage = inject(FirstPageService);
  /** The player of adverts in between sleeps until the first one is wanted. */
  protected readonly interstitial = toSignal(inject(ReelPlayerService).showInterstitialBehaviour);
  /** Whoever opens the side menu before that need not wait. */
  protected readonly isWanted = signal(false);
  /** The strips of what waits while its author looks for something. */
  protected readonly haveWaiting = latePart(async () => {
    await this.firstPage.whole;
    await Promise.all([
      import('../planner/recent/minimised-session.component'),
      import('../planner/recent/back-to-question.component'),
    ]);
  }, this.firstPage.isThere);

  constructor() {
    inject(ParamModalService).setup();
    inject(PostLoginDutiesService).start();
    inject(OtherTabsService).start();
  }

  protected async onWillOpen(): Promise<void> {
    this.isWanted.set(true);
    this.fab.setMenuOpen(true);
    if (this.currentUser().user) (await this.sections.get('recentPlans'))?.loadPlans();
  }

  protected onDidClose(): void {
    this.fab.setMenuOpen(false);
  }
}
