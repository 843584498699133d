import { Component, computed, effect, inject, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../account/signed-in';
import { SportChoiceService } from '../account/sport-choice.service';
import { HeldLocation } from '../core/held-location';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { injectPlace } from '../ui/place';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { whenClosed } from '../viewer/split-view/when-closed';
import { communitySport } from './community-address';
import { CommunityComponent } from './community.component';
import { CommunityService } from './community.service';

/** The community tab: the sport's public drawings, and the open one beside or over them. */
@Component({
  selector: 'app-community-main',
  imports: [CommunityComponent, SplitViewComponent, TranslatePipe],
  template: `
    <app-split-view
      [column]="community"
      [heading]="'tabs.community' | translate"
      stack="rightSideNavCom"
      [isOfSport]="true"
    >
      <app-community [link]="link()" (linkExpired)="showAddress()" />
    </app-split-view>
  `,
})
export class CommunityMainComponent {
  private readonly held = inject(HeldLocation);
  private readonly router = inject(Router);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  protected readonly community = inject(CommunityService);

  private readonly place = injectPlace<{ sportName?: string; publishId?: string }>(
    () => CommunityMainComponent,
  );
  private readonly haveSports = toSignal(this.sports.didLoad, { initialValue: false });
  private readonly sport = injectSport();
  private readonly named = computed(() => {
    const { sportName } = this.place();
    return this.haveSports() && sportName ? communitySport(this.sports, sportName) : undefined;
  });
  /**
   * The drawing in the address; undefined until its sport is the current one. A new object each time
   * the user comes to that address.
   */
  protected readonly link = computed(() => {
    const { publishId: id } = this.place();
    const isThere = this.named()?.sportCodeId === this.sport().sportCodeId;
    return isThere && id ? { id } : undefined;
  });
  private readonly list = viewChild(CommunityComponent);
  private readonly split = viewChild(SplitViewComponent);
  readonly isOpen = computed(() => !!this.split()?.isOpen());

  constructor() {
    const chooseSport = () => {
      const sport = this.named();
      if (sport) void this.sportChoice.setSport(sport.sportCodeId);
    };
    effect(chooseSport);
    // A link may lead back to the same drawing after the user has chosen another sport.
    effect(() => {
      if (this.place().publishId) untracked(chooseSport);
    });
    effect(() => {
      this.sport();
      if (!location.pathname.includes('_')) untracked(() => this.showAddress());
    });
    whenClosed(this, () => this.list()?.isAwaited() || this.showAddress());
  }

  ionViewWillEnter(): void {
    this.list()?.lookAgain();
  }

  /** Puts the current sport into the browser's address, so that it can be shared and reloaded. */
  protected showAddress(): void {
    const { sportNameHypenated, sportCodeId } = this.sport();
    if (!sportCodeId || !this.router.url.includes('/community')) return;
    if (this.place().publishId && !this.router.currentNavigation()) {
      // The router must forget the drawing, too, or the same link would not open it again.
      const extras = { replaceUrl: true, state: history.state as object };
      void this.router.navigate(['/app/community', sportNameHypenated], extras);
    } else {
      this.held.show(`/kv/app/community/${sportNameHypenated}`);
    }
  }
}
