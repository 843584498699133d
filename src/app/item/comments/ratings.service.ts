import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, type Observable } from 'rxjs';
import { type Posted, PostOnceService } from '../../account/post-once.service';
import { ApiService } from '../../core/api.service';
import { escapeHtml } from '../../core/compare';
import type { Values } from '../../core/http/query';
import { isUnconfirmed } from '../../core/http/send-and-confirm';
import { tryReadLenient } from '../../core/lenient-reader';
import { SETTINGS } from '../../core/settings';
import { NoticeService } from '../../ui/notice.service';
import { drillId } from '../drill-fields';
import type { MenuItem } from '../interaction/menu-item';
import type { DrillRating } from './rating';

/** The error for a reply to a comment that staff have deleted. */
export class CommentDeleted extends Error {}

/** Loads ratings and comments of drills and user-made items, and sends replies to comments. */
@Service()
export class RatingsService {
  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly once = inject(PostOnceService);
  private readonly notices = inject(NoticeService);

  /** Emits a user's ratings of an item; undefined until they are loaded. */
  ratingsBy(userAccountId: number, item: MenuItem): Observable<DrillRating[] | undefined> {
    const own = ({ userAccount }: DrillRating) =>
      String(userAccount?.userAccountId) === String(userAccountId);
    return this.ratings(item, own);
  }

  /** Emits an item's ratings that have a comment; undefined until they are loaded. */
  commentsOn(item: MenuItem): Observable<DrillRating[] | undefined> {
    return this.ratings(item, ({ commentText }) => commentText !== '');
  }

  /** Completes without a list if the server didn't send one. */
  private ratings(
    { drill, sketch }: MenuItem,
    wanted: (rating: DrillRating) => boolean,
  ): Observable<DrillRating[] | undefined> {
    const [action, params]: [string, Values] = drill
      ? ['GetPracticeRatings.do', { pvId: drillId(drill), forward: 'json' }]
      : ['Sketches/GetCustomPracticeRatings.do', { customPracticeId: sketch.customPracticeId }];
    const ratings = new BehaviorSubject<DrillRating[] | undefined>(undefined);
    const address = `${this.settings.productionServer}/drills/${action}`;
    // Pages load comments without being asked, and say themselves if an open section has none.
    this.api.getKvText(address, params, { quiet: true }).subscribe({
      next: (reply) => {
        const list = tryReadLenient<DrillRating[]>(reply);
        if (Array.isArray(list)) setTimeout(() => ratings.next(list.filter(wanted)), 500);
        else ratings.complete();
      },
      error: () => ratings.complete(),
    });
    return ratings.asObservable();
  }

  /** Sends a reply to a comment. Rejects unless the server has saved it. */
  async reply(item: MenuItem, rating: DrillRating, text: string): Promise<true> {
    const { practiceVariantRatingId: pvrId } = rating;
    const params = { comment: text, pvrId, forward: 'json' };
    const address = `${this.settings.productionServer}/drills/ReplyToDrillComment.do`;
    const read = async () => {
      const list = await loadedRatings(this.commentsOn(item));
      return list.find((one) => one.practiceVariantRatingId === pvrId);
    };
    const post = this.once.postText({
      draftKey: `reply to rating ${pvrId}`,
      markup: escapeHtml(text),
      others: repliesTo(rating),
      request: this.api.getKvText(address, params),
      look: async () => repliesTo(await read()),
    });
    await post.catch(async (error: unknown) => {
      if (isUnconfirmed(error)) throw error;
      const isDeleted = await read().then(
        (one) => !one?.comment || !!one.comment.deletorDate,
        () => false,
      );
      throw isDeleted ? new CommentDeleted() : error;
    });
    this.notices.show('fas-comments', 'drill.intModal.saved');
    return true;
  }
}

/** Resolves to the first list of the stream; rejects if the stream ends without one. */
export const loadedRatings = (
  stream: Observable<DrillRating[] | undefined>,
): Promise<DrillRating[]> => firstValueFrom(stream.pipe(filter((list) => !!list)));

const repliesTo = (rating?: DrillRating): Posted[] =>
  (rating?.comment?.replies ?? []).map(({ commentId: id, user, comment }) => ({
    id,
    by: user?.userAccountId,
    markup: escapeHtml(comment),
  }));
