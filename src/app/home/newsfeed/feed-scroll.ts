import { DestroyRef, ElementRef, inject, Injectable, signal } from '@angular/core';
import type { ScrollCustomEvent } from '@ionic/angular';
import { BehaviorSubject } from 'rxjs';
import { AnalyticsService } from '../../core/analytics.service';
import { animateScroll } from '../../ui/animate-scroll';
import { detailStack } from '../../ui/detail-stack';
import { scrollToRow, whenShownAgain } from '../scroll-to-row';

/** Space above a card after scrolling to it, in px. */
const ABOVE_CARD = 16;
const SCROLL_MS = 1000;
/** Distance from the end that still counts as there, in px: a message appears below the last card. */
const NEAR_END = 150;

/** Scrolls the feed along with the viewer, and reports how far the user scrolls. */
@Injectable()
export class FeedScroll {
  private readonly analytics = inject(AnalyticsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  /** The viewer's position in its list. */
  readonly shownPosition = new BehaviorSubject(0);
  private lastNavIndex = 0;
  private isDeep = false;
  private scrollArea: HTMLElement | undefined;
  /** Whether the last card was reached since the page was opened. */
  readonly isAtEnd = signal(false);

  constructor() {
    const subscription = this.shownPosition.subscribe((position) => void this.follow(position));
    const stopWatching = whenShownAgain(
      this.host,
      () => void this.follow(this.shownPosition.value),
    );
    inject(DestroyRef).onDestroy(() => {
      subscription.unsubscribe();
      stopWatching();
    });
  }

  /** Call this when the viewer opens. The feed doesn't scroll then. */
  opened(position: number): void {
    this.lastNavIndex = position;
    this.shownPosition.next(position);
  }

  /** Scrolls to the viewer's item. On a phone, this happens after the viewer has closed. */
  private async follow(position: number): Promise<void> {
    const area = await this.area();
    if (position === this.lastNavIndex || position !== this.shownPosition.value) return;
    const card = this.host.querySelector(`[data-position="${position}"]`);
    if (!card || !area?.clientHeight) return;
    this.lastNavIndex = position;
    scrollToRow(area, card, SCROLL_MS, ABOVE_CARD);
  }

  async toTop(): Promise<void> {
    this.opened(0);
    const area = await this.area();
    if (area?.scrollTop) animateScroll(area, 'scrollTop', 0, SCROLL_MS);
  }

  async toBottom(): Promise<void> {
    const area = await this.area();
    if (area) animateScroll(area, 'scrollTop', area.scrollHeight - area.clientHeight, 300);
  }

  /** Whether the end of the feed is in view now. */
  showsEnd(): boolean {
    const { clientHeight = 0, scrollHeight = 0, scrollTop = 0 } = this.scrollArea ?? {};
    return scrollHeight - clientHeight - scrollTop < NEAR_END;
  }

  /** Whether nobody reads the feed: it is at its top, and nothing opened from it is open. */
  async isAtRest(): Promise<boolean> {
    const area = await this.area();
    const isAtTop = this.host.checkVisibility() && !area?.scrollTop;
    return isAtTop && !(await detailStack('newsfeedNav')?.canGoBack());
  }

  /** Returns which marks were passed for the first time. */
  async passed({ detail }: ScrollCustomEvent): Promise<{ depth?: boolean; end?: boolean }> {
    if (this.isDeep && this.isAtEnd()) return {};
    const area = await this.area();
    if (!area) return {};
    const most = area.scrollHeight - area.clientHeight;
    const depth = !this.isDeep && detail.scrollTop > most * 0.55;
    const end = !this.isAtEnd() && detail.scrollTop > most * 0.999;
    if (depth) {
      this.isDeep = true;
      this.analytics.logEvent('scrolled_trending_content');
    }
    if (end) this.isAtEnd.set(true);
    return { depth, end };
  }

  private async area(): Promise<HTMLElement | undefined> {
    this.scrollArea = await this.host.querySelector('ion-content')?.getScrollElement?.();
    return this.scrollArea;
  }
}
