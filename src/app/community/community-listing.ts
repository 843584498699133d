import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, map, merge, type Subscription } from 'rxjs';
import { DateUtilsService } from '../core/date-utils.service';
import type { Sport } from '../core/sports/sport-definition';
import { UserFavouritesService } from '../item/favourites/user-favourites.service';
import type { ContentItem } from '../viewer/content-item';
import type { Dated } from './community-rows';
import type { CommunityCategory, CommunitySketch } from './community-sketch';
import { CommunityService } from './community.service';

/** A drawing of the list, in the form that the viewer needs. */
export interface Listed extends Dated, ContentItem<CommunitySketch> {
  content: CommunitySketch;
}

/** Number of drawings that the server returns per request. */
const PAGE = 20;

/** The drawings of a sport or category, loaded page by page. */
@Injectable()
export class CommunityListing {
  private readonly community = inject(CommunityService);
  private readonly serverDates = inject(DateUtilsService);

  /** Newest first; empty until the first page is loaded. */
  readonly sketches = signal<readonly Listed[]>([]);
  /** The average stars of drawings that the user has rated here, by id. */
  private readonly stars = signal<ReadonlyMap<number, number>>(new Map());
  /**
   * The drawings with these stars, for the cards. The open viewer keeps the old records, because a
   * new one would reset the drawing's page.
   */
  readonly cards = computed(() => {
    const stars = this.stars();
    if (!stars.size) return this.sketches();
    return this.sketches().map((one) => {
      const rating = stars.get(one.content.customPracticeId);
      return rating === undefined ? one : { ...one, content: { ...one.content, rating } };
    });
  });
  readonly state = signal<'loading' | 'failed' | 'shown'>('loading');
  /** State of the next page; "end" if there is none. */
  readonly more = signal<'waiting' | 'loading' | 'failed' | 'end'>('waiting');
  readonly isEmpty = computed(() => this.state() === 'shown' && !this.sketches().length);

  private sport: Sport = {};
  private category: CommunityCategory | undefined;
  /** The running request, which is cancelled when another list is opened. */
  private loading: Subscription | undefined;
  private looking: Subscription | undefined;

  constructor() {
    inject(UserFavouritesService)
      .ratedSketches.pipe(takeUntilDestroyed())
      .subscribe(({ customPracticeId, rating }) =>
        this.stars.update((stars) => new Map(stars).set(customPracticeId, rating)),
      );
  }

  /** Loads the first page, then calls `done`, unless another list was opened meanwhile. */
  open(sport: Sport, category: CommunityCategory | undefined, done: () => void): void {
    this.stop();
    this.sport = sport;
    this.category = category;
    this.state.set('loading');
    this.more.set('waiting');
    this.community.cacheOffset = 0;
    this.loading = this.community.openCatInfo(category, sport).subscribe({
      next: (sketches) => {
        this.sketches.set(sketches.map((sketch) => this.listed(sketch)));
        this.state.set('shown');
        if (!sketches.length) this.more.set('end');
        done();
      },
      error: () => this.state.set('failed'),
    });
  }

  loadMore(): void {
    const { category, sport } = this;
    if (this.state() !== 'shown' || this.more() === 'loading' || this.more() === 'end') return;
    this.more.set('loading');
    const before = this.sketches().at(-1)?.content.modified;
    this.loading = this.community.getMoreContent(before, sport, category).subscribe({
      next: (page) => {
        // New public drawings move others to the next page, so skip those already listed.
        const known = new Set(this.sketches().map(({ content }) => content.customPracticeId));
        const fresh = page.filter(({ customPracticeId }) => !known.has(customPracticeId));
        this.sketches.update((list) => [...list, ...fresh.map((sketch) => this.listed(sketch))]);
        this.more.set(page.length ? 'waiting' : 'end');
      },
      error: () => this.more.set('failed'),
    });
  }

  /**
   * Loads the newest drawings and those around an index again, because others may have renamed,
   * withdrawn or added some.
   */
  refresh(index: number): void {
    if (this.state() !== 'shown') return;
    const page = Math.floor(index / PAGE);
    // Also load the first page of an empty list, because the user may have published a drawing.
    const pages = [...new Set([0, page, page + 1])].filter(
      (one) => !one || one * PAGE < this.sketches().length,
    );
    this.looking?.unsubscribe();
    const replies = pages.map((offset) => {
      const before = this.sketches()[offset * PAGE - 1]?.content.modified;
      return this.community.readAgain(offset, before).pipe(
        map((sketches) => ({ offset, sketches })),
        // After an error, keep the displayed drawings until the next refresh.
        catchError(() => EMPTY),
      );
    });
    this.looking = merge(...replies).subscribe(({ offset, sketches }) =>
      this.sketches.update((list) => this.renewed(list, offset, sketches)),
    );
  }

  /**
   * Replaces the part of the list that a page covers: from its first to its last drawing and, for
   * the first page, everything newer.
   */
  private renewed(
    list: readonly Listed[],
    offset: number,
    page: CommunitySketch[],
  ): readonly Listed[] {
    const shown = new Map(list.map((one) => [one.content.customPracticeId, one]));
    const fresh = page.map((sketch) => {
      const before = shown.get(sketch.customPracticeId);
      const isSame = JSON.stringify(before?.content) === JSON.stringify(sketch);
      return before && isSame ? before : this.listed(sketch);
    });
    const oldest = fresh.at(-1)?.time ?? 0;
    const newest = offset ? (fresh[0]?.time ?? 0) : Infinity;
    const ids = new Set(page.map(({ customPracticeId }) => customPracticeId));
    const others = list.filter(
      ({ content, time }) => (time > newest || time < oldest) && !ids.has(content.customPracticeId),
    );
    const all = [...others, ...fresh].sort((one, other) => other.time - one.time);
    const isSame = all.length === list.length && all.every((one, index) => one === list[index]);
    return isSame ? list : all;
  }

  stop(): void {
    this.loading?.unsubscribe();
    this.keepOrder();
  }

  /**
   * Stops refreshing the list: the open viewer refers to drawings by index, so the list may only
   * grow at the end.
   */
  keepOrder(): void {
    this.looking?.unsubscribe();
  }

  private listed(content: CommunitySketch): Listed {
    const time = this.serverDates.convertStringDate(content.modified);
    return { contentType: 'SKETCH', content, time };
  }
}
