import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
} from 'rxjs';
import { type Posted, PostOnceService } from '../account/post-once.service';
import { ApiService } from '../core/api.service';
import { escapeHtml } from '../core/compare';
import { SETTINGS } from '../core/settings';
import { type SharedReply, SocketSubjectMap } from '../live/socket-subject-map';
import { NoticeService } from '../ui/notice.service';
import type { PlanSummary, PublishedPlan, SessionRating } from './published-plan';

/** How long a plan's ratings stay fresh, in ms. Until then they are not requested again. */
const RATINGS_MAX_AGE_MS = 10_000;
/** Delay between a reply and its display, in ms. */
const DISPLAY_DELAY_MS = 500;

/** Undefined while they are loading, null if that failed. */
export type Ratings = SessionRating[] | null | undefined;

/** State shared by the library's list, the plan beside it and the content viewer. */
@Service()
export class PlansService {
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly notices = inject(NoticeService);
  private readonly once = inject(PostOnceService);
  private readonly replies = inject(SocketSubjectMap);

  private readonly childRoot = new BehaviorSubject('');
  private readonly sessionArray = new BehaviorSubject<PublishedPlan[]>([]);
  /**
   * The plans in the viewer beside the list. Their order may differ from the list's after sorting.
   */
  private viewed: readonly PlanSummary[] = [];
  private readonly openPlan = new BehaviorSubject<number | undefined>(undefined);
  /** Index of the open plan in the list; -1 if there is none. */
  readonly currentOpenSessionIndex = combineLatest([this.openPlan, this.sessionArray]).pipe(
    map(([id, list]) => (id ? list.findIndex((plan) => plan.sessionEntityId === id) : -1)),
    distinctUntilChanged(),
  );

  get openPlanId(): number | undefined {
    return this.openPlan.value;
  }

  setViewed(plans: readonly PlanSummary[], index: number): void {
    this.viewed = plans;
    this.setCurrentIndex(index);
  }

  /** Called by the viewer with the index of the plan that it shows. */
  setCurrentIndex(index: number): void {
    this.openPlan.next(this.viewed[index]?.sessionEntityId);
  }

  /** Emits an empty text while no plan is open beside the list. */
  getChildRoot(): Observable<string> {
    return this.childRoot.asObservable();
  }

  setChildRoot(text: string): void {
    this.childRoot.next(text);
  }

  /** Emits the plans in the order of the list on the page. */
  getSessionArray(): Observable<PublishedPlan[]> {
    return this.sessionArray.asObservable();
  }

  updateSessionArray(list: PublishedPlan[]): void {
    this.sessionArray.next(list);
  }

  /**
   * Emits a plan's ratings, also those that later calls load. Sends no request if the last one is
   * recent.
   */
  getTheSessionRatings(sessionEntityId: number): Observable<Ratings> {
    const { lastStart, socketBehaviourSubject: ratings } = this.ratingsOf(sessionEntityId);
    if (Date.now() - lastStart >= RATINGS_MAX_AGE_MS) this.renewRatings(sessionEntityId);
    return ratings.asObservable();
  }

  /** Requests a plan's ratings now, because somebody has just written one. */
  renewRatings(sessionEntityId: number): void {
    const shared = this.ratingsOf(sessionEntityId);
    const { socketBehaviourSubject: ratings } = shared;
    ratings.next(undefined);
    shared.lastStart = Date.now();
    const miss = () => {
      shared.lastStart = 0;
      ratings.next(null);
    };
    this.readRatings(sessionEntityId).subscribe({
      next: (list) => {
        if (Array.isArray(list)) setTimeout(() => ratings.next(list), DISPLAY_DELAY_MS);
        else miss();
      },
      error: miss,
    });
  }

  private ratingsOf(sessionEntityId: number): SharedReply<SessionRating[] | null> {
    return this.replies.getSubject('SessionRatings', sessionEntityId);
  }

  /** Rejects unless the server has stored the reply. */
  async replyToSession(
    sessionEntityId: number,
    rating: SessionRating,
    text: string,
  ): Promise<true> {
    const { sessionRatingId: srId } = rating;
    const address = `${this.mainServer}/drills/ReplyToRatingComment.do`;
    const query = { comment: text, srId, forward: 'json' };
    await this.once.postText({
      draftKey: `reply to plan rating ${srId}`,
      markup: escapeHtml(text),
      others: repliesTo(rating),
      request: this.api.getKvText(address, query),
      look: async () => {
        const list = await firstValueFrom(this.readRatings(sessionEntityId));
        return repliesTo(list.find((one) => one.sessionRatingId === srId));
      },
    });
    this.notices.show('fas-comments', 'drill.intModal.saved');
    return true;
  }

  private readRatings(seId: number): Observable<SessionRating[]> {
    return this.api.getKv('drills/JSON/SessionRatings.do', { seId }, { ttl: 0 });
  }
}

const repliesTo = (rating?: SessionRating): Posted[] =>
  (rating?.comments ?? []).map(({ comment, commentId, user }) => ({
    id: commentId,
    by: user?.userAccountId,
    markup: escapeHtml(comment),
  }));
