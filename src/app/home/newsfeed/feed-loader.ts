import {
  computed,
  DestroyRef,
  effect,
  inject,
  Injectable,
  Injector,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, skip, type Subscription } from 'rxjs';
import { injectSport, injectUser } from '../../account/signed-in';
import { inIframe } from '../../core/device/platform';
import { whenReturned } from '../../core/offline.service';
import type { CachedResponse } from '../../core/storage.service';
import { lastOwnChange } from '../../search/own-changes';
import type { FeedItem } from '../feed-item';
import { NewsfeedService } from '../newsfeed.service';
import { FeedScroll } from './feed-scroll';
import { shownOnce } from './feed-slots';

const FIVE_MINUTES = 300_000;
const SIX_HOURS = 21_600_000;
/** How long the number of new posts is shown, in ms. */
const MESSAGE = 2000;

/** Loads the feed of the current sport, and says how old it is. */
@Injectable()
export class FeedLoader {
  private readonly destroyed = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly newsfeed = inject(NewsfeedService);
  private readonly scroll = inject(FeedScroll);
  private readonly sport = injectSport();
  private readonly user = injectUser();

  /** Absent until the first reply. */
  readonly items = signal<FeedItem[] | undefined>(undefined);
  readonly hasFailed = signal(false);
  /** Number of loaded feeds, without refreshes. Each one starts at its top. */
  readonly loads = signal(0);
  readonly lastLoadTime = signal<number | undefined>(undefined);
  readonly isLoadingLatest = signal(false);
  /** Number of new posts, for a moment after a refresh. */
  readonly newPosts = signal<number | undefined>(undefined);
  /** Updated whenever the user returns to the page. */
  private readonly now = signal(Date.now());
  readonly isOld = computed(() => (this.lastLoadTime() ?? Infinity) < this.now() - FIVE_MINUTES);
  private request: Subscription | undefined;
  /** Resolves when the latest posts are loaded, or have failed to. */
  private latest = Promise.resolve();
  private hasLoadedOnce = false;
  private shownSport = 0;

  constructor() {
    const code = computed(() => this.sport().sportCodeId);
    effect(() => {
      if (!code()) return;
      untracked(() => {
        this.load();
        this.newsfeed.logVisit(this.sport(), this.user().user?.userLogBeanId);
      });
    });
    whenReturned(() => void this.latest.then(() => this.onReturn()));
    if (inIframe()) void this.followFrame();
    this.destroyed.onDestroy(() => this.request?.unsubscribe());
  }

  /** The page around the app's frame may have hidden it for a long time. */
  private async followFrame(): Promise<void> {
    const { OldKestrovaSlaveService } = await import('../../account/old-kestrova-slave.service');
    const state = this.injector.get(OldKestrovaSlaveService).getFrameState();
    state
      .pipe(skip(1), filter(Boolean), takeUntilDestroyed(this.destroyed))
      .subscribe(() => this.onReturn());
  }

  /** Call this when the user returns to the feed. */
  onReturn(): void {
    if (document.visibilityState !== 'visible') return;
    this.now.set(Date.now());
    this.renew();
  }

  /**
   * Loads new posts if the page was open overnight or hidden for long, or if the feed may show what
   * the user has deleted or made private since.
   */
  renew(): void {
    if (!this.isLoadingLatest()) this.renewSince(this.lastLoadTime());
  }

  private renewSince(loadedAt = Infinity): void {
    const isBehind = loadedAt < lastOwnChange();
    if (isBehind || loadedAt < Date.now() - SIX_HOURS) this.latest = this.loadLatest(isBehind);
  }

  /** Loads the feed of the current sport, and cancels the request for another one. */
  load(): void {
    this.request?.unsubscribe();
    this.hasFailed.set(false);
    const sport = this.sport().sportCodeId ?? 0;
    // Otherwise, cards of the previous sport could be opened and counted for this one.
    if (this.shownSport !== sport) this.items.set(undefined);
    this.shownSport = sport;
    this.request = this.newsfeed.getLatest(sport, true).subscribe({
      next: (reply) => {
        this.take(reply);
        this.loads.update((count) => count + 1);
        this.renewSince(reply.callTimestamp);
      },
      error: () => this.hasFailed.set(!this.items()),
    });
  }

  /** New posts don't replace those that somebody is reading. */
  private async loadLatest(isBehind: boolean): Promise<void> {
    const mayReplace = async () => isBehind || this.scroll.isAtRest();
    if (!(await mayReplace())) return;
    this.isLoadingLatest.set(true);
    await this.refresh(isBehind, mayReplace);
    this.isLoadingLatest.set(false);
  }

  private take(reply: CachedResponse<FeedItem[]>): void {
    const { body, callTimestamp } = reply;
    this.hasFailed.set(!body);
    this.items.set(body && shownOnce(body));
    // A reply without a time has just arrived.
    this.lastLoadTime.set(callTimestamp ?? Date.now());
    this.now.set(Date.now());
    const last = body?.at(-1);
    const { userAccountId } = this.user().user ?? {};
    const { sportCodeId } = this.sport();
    if (this.hasLoadedOnce || !last || !userAccountId || !sportCodeId) return;
    this.hasLoadedOnce = true;
    const { contentId, contentType } = last;
    this.newsfeed.setDrillInteraction({ userAccountId, sportCodeId, contentId, contentType });
  }

  /** `isRefresh` ignores a stored reply, even if it is fresh. */
  async refresh(isRefresh = false, mayReplace = async () => true): Promise<void> {
    const sport = this.sport().sportCodeId ?? 0;
    const reply = await firstValueFrom(this.newsfeed.getLatest(sport, false, isRefresh)).catch(
      (): CachedResponse<FeedItem[]> => ({}),
    );
    // Without a connection, it isn't known whether there are new posts.
    const isAnswer = reply.wasCached !== 'offline' && reply.wasCached !== 'http error';
    const isElsewhere = this.sport().sportCodeId !== sport;
    if (!reply.body?.length || !isAnswer || isElsewhere || !(await mayReplace())) return;
    const known = new Set(this.items()?.map(({ contentId }) => contentId));
    this.take(reply);
    const fresh = (this.items() ?? []).filter(({ contentId }) => !known.has(contentId)).length;
    if (isRefresh) return;
    this.newPosts.set(fresh);
    setTimeout(() => this.newPosts.set(undefined), MESSAGE);
  }
}
