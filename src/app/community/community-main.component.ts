import { Component, computed, effect, inject, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../account/signed-in';
import { SportChoiceService } from '../account/sport-choice.service';
import { AppPlatformLocation } from '../core/app-platform-location';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { injectRouteParams, namedItem } from '../ui/route-params';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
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
      (closing)="forgetItem()"
    >
      <app-community [link]="link()" (linkExpired)="forgetItem()" />
    </app-split-view>
  `,
})
export class CommunityMainComponent {
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly router = inject(Router);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  protected readonly community = inject(CommunityService);

  private readonly params = injectRouteParams<{ sportName?: string; publishId?: string }>(
    () => CommunityMainComponent,
  );
  private readonly haveSports = toSignal(this.sports.didLoad, { initialValue: false });
  private readonly sport = injectSport();
  private readonly named = computed(() => {
    const { sportName } = this.params();
    if (!this.haveSports() || !sportName) return undefined;
    // Links to drawings that are gone don't name a sport.
    return sportName === 'x' ? this.sport() : communitySport(this.sports, sportName);
  });
  private readonly item = namedItem(this.params, ({ publishId }) => publishId);
  /** The drawing in the address; undefined until its sport is the current one. */
  protected readonly link = computed(() =>
    this.named()?.sportCodeId === this.sport().sportCodeId ? this.item() : undefined,
  );
  private readonly list = viewChild(CommunityComponent);

  constructor() {
    // Each time the user comes to an address, its sport becomes the current one.
    effect(() => {
      this.params();
      const code = this.named()?.sportCodeId;
      if (code) untracked(() => void this.sportChoice.setSport(code));
    });
    // Another sport forgets the open drawing, but not one whose address has led to that sport.
    let before: number | undefined;
    effect(() => {
      const { sportCodeId } = this.sport();
      const isLeft =
        before && before !== sportCodeId && before === untracked(this.named)?.sportCodeId;
      before = sportCodeId;
      if (isLeft) this.item.set(undefined);
    });
    effect(() => {
      this.params();
      this.sport();
      if (!this.item()) untracked(() => this.showSport());
    });
  }

  ionViewWillEnter(): void {
    this.list()?.refresh();
  }

  /** Forgets a closed drawing, so that a reload doesn't open it again. */
  protected forgetItem(): void {
    this.item.set(undefined);
    this.showSport();
  }

  /** Puts the current sport into the browser's address, so that it can be shared and reloaded. */
  private showSport(): void {
    const { sportNameHypenated, sportCodeId } = this.sport();
    if (!sportCodeId || !this.router.url.includes('/community')) return;
    this.platformLocation.show(`/kv/app/community/${sportNameHypenated}`);
  }
}
