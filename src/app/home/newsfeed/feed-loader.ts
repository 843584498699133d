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
import type { CachedResponse } from '../../core/storage.service';
import type { FeedItem } from '../feed-item';
import { NewsfeedService } from '../newsfeed.service';
import { shownOnce } from './feed-slots';

const FIVE_MINUTES = 300_000;
const SIX_HOURS = 21_600_000;
/** How long the count of new posts stays; ms. */
const MESSAGE = 2000;

/** Keeps the feed of the current sport, and says how old it is. */
@Injectable()
export class FeedLoader {
  private readonly destroyed = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly newsfeed = inject(NewsfeedService);
  private readonly sport = injectSport();
  private readonly user = injectUser();

  /** Absent until the first answer. */
  readonly items = signal<FeedItem[] | undefined>(undefined);
  readonly hasFailed = signal(false);
  /** How often a sport's feed came, refreshes apart: each begins at its top. */
  readonly loads = signal(0);
  readonly lastLoadTime = signal<number | undefined>(undefined);
  readonly isLoadingLatest = signal(false);
  /** How many posts a refresh has brought, for a moment. */
  readonly newPosts = signal<number | undefined>(undefined);
  /** Told anew whenever somebody comes back to the page. */
  private readonly now = signal(Date.now());
  readonly isOld = computed(() => (this.lastLoadTime() ?? Infinity) < this.now() - FIVE_MINUTES);
  private request: Subscription | undefined;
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
    const comeBack = () => this.comeBack();
    document.addEventListener('visibilitychange', comeBack);
    if (inIframe()) void this.followFrame();
    this.destroyed.onDestroy(() => {
      document.removeEventListener('visibilitychange', comeBack);
      this.request?.unsubscribe();
    });
  }

  /** The page around this one may have had the screen for long. */
  private async followFrame(): Promise<void> {
    const { OldKestrovaSlaveService } = await import('../../account/old-kestrova-slave.service');
    const state = this.injector.get(OldKestrovaSlaveService).getFrameState();
    state
      .pipe(skip(1), filter(Boolean), takeUntilDestroyed(this.destroyed))
      .subscribe(() => this.comeBack());
  }

  /** A page that was open overnight, or left for another one, shows what has come since. */
  comeBack(): void {
    if (document.visibilityState !== 'visible') return;
    this.now.set(Date.now());
    const isStale = (this.lastLoadTime() ?? Infinity) < Date.now() - SIX_HOURS;
    if (isStale && !this.isLoadingLatest()) void this.loadLatest();
  }

  /** Reads the feed of the current sport; an answer for the one before is dropped. */
  load(): void {
    this.request?.unsubscribe();
    this.hasFailed.set(false);
    const sport = this.sport().sportCodeId ?? 0;
    // The cards of another sport would be opened, and counted, as this one's.
    if (this.shownSport !== sport) this.items.set(undefined);
    this.shownSport = sport;
    this.request = this.newsfeed.getLatest(sport, true).subscribe({
      next: (reply) => {
        this.take(reply);
        this.loads.update((count) => count + 1);
        if ((reply.callTimestamp ?? Infinity) < Date.now() - SIX_HOURS) void this.loadLatest();
      },
      error: () => this.hasFailed.set(!this.items()),
    });
  }

  private async loadLatest(): Promise<void> {
    this.isLoadingLatest.set(true);
    await this.refresh();
    this.isLoadingLatest.set(false);
  }

  private take(reply: CachedResponse<FeedItem[]>): void {
    const { body, callTimestamp } = reply;
    this.hasFailed.set(!body);
    this.items.set(shownOnce(body ?? []));
    // An answer without a time has just come.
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

  /** `anew` asks the server however fresh the last answer is. */
  async refresh(anew = false): Promise<void> {
    const sport = this.sport().sportCodeId ?? 0;
    const reply = await firstValueFrom(this.newsfeed.getLatest(sport, false, anew)).catch(
      (): CachedResponse<FeedItem[]> => ({}),
    );
    // Without the server nobody knows whether there is anything new.
    const isAnswer = reply.wasCached !== 'offline' && reply.wasCached !== 'http error';
    const isElsewhere = this.sport().sportCodeId !== sport;
    if (!reply.body?.length || !isAnswer || isElsewhere) return;
    const known = new Set(this.items()?.map(({ contentId }) => contentId));
    this.take(reply);
    const fresh = (this.items() ?? []).filter(({ contentId }) => !known.has(contentId)).length;
    if (anew) return;
    this.newPosts.set(fresh);
    setTimeout(() => this.newPosts.set(undefined), MESSAGE);
  }
}
