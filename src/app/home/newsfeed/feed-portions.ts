import { DestroyRef, effect, ElementRef, inject, Injectable, signal } from '@angular/core';
import { whenShownAgain } from '../scroll-to-row';
import { FeedLoader } from './feed-loader';

/** So far around the reader's card the others are drawn, */
const NEAR = 12;
/** so many after each frame. */
const PORTION = 2;

/** The cards to draw next: the nearest to the reader's first, and none that are far from it. */
export function nextPortion(
  count: number,
  readersCard: number,
  isDrawn: (index: number) => boolean,
): number[] {
  const ways = Array.from({ length: NEAR }, (_, way) => [
    readersCard + way + 1,
    readersCard - way - 1,
  ]);
  return [readersCard, ...ways.flat()]
    .filter((index) => index >= 0 && index < count && !isDrawn(index))
    .slice(0, PORTION);
}

/** Draws a long feed bit by bit: every card has its place at once, and its content when it is near. */
@Injectable()
export class FeedPortions {
  private readonly feed = inject(FeedLoader);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** The first card stands on the screen, and the others follow. */
  readonly hasBegun = signal(false);
  /** By their content, which a refresh may move. */
  private readonly drawn = signal<ReadonlySet<number>>(new Set());
  private frame = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    effect(() => {
      if (this.feed.items()) this.drawNear();
    });
    const stopWatching = whenShownAgain(this.host, () => this.drawNear());
    inject(DestroyRef).onDestroy(() => {
      stopWatching();
      cancelAnimationFrame(this.frame);
      clearTimeout(this.timer);
    });
  }

  /** What the feed begins with: its first card, and as soon as that stands all of them. */
  begun<T>(feed: T[]): T[] {
    return this.hasBegun() ? feed : feed.slice(0, 1);
  }

  isDrawn(index: number, contentId: number): boolean {
    return !index || this.drawn().has(contentId);
  }

  /** Portion after portion, each when a frame has been painted, until all that is near is drawn. */
  drawNear(): void {
    if (this.frame) return;
    this.frame = requestAnimationFrame(() => {
      this.timer = setTimeout(() => {
        this.frame = 0;
        this.drawPortion();
      });
    });
  }

  private drawPortion(): void {
    const items = this.feed.items() ?? [];
    this.hasBegun.set(true);
    const next = nextPortion(items.length, this.readersCard(), (index) =>
      this.isDrawn(index, items[index].contentId),
    );
    if (!next.length) return;
    this.drawn.update((drawn) => new Set([...drawn, ...next.map((at) => items[at].contentId)]));
    this.drawNear();
  }

  /** The first card that reaches into the window. */
  private readersCard(): number {
    const cards = this.host.getElementsByClassName('slot');
    const { top } = this.host.getBoundingClientRect();
    let first = 0;
    for (let last = cards.length - 1; first < last;) {
      const middle = Math.floor((first + last) / 2);
      if (cards[middle].getBoundingClientRect().bottom >= top) last = middle;
      else first = middle + 1;
    }
    return first;
  }
}
