import {
  ApplicationRef,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injectable,
  signal,
} from '@angular/core';
import type { FeedItem } from '../feed-item';
import { pause } from '../../core/pause';
import { whenShownAgain } from '../scroll-to-row';
import { FeedLoader } from './feed-loader';

/** So far around the reader's card the others are drawn, one after each frame. */
const NEAR = 12;
/** Further away they make room again, */
const FAR = 25;
/** but for the first ones, among which the cards stand that guide and promote. */
const GUIDING = 8;

/** So many fill the window at first, */
const IN_SIGHT = 2;
/** and their pictures have the line to themselves, but for no longer than this; ms. */
const HEAD_START = 1500;

/** The card to draw next: the nearest to the reader's, and none that is far from it. */
export function nextToDraw(
  count: number,
  readersCard: number,
  isDrawn: (index: number) => boolean,
): number | undefined {
  const ways = Array.from({ length: NEAR }, (_, way) => [
    readersCard + way + 1,
    readersCard - way - 1,
  ]);
  return [readersCard, ...ways.flat()].find(
    (index) => index >= 0 && index < count && !isDrawn(index),
  );
}

/** Draws a long feed bit by bit: every card has its place, and its content while it is near. */
@Injectable()
export class FeedPortions {
  private readonly app = inject(ApplicationRef);
  private readonly feed = inject(FeedLoader);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** The first card stands on the screen, and the others follow. */
  readonly hasBegun = signal(false);
  /** By their content, which a refresh may move. */
  private readonly drawn = signal<ReadonlySet<number>>(new Set());
  /** Of cards that have made room; px. */
  private readonly heights = new Map<number, number>();
  private readonly destroyed = inject(DestroyRef);
  private firstPictures: Promise<void> | undefined;
  private isSeen = false;
  private frame = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    effect(() => {
      if (this.feed.items()) this.drawNear();
    });
    const stopWatching = whenShownAgain(this.host, () => this.drawNear());
    this.destroyed.onDestroy(() => {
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

  /** What a card that made room holds free; else its content decides. */
  heightOf(contentId: number): number | undefined {
    return this.drawn().has(contentId) ? undefined : this.heights.get(contentId);
  }

  /** Card after card, each when a frame has been painted, until all that is near is drawn. */
  drawNear(): void {
    if (this.frame) return;
    this.frame = requestAnimationFrame(() => {
      this.timer = setTimeout(() => {
        this.frame = 0;
        this.drawNext();
      });
    });
  }

  private drawNext(): void {
    const items = this.feed.items() ?? [];
    this.hasBegun.set(true);
    const readersCard = this.readersCard();
    const next = nextToDraw(items.length, readersCard, (index) =>
      this.isDrawn(index, items[index].contentId),
    );
    if (next === undefined) return;
    if (next >= IN_SIGHT && !readersCard && !this.isSeen) {
      this.firstPictures ??= this.showFirstPictures();
      return;
    }
    const drawn = new Set(this.drawn()).add(items[next].contentId);
    if (drawn.size > 2 * FAR) this.makeRoom(drawn, items, readersCard);
    this.drawn.set(drawn);
    // At once, while this frame still has time; else the next one would have to wait for it.
    this.app.tick();
    this.drawNear();
  }

  private async showFirstPictures(): Promise<void> {
    const pictures = [...this.host.querySelectorAll('img')].filter(
      (picture) => picture.getBoundingClientRect().top < innerHeight,
    );
    const shown = Promise.allSettled(pictures.map((picture) => picture.decode()));
    await Promise.race([shown, pause(HEAD_START)]);
    this.isSeen = true;
    if (!this.destroyed.destroyed) this.drawNear();
  }

  /** Far cards give their content back, so that a long feed is as quick at its end as at its top. */
  private makeRoom(drawn: Set<number>, items: FeedItem[], readersCard: number): void {
    const cards = this.host.getElementsByClassName('slot');
    items.forEach(({ contentId }, index) => {
      const isFar = index >= GUIDING && Math.abs(index - readersCard) > FAR;
      if (!isFar || !drawn.has(contentId)) return;
      const card = cards[index];
      if (!card || card.contains(document.activeElement)) return;
      this.heights.set(contentId, card.getBoundingClientRect().height);
      drawn.delete(contentId);
    });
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
