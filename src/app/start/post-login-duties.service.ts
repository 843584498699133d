import { inject, Injector, Service } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { SignInService } from '../account/sign-in.service';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import type { UserDetails } from '../account/user-details';
import { AnalyticsService } from '../core/analytics.service';
import { inIframe, isNativeApp } from '../core/device/platform';
import { FirstPageService } from '../core/first-page.service';
import { KeepAliveService } from '../core/keep-alive.service';
import type { SportDefinition } from '../core/sports/sport-definition';
import type { EngagementDuties } from '../engagement/engagement-duties.service';
import { PushNotificationService } from '../notifications/push-notification.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { registrationWeek } from './registration-week';

/** A task to run after a sign-in. The next one waits only if this returns a promise. */
type Duty = (record: UserDetails) => unknown;

const REGISTERED = 'nowRegistered';

/** Runs all tasks that are due after a user has signed in, in this order. */
@Service()
export class PostLoginDutiesService {
  private readonly account = inject(UserAccountService);
  private readonly signIn = inject(SignInService);
  private readonly actions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly firstPage = inject(FirstPageService);
  private readonly keepAlive = inject(KeepAliveService);
  private readonly push = inject(PushNotificationService);
  private readonly overlays = inject(OverlayService);
  private readonly injector = inject(Injector);
  /** Asks new users for their sports, then for permission to send notifications to the phone. */
  private firstQuestions: Promise<void> | undefined;

  private readonly duties: Duty[] = [
    (record) => this.askForAddress(record),
    (record) => void (this.firstQuestions = this.askFirst(record)),
    () => this.keepAlive.setUpTimeAjaxTimeOut(),
    (record) => this.sortDates(record),
    (record) => void this.checkRegistered(record),
    (record) => this.getSport(record),
    async (record) => {
      const since = Date.now();
      (await this.engagement()).signedIn(record, since);
    },
  ];

  /** Tasks to run each time the user chooses a sport. Pupils are left out. */
  private readonly sportDuties: ((sport: Partial<SportDefinition>) => unknown)[] = [
    ({ sportName }) => this.analytics.setCustomDimension(2, sportName),
    () => this.analytics.logEvent('gotSport'),
    ({ sportCodeId }) => void this.introduce(sportCodeId),
    async () => {
      const since = Date.now();
      (await this.engagement()).comesToSport(this.account.currentUser(), since);
    },
  ];

  /**
   * Waits for the first signed-in user. Another user signing in reloads the page, so this runs only
   * once.
   */
  async start(): Promise<void> {
    const known = this.account.loggedInUser.pipe(filter(({ user }) => !!user?.userAccountId));
    const record = await firstValueFrom(known);
    for (const duty of this.duties) {
      try {
        await duty(record);
      } catch (error) {
        console.error('A duty after signing in failed', error);
      }
    }
  }

  /**
   * Asks for an e-mail address if the account was created by a social network that didn't provide
   * one.
   */
  private async askForAddress({ user }: UserDetails): Promise<void> {
    if (!user?.email || user.email.includes('@') || !(Number(user.facebookUserId) > 0)) return;
    const { UpdateInfoModalComponent } =
      await import('../account/update-info/update-info-modal.component');
    const { data } = await this.overlays.open<{ updated?: boolean }>({
      component: UpdateInfoModalComponent,
      componentProps: { currentUser: user },
      cssClass: 'update-info-modal',
      backdropDismiss: false,
    });
    if (data?.updated) await this.signIn.getUserProperties(false, false);
  }

  private async askFirst(record: UserDetails): Promise<void> {
    await this.askForSports();
    try {
      await this.push.askForPermission(record);
    } catch (error) {
      console.error('The permission for notifications was not asked for', error);
    }
  }

  /**
   * Asks for the user's sports if there are none. Loads the account first, because the stored one
   * may be out of date.
   */
  private async askForSports(): Promise<void> {
    const hasSports = () => !!this.account.currentUser().usi?.userSportInterests?.length;
    if (hasSports()) return;
    await this.signIn.getUserProperties(false, false);
    if (hasSports() || !this.account.currentUser().user) return;
    const { SportInterestsService } = await import('../account/sports/sport-interests.service');
    await this.injector.get(SportInterestsService).selectSports(true);
  }

  /** Reports to analytics how long the user has been a member. */
  private sortDates({ user }: UserDetails): void {
    const week = user?.madeDate && registrationWeek(user.madeDate);
    if (!week) return;
    const memberDays = Number(user.memberDays);
    this.analytics.setCustomDimension(3, week);
    if (memberDays < 1) this.analytics.setCustomDimension(5, 'true');
    if (memberDays < 7) this.analytics.setCustomDimension(4, 'true');
    if (memberDays > 0) this.analytics.setCustomDimension(7, 'true');
  }

  private async checkRegistered({ user }: UserDetails): Promise<void> {
    this.analytics.logEvent('session_has_started');
    const isFirst = await this.actions.recordOnce(REGISTERED);
    if (!isFirst || Number(user?.memberDays) !== 0) return;
    const isOnApp = isNativeApp() && !inIframe();
    this.analytics.logEvent(isOnApp ? 'has_registered_app' : 'has_registered_web');
  }

  /** Shows new users an introduction to their sport, after the first questions. */
  private async introduce(sportCodeId: number | undefined): Promise<void> {
    await this.firstQuestions;
    const current = await firstValueFrom(this.account.sportService.currentSport);
    if (current.sportCodeId !== sportCodeId) return;
    const { OnboardingSlidesService } = await import('../engagement/onboarding-slides.service');
    await this.injector.get(OnboardingSlidesService).comesTo(sportCodeId);
  }

  private async engagement(): Promise<EngagementDuties> {
    await this.firstPage.whole;
    const { EngagementDuties } = await import('../engagement/engagement-duties.service');
    return this.injector.get(EngagementDuties);
  }

  private getSport({ user }: UserDetails): void {
    if (user?.isStudentUser) return;
    this.account.sportService.currentSport.subscribe((sport) => {
      if (sport.sportCodeId) for (const duty of this.sportDuties) duty(sport);
    });
  }
}
