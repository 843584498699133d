import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  contentChild,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { injectIsPainted } from '../after-paint';
import { MOST_DOTS } from './card-row';
import { followSwipes, landing } from './swipe';

export interface SlideChange {
  index: number;
  previous: number;
  /** Whether the user moved it by finger or mouse. */
  dragged: boolean;
}

/**
 * Context of a slide's template: `<ng-template let-item let-index="index" let-active="active">`.
 */
export interface SlideContext<T> {
  $implicit: T;
  index: number;
  active: boolean;
}

/** Elements in which no swipe starts, in every carousel. */
const NO_SWIPE =
  '.no-swiper-here, input, textarea, select, [contenteditable], ion-range, ion-toggle';

/**
 * Shows one slide; the user swipes to the next. Only the shown slide and its neighbours are drawn.
 * Slides are as wide as the carousel, up to `--slide-width`; a click on a neighbour moves to it.
 */
@Component({
  selector: 'app-carousel',
  imports: [NgTemplateOutlet],
  templateUrl: './carousel.component.html',
  styleUrl: './carousel.component.scss',
  host: { role: 'group', 'aria-roledescription': 'carousel', '(click)': 'clicked($event)' },
})
export class CarouselComponent<T> {
  readonly items = input.required<readonly T[]>();
  /** Index of the first slide to show; the carousel moves there when this changes. */
  readonly initialIndex = input(0);
  /** Long lists get a "12 / 40" in place of bullets. */
  readonly pagination = input<'bullets' | 'fraction' | 'none'>('none');
  /** Duration of a move in ms. */
  readonly speed = input(500);
  /** Whether a quick flick changes the slide; otherwise only a drag over half its width does. */
  readonly shortSwipes = input(true);
  /** Selector of further elements in which no swipe starts. */
  readonly noSwipe = input('');
  /** Set this if users type into the slides: all are drawn then, and stay as they were left. */
  readonly keepSlides = input(false);
  /**
   * Whether each slide belongs to its item, wherever that moves in the list. Otherwise it belongs to
   * its index, and stays as it is when the item there is renewed.
   */
  readonly followsItems = input(false);
  /** Emits for every change when its move begins, also for those by `slideTo`. */
  readonly slideChange = output<SlideChange>();
  /** Emits when the first slide was drawn. */
  readonly ready = output<void>();

  protected readonly slideTemplate =
    contentChild.required<TemplateRef<SlideContext<T>>>(TemplateRef);
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly mostDots = MOST_DOTS;
  private readonly wanted = linkedSignal(() => this.initialIndex());
  /** Index of the shown slide. */
  readonly index = computed(() => Math.max(0, Math.min(this.wanted(), this.items().length - 1)));
  readonly isBeginning = computed(() => this.index() === 0);
  readonly isEnd = computed(() => this.index() >= this.items().length - 1);

  /** Index of the slide that a move leaves: it and its neighbours stay until the move has ended. */
  private readonly left = signal<number | undefined>(undefined);
  private moving: ReturnType<typeof setTimeout> | undefined;
  private placed = -1;
  /** Distance in px of the shown slide from the middle when the current swipe began. */
  private swipeStart: number | undefined;
  /** A change whose move has begun on the screen, but which was not emitted yet. */
  private begun: SlideChange | undefined;
  private notifyFrame = 0;

