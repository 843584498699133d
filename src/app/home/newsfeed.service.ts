import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  delay,
  firstValueFrom,
  map,
  type Observable,
  of,
  ReplaySubject,
} from 'rxjs';
import type { UserDetails } from '../account/user-details';
import { sportToBeginWith } from '../account/user-record';
import { ApiService, type ReadOptions } from '../core/api.service';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import type { CachedResponse } from '../core/storage.service';
import type { DrillInteraction } from '../frame/sections';
import type { FeedItem } from './feed-item';

const PATH = 'drills/TrendingContent.do';
/** How long a reply counts as fresh, in seconds. */
const MAX_AGE_S = 30;
/** Delay of the cards in ms, so that the page's first picture loads before them. */
const HEAD_START = 500;

/** In a question's message, this begins the small print of the older web site. */
const MARKER = '<span style="font-size:10px;"><br/><i class="fa-icon';

type FeedReply = CachedResponse<FeedItem[]>;

/**
 * Loads the trending feed, and keeps the item that is reported when the drills are first opened.
 */
@Service()
export class NewsfeedService {
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;
  /** Feed that was loaded in advance, for the first page that needs it. */
  private ahead: { sportCodeId: number; reply: Observable<FeedReply> } | undefined;
  private readonly interaction = new BehaviorSubject<DrillInteraction | undefined>(undefined);

  /** `isRefresh` ignores a stored reply, even if it is fresh. */
  getLatest(sportCodeId: number, useCache: boolean, isRefresh = false): Observable<FeedReply> {
    const { ahead } = this;
    this.ahead = undefined;
    if (useCache && ahead?.sportCodeId === sportCodeId) return ahead.reply;
    return this.read(sportCodeId, { cacheFirst: useCache, isRefresh }).pipe(delay(HEAD_START));
  }

  /** Reads the feed stored on this device while the code of its page is loading. */
  async readAhead(record: UserDetails): Promise<void> {
    const sportCodeId = sportToBeginWith(record);
    const stored = await firstValueFrom(this.read(sportCodeId, { storedOnly: true }));
    if (stored.body) this.keepAhead(sportCodeId, of(stored));
  }

  askAhead(record: UserDetails): void {
    const sportCodeId = sportToBeginWith(record);
    if (sportCodeId) this.keepAhead(sportCodeId, this.read(sportCodeId, { cacheFirst: true }));
  }

  private keepAhead(sportCodeId: number, feed: Observable<FeedReply>): void {
    const reply = new ReplaySubject<FeedReply>(1);
    feed.pipe(delay(HEAD_START)).subscribe(reply);
    this.ahead = { sportCodeId, reply };
  }

  private read(scId: number, options: ReadOptions): Observable<FeedReply> {
    const reply = this.api.getApiData<FeedItem[]>(PATH, { scId }, { ttl: MAX_AGE_S, ...options });
    return reply.pipe(map(withoutSmallPrint));
  }

  /** Counts a visit to the sport. */
  logVisit({ subscriptionSportName, sportNameHypenated }: Sport, userLogBeanId = 0): void {
    const sport = subscriptionSportName ?? '';
    const page = `/drills/${sportNameHypenated}/index.jsp`;
    this.api
      .getKvText(
        `${this.mainServer}/AddLogEvent.do`,
        { u: userLogBeanId, t: 'prac', s: sport, p: page },
        { ttl: 300 },
      )
      .subscribe({ error: () => undefined });
  }

  getDrillInteraction(): Observable<DrillInteraction | undefined> {
    return this.interaction.asObservable();
  }

  setDrillInteraction(interaction: DrillInteraction): void {
    this.interaction.next(interaction);
  }

  /** Reports the user's interest in an item. */
  recordInteraction({
    userAccountId,
    sportCodeId,
    contentId,
    contentType,
  }: DrillInteraction): void {
    const query = { userAccountId, sportCodeId, contentId, contentType };
    this.api
      .getKvText('/drills/Trending/RecordUserInteraction.do', query)
      .subscribe({ error: () => undefined });
  }
}

function withoutSmallPrint(reply: FeedReply): FeedReply {
  if (!Array.isArray(reply.body)) return { ...reply, body: undefined };
  for (const item of reply.body as (FeedItem | null)[]) {
    const message = item?.content?.question?.message;
    if (item?.contentType !== 'QUESTION' || !message?.includes(MARKER)) continue;
    item.content.question = { ...item.content.question, message: message.split(MARKER)[0] };
  }
  return reply;
}
