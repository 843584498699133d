import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { UserHistory } from '../user-history.service';

/** Time for the user to look at a new sport first, in ms. */
const SETTLED = 15_000;

/** Asks each user once how they like the app. */
@Service()
export class GetFeedbackService {
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly overlays = inject(OverlayService);

  /** Call this when the user has chosen a sport. New members aren't asked yet. */
  async comesToSport(memberDays: number, since?: number): Promise<void> {
    if (memberDays > 3 && (await this.userHistory.waitWhileSignedIn(SETTLED, since)))
      await this.showModal();
  }

  async showModal(): Promise<void> {
    if (!(await this.isDue())) return;
    const { GetFeedbackNavComponent } = await import('./get-feedback-nav.component');
    await this.prompts.askLater(
      () =>
        this.overlays.open({
          component: GetFeedbackNavComponent,
          id: 'get-feedback-modal',
          cssClass: 'get-feedback-modal',
        }),
      // If this is a bad moment, the user is asked after the next choice of a sport.
      async () => false,
    );
  }

  private async isDue(): Promise<boolean> {
    const actions = await this.userHistory.read();
    return !Object.hasOwn(actions, 'seenUserFeedback');
  }
}