  /** Draw the neighbours after the shown slide. */
  private readonly isPainted = injectIsPainted(() => this.items().length);
  protected readonly existing = computed((): SlideContext<T>[] => {
    const shown = this.index();
    const before = this.left() ?? shown;
    const beside = this.isPainted() ? [-1, 0, 1] : [0];
    const items = this.items();
    const near = new Set(
      this.keepSlides() && this.isPainted()
        ? items.keys()
        : [before, shown].flatMap((index) => beside.map((step) => index + step)),
    );
    return [...near]
      .filter((index) => index in items)
      .sort((a, b) => a - b)
      .map((index) => ({ $implicit: items[index], index, active: index === shown }));
  });

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterRenderEffect(() => {
      const index = this.index();
      if (!this.begun && index !== this.placed) this.place(index, 0);
    });
    afterNextRender(() => {
      const stop = followSwipes(this.host, {
        canStart: (target) => this.canStart(target),
        moved: (dx) => this.follow(dx),
        ended: (dx, velocity) => this.release(dx, velocity),
      });
      destroyRef.onDestroy(stop);
      this.ready.emit();
    });
    destroyRef.onDestroy(() => {
      clearTimeout(this.moving);
      cancelAnimationFrame(this.notifyFrame);
      this.begun = undefined;
    });
  }

  slideTo(index: number, animated = true): void {
    this.notify();
    this.go(index, animated, false);
  }

  next(): void {
    this.notify();
    this.slideTo(this.index() + 1);
  }

  prev(): void {
    this.notify();
    this.slideTo(this.index() - 1);
  }

  private go(index: number, animated: boolean, dragged: boolean): void {
    const previous = this.index();
    if (index === previous || !(index in this.items())) return;
    this.begun = { index, previous, dragged };
    const speed = animated && !isStill() ? this.speed() : 0;
    // From a slide further away, show only the last step: those between are not drawn.
    if (speed && Math.abs(index - previous) > 1) {
      this.place(index, 0, index > previous ? this.width : -this.width);
      this.forceLayout();
    }
    this.place(index, speed);
    if (!speed) return this.notify();
    // Drawing new slides takes time, so wait until the browser has begun to move the old ones.
    this.notifyFrame = requestAnimationFrame(() => setTimeout(() => this.notify()));
  }

  private notify(): void {
    const { begun } = this;
    if (!begun) return;
    this.begun = undefined;
    cancelAnimationFrame(this.notifyFrame);
    const isFar = Math.abs(begun.index - begun.previous) > 1;
    this.left.set(isFar ? undefined : begun.previous);
    this.wanted.set(begun.index);
    this.slideChange.emit(begun);
  }

  private canStart(target: Element): boolean {
    // Moving slides can be caught anywhere, even on a button: nobody aims at one that is passing.
    if (this.begun || this.left() !== undefined) return true;
    const stoppers = [NO_SWIPE, this.noSwipe(), 'app-carousel'].filter(Boolean).join();
    return target.closest(stoppers) === this.host;
  }

  private follow(dx: number): void {
    this.notify();
    this.swipeStart ??= this.offset();
    const from = this.swipeStart + dx;
    const isOutward = from > 0 ? this.isBeginning() : this.isEnd();
    this.place(this.index(), 0, isOutward ? from / 3 : from);
  }

  private release(dx: number, velocity: number): void {
    const from = (this.swipeStart ?? 0) + dx;
    this.swipeStart = undefined;
    const target = this.index() + landing(dx, from, velocity, this.width, this.shortSwipes());
    if (target !== this.index() && target in this.items()) this.go(target, true, true);
    else this.place(this.index(), isStill() ? 0 : this.speed());
  }

  /** Moves a slide to the middle, or `dx` px beside it, within `duration` ms. */
  private place(index: number, duration: number, dx = 0): void {
    const { style } = this.track().nativeElement;
    // While a finger drags, only `dx` changes, and applies at once. A duration of 0 ms would not
    // stop a move that is still running; "none" does.
    const property = duration ? '' : 'none';
    if (style.transitionProperty !== property) style.transitionProperty = property;
    if (duration) style.transitionDuration = `${duration}ms`;
    if (index !== this.placed) {
      style.transform = `translateX(calc(${-index} * (100% + var(--slide-gap))))`;
      this.placed = index;
    }
    style.translate = `${dx}px`;
    clearTimeout(this.moving);
    if (!dx) this.moving = setTimeout(() => this.left.set(undefined), duration);
  }

  private get width(): number {
    return this.track().nativeElement.offsetWidth;
  }

  /** Reading a size makes the browser apply the position from which the next move starts. */
  private forceLayout(): void {
    void this.width;
  }

  /**
   * Returns how far the shown slide is from the middle, in px. Measures any drawn slide, because the
   * shown one may not be drawn yet.
   */
  private offset(): number {
    const [slide, next] = this.track().nativeElement.children as Iterable<HTMLElement>;
    const { left, width } = slide.getBoundingClientRect();
    const step = next ? next.getBoundingClientRect().left - left : 0;
    const steps = this.index() - Number(slide.style.getPropertyValue('--index'));
    const frame = this.host.getBoundingClientRect();
    return left + steps * step + width / 2 - (frame.left + frame.width / 2);
  }

  /** A click beside the shown slide moves to its neighbour, which takes no clicks itself. */
  protected clicked({ target, clientX }: MouseEvent): void {
    const track = this.track().nativeElement;
    if (target !== this.host && target !== track) return;
    const { left, width } = this.host.getBoundingClientRect();
    const fromMiddle = clientX - (left + width / 2);
    if (Math.abs(fromMiddle) <= track.offsetWidth / 2) return;
    this.slideTo(this.index() + Math.sign(fromMiddle));
  }
}

function isStill(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches;
}
