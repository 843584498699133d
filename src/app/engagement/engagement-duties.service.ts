import { inject, Injector, Service } from '@angular/core';
import type { UserDetails } from '../account/user-details';
import { InteractionMenuService } from '../item/interaction/interaction-menu.service';
import { AdvertService } from './advert.service';
import { GetFeedbackService } from './get-feedback/get-feedback.service';
import { RateSessionService } from './session-rating/rate-session.service';

/** Starts the adverts, ratings and questions that appear on their own after a sign-in. */
@Service()
export class EngagementDuties {
  private readonly advert = inject(AdvertService);
  private readonly feedback = inject(GetFeedbackService);
  private readonly injector = inject(Injector);
  private readonly ratings = inject(RateSessionService);

  constructor() {
    inject(InteractionMenuService).menuLeft.subscribe(() => void this.pointAtFavourites());
  }

  /** `since` is when the page was loaded, which is earlier than this call. */
  signedIn(record: UserDetails, since: number): void {
    void this.advert.startAdCheck(record);
    void this.ratings.hasSeenSessionRating(since);
  }

  comesToSport({ user }: UserDetails, since: number): void {
    void this.feedback.comesToSport(Number(user?.memberDays), since);
  }

  private async pointAtFavourites(): Promise<void> {
    const { ToolTipService } = await import('./daily-prompts/tool-tip.service');
    this.injector.get(ToolTipService).checkFavouritesToolTip();
  }
}
