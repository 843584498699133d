import { DestroyRef, ElementRef, inject, Injectable, signal } from '@angular/core';
import type { ScrollCustomEvent } from '@ionic/angular';
import { BehaviorSubject } from 'rxjs';
import { AnalyticsService } from '../../core/analytics.service';
import { glide } from '../../ui/glide';
import { scrollToRow, whenShownAgain } from '../scroll-to-row';

/** The top of a card stands this far below the top of the feed; px. */
const ABOVE_CARD = 16;
const SCROLL_MS = 1000;

/** Moves the feed along with the viewer, and notes how deep it is read. */
@Injectable()
export class FeedScroll {
  private readonly analytics = inject(AnalyticsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  /** Where the viewer stands in the list that it was opened with. */
  readonly shownPosition = new BehaviorSubject(0);
  private lastNavIndex = 0;
  private isDeep = false;
  /** The last card has been reached; once for each page. */
  readonly isAtEnd = signal(false);

  constructor() {
    const following = this.shownPosition.subscribe((position) => void this.follow(position));
    const stopWatching = whenShownAgain(
      this.host,
      () => void this.follow(this.shownPosition.value),
    );
    inject(DestroyRef).onDestroy(() => {
      following.unsubscribe();
      stopWatching();
    });
  }

  /** The viewer opens there: the feed stays where it is. */
  opened(position: number): void {
    this.lastNavIndex = position;
    this.shownPosition.next(position);
  }

  /** The feed stands beside the viewer, and on a phone waits until that has closed. */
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
    if (area?.scrollTop) glide(area, 'scrollTop', 0, SCROLL_MS);
  }

  async toBottom(): Promise<void> {
    const area = await this.area();
    if (area) glide(area, 'scrollTop', area.scrollHeight - area.clientHeight, 300);
  }

  /** What is passed now for the first time. */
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
    return this.host.querySelector('ion-content')?.getScrollElement?.();
  }
}
