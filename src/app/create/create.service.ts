/*
 * Runs the "create" menu from the tap to the new item. `createOptions` waits for the user's sport,
 * opens the menu and passes the choice to `begin`, which calls the method for that kind of item.
 * The editors belong to other sections that are fetched when needed, and a section that isn't
 * available ends the action quietly. Plans can also be started directly, without the menu.
 */
import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom, of, timeout } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { AnalyticsService } from '../core/analytics.service';
import type { Sport } from '../core/sports/sport-definition';
import { SectionServices } from '../frame/sections';
import { BackNavigationService } from '../ui/back-navigation.service';
import { FabService } from '../ui/fab.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { isNarrow } from '../ui/screen-width';
import type { CreateChoice } from './menu-entries';

/** How long to wait for the user's sport when the app has just started, in ms. */
const TIMEOUT_MS = 5000;

/** Shows the "create" menu and starts what the user chooses there. */
@Service()
export class CreateService {
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly fab = inject(FabService);
  private readonly nav = inject(NavController);
  private readonly overlays = inject(OverlayService);
  private readonly sections = inject(SectionServices);
  private readonly backNavigation = inject(BackNavigationService);
  /**
   * Limits the event for plans to the first use in the life of this service.
   */
  private hitPlan = false;
  /**
   * True from the tap until the menu has closed or failed, but no longer while the chosen action
   * runs.
   */
  private isOpen = false;

  /**
   * Used by the menu and by callers that skip it, so it looks up the sport itself. Without a sport
   * code it ends before any section is loaded.
   */
  async createPlan(): Promise<void> {
    if (!this.hitPlan) this.analytics.logEvent('hit_plan_button');
    this.hitPlan = true;
    const sport = await this.sportOfUser();
    if (!sport.sportCodeId) return;
    const schools = await this.sections.get('schools');
    // Without the section for schools this is false.
    const isFenk = !!schools?.isFenk(this.account.currentUser());
    (await this.sections.get('planner'))?.newPlan(sport, isFenk);
  }

  async createOptions(hideAnim = false): Promise<void> {
    // Logged before the check below, so ignored taps are counted, too.
    this.analytics.logEvent('hit_create_button');
    // Ignore a second tap while the menu is opening.
    if (this.isOpen) return;
    // Must be set before the first `await`, or a second tap could pass the check in the meantime.
    this.isOpen = true;
    const sport = await this.sportOfUser();
    // Read after the wait, because the user may not be known yet when the app has just started.
    const user = this.account.currentUser();
    // The menu can't be loaded offline, so `isOpen` is also reset after a failure.
    const choice = await this.openCreateOptions(sport, hideAnim).finally(
      () => (this.isOpen = false),
    );
    if (choice) await this.begin(choice, sport, user);
  }

  /** Opens the menu and resolves to the user's choice. */
  private async openCreateOptions(currentSport: Sport, hideAnim: boolean) {
    // The sport has no code if the wait timed out. Then, or without a user, no menu appears, and
    // the caller treats it like a menu closed without a choice.
    if (!currentSport.sportCodeId || !this.account.currentUser().user) return undefined;
    const { AnswerAttachmentModalComponent } = await import('./answer-attachment-modal.component');
    const { data } = await this.overlays.open<CreateChoice>({
      component: AnswerAttachmentModalComponent,
      componentProps: { createMenu: true, currentSport, hideAnim },
      cssClass: 'answer-attachment-modal',
    });
    // The open floating menu would cover the new item.
    if (data) this.fab.fabMessages.next('closeIfOpen');
    return data;
  }

  /**
   * Has a case for each `CreateChoice`. With strict checks, a new choice without a case here
   * doesn't compile, because the method could then end without a promise.
   */
  private begin(choice: CreateChoice, sport: Sport, user: UserDetails): Promise<void> {
    switch (choice) {
      case 'plan':
        return this.createPlan();
      case 'chalkboard':
        return this.newDrawing(sport, user);
      case 'animator':
        return this.newAnimation(sport, user);
      case 'upload':
        return this.upload();
      case 'video':
        return this.addVideo(sport);
    }
  }

  /**
   * Logs the selection first and the creation only after the new drawing has been opened, so
   * abandoned drawings count as selected but not as created.
   */
  private async newDrawing(sport: Sport, user: UserDetails): Promise<void> {
    this.analytics.logEvent('selected_sketch');
    const chalkboard = await this.sections.get('chalkboard');
    const record = await chalkboard?.newChalkboard(sport, user);
    // No record or a negative id means that there is nothing to open.
    if (!record || record.customPracticeId < 0) return;
    const { customPracticeId, sessionFolderId } = record;
    await this.nav.navigateForward(`/app/folders/${sessionFolderId}/${customPracticeId}`);
    this.analytics.logEvent('created_sketch');
    if (isNarrow()) this.analytics.logEvent('created_sketch_onMobile');
  }

  /**
   * Logs the selection only after `newAnimator` has finished, so a failure there leaves no event.
   */
  private async newAnimation(sport: Sport, user: UserDetails): Promise<void> {
    await (await this.sections.get('animator'))?.newAnimator(sport, user);
    this.analytics.logEvent('selected_animation');
  }

  private async upload(): Promise<void> {
    const outcome = await (await this.sections.get('uploads'))?.open();
    // Any other outcome leaves the user on the present page.
    if (outcome === 'uploading') await this.backNavigation.leaveFor('/app/folders', 'root');
  }

  /**
   * The dialog saves the video and opens the new item itself, so no result is needed here.
   */
  private async addVideo(currentSport: Sport): Promise<void> {
    const { YoutubeModalComponent } = await import('./youtube-modal.component');
    await this.overlays.open({
      component: YoutubeModalComponent,
      componentProps: { currentSport },
      cssClass: 'my-custom-class',
    });
  }

  /** Resolves to the user's sport, or to an empty record if there is none. */
  private sportOfUser(): Promise<Sport> {
    // Sports without a code are skipped while waiting. The time limit applies only to the first
    // sport that has one, and after it an empty record takes its place, so callers have to check
    // `sportCodeId`.
    const known = this.account.sportService.currentSport.pipe(
      filter(({ sportCodeId }) => !!sportCodeId),
      timeout({ first: TIMEOUT_MS, with: () => of<Sport>({}) }),
    );
    // Takes one value and unsubscribes, so a later change of sport doesn't affect an action that
    // has begun.
    return firstValueFrom(known);
  }
}
