import { inject, Service } from '@angular/core';
import type { UserDetails } from '../account/user-details';
import { AdvertService } from './advert.service';
import { GetFeedbackService } from './get-feedback/get-feedback.service';
import { RateSessionService } from './session-rating/rate-session.service';

/** What users are asked and told by themselves, each at its own time. */
@Service()
export class EngagementDuties {
  private readonly advert = inject(AdvertService);
  private readonly feedback = inject(GetFeedbackService);
  private readonly ratings = inject(RateSessionService);

  signedIn(record: UserDetails): void {
    void this.advert.startAdCheck(record);
    void this.ratings.hasSeenSessionRating();
  }

  comesToSport({ user }: UserDetails): void {
    void this.feedback.comesToSport(Number(user?.memberDays));
  }
}
