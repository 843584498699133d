import {
  ApplicationRef,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injectable,
  signal,
} from '@angular/core';
import { sleep } from '../../core/timing';
import type { FeedItem } from '../feed-item';
import { whenShownAgain } from '../scroll-to-row';
import { FeedLoader } from './feed-loader';

/** This many cards are rendered before and after the current one. */
const NEAR = 12;
/** Cards that are further away than this are emptied again. */
const FAR = 25;
/** The first cards are never emptied, because those that guide and promote are among them. */
const GUIDING = 8;

/** Number of cards that fill the window at first. */
const IN_SIGHT = 2;
/** Longest wait in ms for the pictures of these cards, before more are rendered. */
const HEAD_START = 1500;

/** Returns the index of the next card to render: the nearest to the current one, if any is near. */
export function nextToDraw(
  count: number,
  currentCard: number,
  isDrawn: (index: number) => boolean,
): number | undefined {
  const neighbours = Array.from({ length: NEAR }, (_, distance) => [
    currentCard + distance + 1,
    currentCard - distance - 1,
  ]);
  return [currentCard, ...neighbours.flat()].find(
    (index) => index >= 0 && index < count && !isDrawn(index),
  );
}

/**
 * Renders a long feed in steps. Every card has an element, but content only while it is near the
 * window.
 */
@Injectable()
export class FeedPortions {
  private readonly app = inject(ApplicationRef);
  private readonly feed = inject(FeedLoader);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** Whether the first card was rendered. */
  readonly hasBegun = signal(false);
  /** Ids of rendered items, because a refresh may change their index. */
  private readonly drawn = signal<ReadonlySet<number>>(new Set());
  /** Heights of emptied cards, in px. */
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

  /** Returns only the first card until that is rendered, and then all. */
  begun<T>(feed: T[]): T[] {
    return this.hasBegun() ? feed : feed.slice(0, 1);
  }

  isDrawn(index: number, contentId: number): boolean {
    return !index || this.drawn().has(contentId);
  }

  /** Returns the height of an emptied card. Others get theirs from their content. */
  heightOf(contentId: number): number | undefined {
    return this.drawn().has(contentId) ? undefined : this.heights.get(contentId);
  }

  /** Renders the near cards one by one, each after a frame was painted. */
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
    const currentCard = this.currentCard();
    const next = nextToDraw(items.length, currentCard, (index) =>
      this.isDrawn(index, items[index].contentId),
    );
    if (next === undefined) return;
    if (next >= IN_SIGHT && !currentCard && !this.isSeen) {
      this.firstPictures ??= this.showFirstPictures();
      return;
    }
    const drawn = new Set(this.drawn()).add(items[next].contentId);
    if (drawn.size > 2 * FAR) this.makeRoom(drawn, items, currentCard);
    this.drawn.set(drawn);
    // Render at once, while this frame still has time.
    this.app.tick();
    this.drawNear();
  }

  private async showFirstPictures(): Promise<void> {
    const pictures = [...this.host.querySelectorAll('img')].filter(
      (picture) => picture.getBoundingClientRect().top < innerHeight,
    );
    const shown = Promise.allSettled(pictures.map((picture) => picture.decode()));
    await Promise.race([shown, sleep(HEAD_START)]);
    this.isSeen = true;
    if (!this.destroyed.destroyed) this.drawNear();
  }

  /** Empties distant cards, so that a long feed stays fast. */
  private makeRoom(drawn: Set<number>, items: FeedItem[], currentCard: number): void {
    const cards = this.host.getElementsByClassName('slot');
    items.forEach(({ contentId }, index) => {
      const isFar = index >= GUIDING && Math.abs(index - currentCard) > FAR;
      if (!isFar || !drawn.has(contentId)) return;
      const card = cards[index];
      if (!card || card.contains(document.activeElement)) return;
      this.heights.set(contentId, card.getBoundingClientRect().height);
      drawn.delete(contentId);
    });
  }

  /** Returns the index of the first visible card. */
  private currentCard(): number {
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
