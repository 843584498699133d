import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { BehaviorSubject, delay, filter, take } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { isNativeApp } from '../core/device/platform';
import { OverlayService } from '../ui/modal/overlay.service';
import { AGAIN, PromptScheduler } from '../ui/modal/prompt-scheduler.service';
import { isNarrow } from '../ui/screen-width';
import { type AdvertPlan, advertPlan, mayBeInvited } from './advert-for-app/advert-plan';
import { injectStores } from './store-links';
import { UserHistory } from './user-history.service';

/** How long users can look around before the advert, in ms. */
const DELAY = { banner: 5000, dialog: 20_000 };
/** In wide windows, the dialog opens after the third page of a visit. */
const THIRD = 3;
const SETTLING = 1000;
const AT_THIRD = 'dialog at the third page';

/** Decides when to advertise the phone app, and shows the dialog or banner. */
@Service()
export class AdvertService {
  private readonly account = inject(UserAccountService);
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly overlays = inject(OverlayService);
  private readonly router = inject(Router);
  private readonly hasStore = injectStores().length > 0;
  /** Emits true to ask for the banner. The component that shows it sets this back to false. */
  readonly showToolbar = new BehaviorSubject(false);
  private isScheduled = false;
  private isWatching = false;

  async startAdCheck(user: UserDetails): Promise<void> {
    const width = isNarrow() ? 'narrow' : 'wide';
    if (this.isScheduled || isNativeApp() || !this.hasStore || !mayBeInvited(user)) return;
    this.isScheduled = true;
    try {
      const plan = await this.planFor(width);
      if (plan === AT_THIRD) return this.watchPages();
      if (!plan || !(await this.userHistory.waitWhileSignedIn(DELAY[plan]))) return;
      // Another tab may have shown the advert in the meantime.
      const isPlanned = async () => (await this.planFor(width)) === plan;
      if (!(await isPlanned())) return;
      await this.prompts.askLater(
        async () => {
          if (plan === 'dialog') await this.openAdvert();
          else this.showToolbar.next(true);
        },
        async () => (await this.userHistory.waitWhileSignedIn(AGAIN)) && isPlanned(),
      );
    } finally {
      this.isScheduled = false;
    }
  }

  private async planFor(width: 'narrow' | 'wide'): Promise<AdvertPlan | undefined> {
    const actions = await this.userHistory.read();
    return advertPlan(actions, Date.now(), width);
  }

  private watchPages(): void {
    if (this.isWatching) return;
    this.isWatching = true;
    const third = this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd && event.id === THIRD),
      take(1),
      // Dialogs opened by the address come first.
      delay(SETTLING),
    );
    // The user may have opened the advert from another place, and asked not to see it again.
    const isPlanned = async () => (await this.planFor('wide')) === AT_THIRD;
    const mayGoOn = async () => (await this.userHistory.waitWhileSignedIn(AGAIN)) && isPlanned();
    const present = async () => (await isPlanned()) && this.openAdvert();
    third.subscribe(() => void this.prompts.askLater(present, mayGoOn));
  }

  async openAdvert(): Promise<void> {
    const { AdvertForAppComponent } = await import('./advert-for-app/advert-for-app.component');
    const currentUser = this.account.currentUser();
    await this.overlays.open({
      component: AdvertForAppComponent,
      componentProps: { isMobile: isNarrow(), currentUser },
      cssClass: 'advert-for-app',
    });
  }
}
