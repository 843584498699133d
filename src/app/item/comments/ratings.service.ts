import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import type { Values } from '../../core/http/query';
import { tryReadLenient } from '../../core/lenient-reader';
import { SETTINGS } from '../../core/settings';
import { NoticeService } from '../../ui/notice.service';
import type { DrillRating } from './rating';

/** Reads the ratings of drills and user-made items with their comments, and replies to them. */
@Service()
export class RatingsService {
  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly notices = inject(NoticeService);

  /** One user's ratings of a drill; unset until they have arrived. */
  checkDrillRatings(
    practiceVariantId: number,
    userAccountId: number,
  ): Observable<DrillRating[] | undefined> {
    const own = ({ userAccount }: DrillRating) =>
      String(userAccount?.userAccountId) === String(userAccountId);
    return this.ratings('GetPracticeRatings.do', practiceQuery(practiceVariantId), own);
  }

  getDrillComments(practiceVariantId: number): Observable<DrillRating[] | undefined> {
    return this.ratings('GetPracticeRatings.do', practiceQuery(practiceVariantId), hasComment);
  }

  getSketchComments(customPracticeId: number): Observable<DrillRating[] | undefined> {
    const action = 'Sketches/GetCustomPracticeRatings.do';
    return this.ratings(action, { customPracticeId }, hasComment);
  }

  /** The stream ends without a list when the server gave none. */
  private ratings(
    action: string,
    params: Values,
    wanted: (rating: DrillRating) => boolean,
  ): Observable<DrillRating[] | undefined> {
    const ratings = new BehaviorSubject<DrillRating[] | undefined>(undefined);
    this.api.getKvText(`${this.settings.productionServer}/drills/${action}`, params).subscribe({
      next: (reply) => {
        const list = tryReadLenient<DrillRating[]>(reply);
        if (Array.isArray(list)) setTimeout(() => ratings.next(list.filter(wanted)), 500);
        else ratings.complete();
      },
      error: () => ratings.complete(),
    });
    return ratings.asObservable();
  }

  /** Fails when the server did not take the reply. */
  async replyToDrill(practiceVariantRatingId: number, text: string): Promise<true> {
    const params = { comment: text, pvrId: practiceVariantRatingId, forward: 'json' };
    const address = `${this.settings.productionServer}/drills/ReplyToDrillComment.do`;
    const reply = await firstValueFrom(this.api.getKvText(address, params));
    if (!accepted(reply)) throw new Error('The reply was not saved.');
    this.notices.show('fas-comments', 'drill.intModal.saved');
    return true;
  }
}

const practiceQuery = (pvId: number): Values => ({ pvId, forward: 'json' });

const hasComment = ({ commentText }: DrillRating): boolean => commentText !== '';
