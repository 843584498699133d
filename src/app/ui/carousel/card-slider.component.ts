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
import { StepButtonsComponent } from './step-buttons.component';
import { glide } from '../glide';
import { MOVE_MS, nearestStop, stopsOf } from './card-row';
import { followMouse } from './mouse-drag';

/** How long the row is away after a new width, in ms. */
const REBUILD_MS = 200;
/** After a drag, to the nearest card. */
const SETTLE_MS = 250;

/** `<ng-template let-item let-index="index">` */
export interface CardContext<T> {
  $implicit: T;
  index: number;
}

/**
 * A row of cards that fingers push, a mouse draws along and arrows move card by card. Its template
 * is one card, which answers the tap itself.
 */
@Component({
  selector: 'app-card-slider',
  imports: [NgTemplateOutlet, StepButtonsComponent],
  templateUrl: './card-slider.component.html',
  styleUrl: './card-slider.component.scss',
  // The content viewer takes no swipe that starts in here for its own.
  host: { class: 'no-swiper-here', '[style.--card-width.px]': 'cardWidth()' },
})
export class CardSliderComponent<T> {
  readonly items = input.required<readonly T[]>();
  /** Tells screen readers what the row holds. */
  readonly label = input.required<string>();
  /** What a card takes with the gap beside it, in px. */
  readonly cardWidth = input(268);
  /** How many cards must fit for the arrows to go; all of them unless given. */
  readonly compared = input<number>();
  /** The page's width in px, where the cards are to fit that; else the row's own. */
  readonly pageWidth = input<number>();

  protected readonly card = contentChild.required<TemplateRef<CardContext<T>>>(TemplateRef);
  private readonly row = viewChild.required<ElementRef<HTMLElement>>('row');
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  private readonly width = signal(0);
  protected readonly height = signal(0);
  /** True shortly after a new width: the row then begins anew, from its first card. */
  protected readonly widthChange = signal(false);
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
    effect((onCleanup) => onCleanup(this.attend(this.row().nativeElement)));
    // Watched anew, a row reports once the page is laid out; asking sooner would lay it out twice.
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
    this.glideTo(this.stop() + cards, MOVE_MS);
  }

  private attend(row: HTMLElement): () => void {
    const follow = (): void => this.stop.set(nearestStop(this.stops(), row.scrollLeft));
    row.addEventListener('scroll', follow, { passive: true });
    const leave = followMouse(row, {
      started: () => {
        this.halt();
        row.classList.add('moving');
      },
      ended: () => this.glideTo(this.stop(), SETTLE_MS),
    });
    return () => {
      this.halt();
      leave();
      row.removeEventListener('scroll', follow);
    };
  }

  private glideTo(stop: number, ms: number): void {
    const row = this.row().nativeElement;
    const place = this.stops()[stop];
    if (place === undefined) return;
    this.halt();
    row.classList.add('moving');
    this.halt = glide(row, 'scrollLeft', place, ms, () => row.classList.remove('moving'));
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
    this.row().nativeElement.scrollLeft = 0;
    clearTimeout(this.rebuilt);
    this.rebuilt = setTimeout(() => this.widthChange.set(false), REBUILD_MS);
  }
}
