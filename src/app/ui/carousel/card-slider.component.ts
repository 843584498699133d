import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  contentChild,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { animateScroll } from '../animate-scroll';
import { MOST_DOTS, MOVE_MS, nearestStop, stopsOf } from './card-row';
import { followMouse } from './mouse-drag';
import { StepButtonsComponent } from './step-buttons.component';

/** How long the row is hidden after its width has changed, in ms. */
const REBUILD_MS = 200;
/** Duration of the move to the nearest card after a drag, in ms. */
const SETTLE_MS = 250;

/** Context of the card's template: `<ng-template let-item let-index="index">`. */
export interface CardContext<T> {
  $implicit: T;
  index: number;
}

/**
 * A row of cards that is scrolled by finger, dragged by mouse or moved card by card with arrow
 * buttons. The template draws one card, which handles its own taps.
 */
@Component({
  selector: 'app-card-slider',
  imports: [NgTemplateOutlet, StepButtonsComponent],
  templateUrl: './card-slider.component.html',
  styleUrl: './card-slider.component.scss',
  // Stops the content viewer from treating a swipe in here as its own.
  host: { class: 'no-swiper-here', '[style.--card-width.px]': 'cardWidth()' },
})
export class CardSliderComponent<T> {
  readonly items = input.required<readonly T[]>();
  /** Describes the row to screen readers. */
  readonly label = input.required<string>();
  /** Width of a card and the gap beside it, in px. */
  readonly cardWidth = input(268);
  /** The arrow buttons are hidden if this many cards fit; by default, if all fit. */
  readonly compared = input<number>();
  /** Width in px that the cards must fit into; by default the row's own. */
  readonly pageWidth = input<number>();

  protected readonly card = contentChild.required<TemplateRef<CardContext<T>>>(TemplateRef);
  private readonly row = viewChild.required<ElementRef<HTMLElement>>('row');
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  private readonly width = signal(0);
  protected readonly height = signal(0);
  /** True for a moment after the width has changed. */
  protected readonly widthChange = signal(false);
  protected readonly mostDots = MOST_DOTS;
  protected readonly stops = signal<number[]>([0]);
  protected readonly stop = signal(0);

  private readonly allFit = computed(
    () =>
      (this.pageWidth() || this.width()) >
      this.cardWidth() * (this.compared() ?? this.items().length),
  );
  protected readonly isBeginning = computed(() => this.allFit() || this.stop() === 0);
  protected readonly isEnd = computed(
    () => this.allFit() || this.stop() >= this.stops().length - 1,
  );

  private halt = (): void => undefined;
  private rebuilt: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    const sizes = new ResizeObserver(([{ contentRect }]) => this.resized(contentRect.width));
    sizes.observe(this.host);
    effect((onCleanup) => onCleanup(this.followScrolling(this.row().nativeElement)));
    // An observer reports right after the layout. Measuring earlier would cause a second layout.
    const rows = new ResizeObserver(([{ target }]) => this.measure(target as HTMLElement));
    afterRenderEffect(() => {
      this.items();
      this.width();
      const row = this.row().nativeElement;
      rows.disconnect();
      rows.observe(row);
    });
    inject(DestroyRef).onDestroy(() => {
      sizes.disconnect();
      rows.disconnect();
      clearTimeout(this.rebuilt);
      this.halt();
    });
  }

  protected move(cards: 1 | -1): void {
    this.scrollTo(this.stop() + cards, MOVE_MS);
  }

  private followScrolling(row: HTMLElement): () => void {
    const follow = (): void => this.stop.set(nearestStop(this.stops(), row.scrollLeft));
    row.addEventListener('scroll', follow, { passive: true });
    const leave = followMouse(row, {
      started: () => {
        this.halt();
        row.classList.add('moving');
      },
      ended: () => this.scrollTo(this.stop(), SETTLE_MS),
    });
    return () => {
      this.halt();
      leave();
      row.removeEventListener('scroll', follow);
    };
  }

  private scrollTo(stop: number, ms: number): void {
    const row = this.row().nativeElement;
    const left = this.stops()[stop];
    if (left === undefined) return;
    this.halt();
    row.classList.add('moving');
    this.halt = animateScroll(row, 'scrollLeft', left, ms, () => row.classList.remove('moving'));
  }

  private measure(row: HTMLElement): void {
    const cards = [...row.children] as HTMLElement[];
    const starts = cards.map((card) => card.offsetLeft - cards[0].offsetLeft);
    this.stops.set(stopsOf(starts.length ? starts : [0], row.scrollWidth - row.clientWidth));
    this.stop.set(nearestStop(this.stops(), row.scrollLeft));
    this.height.set(row.offsetHeight);
  }

  private resized(width: number): void {
    const before = this.width();
    if (!width || width === before) return;
    this.width.set(width);
    if (!before) return;
    this.widthChange.set(true);
    this.halt();
    clearTimeout(this.rebuilt);
    this.rebuilt = setTimeout(() => this.widthChange.set(false), REBUILD_MS);
  }
}
