import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonMenu } from '@ionic/angular/ion-menu';
import { injectUser } from '../account/signed-in';
import { isNativeApp } from '../core/device/platform';
import { FirstPageService } from '../core/first-page.service';
import { loadWhenWanted } from '../core/load-when-wanted';
import { ReelPlayerComponent } from '../engagement/reels/reel-player.component';
import { ReelPlayerService } from '../engagement/reels/reel-player.service';
import { AssistantLauncher } from '../frame/assistant/assistant-launcher.service';
import { CircularMenuComponent } from '../frame/menus/circular-menu/circular-menu.component';
import { InTurnDirective } from '../frame/menus/in-turn.directive';
import { SideMenuComponent } from '../frame/menus/side-menu/side-menu.component';
import { SectionServices } from '../frame/sections';
import { BackToQuestionComponent } from '../planner/recent/back-to-question.component';
import { MinimisedSessionComponent } from '../planner/recent/minimised-session.component';
import { FabService } from '../ui/fab.service';
import { BaseModalNavComponent } from '../ui/modal/base-modal-nav.component';
import { injectTouch } from '../ui/screen-width';
import { OtherTabsService } from './other-tabs.service';
import { ParamModalService } from './param-modal.service';
import { PostLoginDutiesService } from './post-login-duties.service';

/** Menus and bars that only signed-in users have around their pages. Loads after the sign-in. */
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
  protected readonly isTouch = injectTouch();
  /** Width in px where a swipe opens the menu. Browsers need their edge for their own swipe back. */
  protected readonly edge = isNativeApp() ? 20 : 0;
  protected readonly firstPage = inject(FirstPageService);
  /** Whether an advert is due. Its player loads only then. */
  protected readonly interstitial = toSignal(inject(ReelPlayerService).showInterstitialBehaviour);
  /**
   * Whether the user has opened the side menu. Its content is then shown even if the first page is
   * still loading.
   */
  protected readonly isWanted = signal(false);
  /** Whether the bars for a minimised plan and for an unfinished question have loaded. */
  protected readonly haveBars = loadWhenWanted(async () => {
    await this.firstPage.whole;
    await Promise.all([
      import('../planner/recent/minimised-session.component'),
      import('../planner/recent/back-to-question.component'),
    ]);
  }, this.firstPage.isLoaded);

  constructor() {
    inject(ParamModalService).setup();
    inject(PostLoginDutiesService).start();
    inject(OtherTabsService).start();
    void inject(AssistantLauncher).followQuestions();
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
