/*
 * Opens a rating dialog once a rating is due and the server has returned sessions. Whether it is
 * due is read from the user's history before the request, again after the wait, and in the
 * condition handed to the scheduler, since the answer can change in between.
 */
import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { AGAIN, PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { UserHistory } from '../user-history.service';
import { RatingCalls } from './rating-calls.service';
import { isRatingDue } from './rating-pause';

/** Time until the page has finished loading, in ms. */
const SETTLED = 5000;

/**
 * Asks coaches from time to time to rate plans that they have used. The server chooses the plans.
 */
@Service()
export class RateSessionService {
  private readonly calls = inject(RatingCalls);
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly overlays = inject(OverlayService);
  private isChecking = false;

  async hasSeenSessionRating(since?: number): Promise<void> {
    // A call during a running check returns at once and its `since` is dropped.
    if (this.isChecking) return;
    this.isChecking = true;
    try {
      if (await this.isDue()) await this.ask(since);
    } finally {
      // Runs after an error too, so that one failed request doesn't block all later checks.
      this.isChecking = false;
    }
  }

  private async isDue(): Promise<boolean> {
    const actions = await this.userHistory.read();
    return isRatingDue(actions['seenReviewSession'], Date.now());
  }

  private async ask(since?: number): Promise<void> {
    const sessionList = await this.calls.findSessions();
    // An empty list ends the attempt before the wait of 5 seconds starts.
    if (!sessionList.length || !(await this.userHistory.waitWhileSignedIn(SETTLED, since))) return;
    // Another tab may have asked in the meantime.
    if (!(await this.isDue())) return;
    const { SessionRatingComponent } = await import('./session-rating.component');
    await this.prompts.askLater(
      () =>
        this.overlays.open({
          component: SessionRatingComponent,
          componentProps: { sessionList },
          cssClass: 'rateSessionModal',
          mode: 'ios',
        }),
      async () => (await this.userHistory.waitWhileSignedIn(AGAIN)) && this.isDue(),
    );
  }
}
