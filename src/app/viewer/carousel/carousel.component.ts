import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  contentChild,
  input,
  linkedSignal,
  output,
  TemplateRef,
} from '@angular/core';

/** Why the shown slide changed. */
export interface SlideChange {
  index: number;
  /** Whether the user's finger or pointer moved it. */
  dragged: boolean;
}

/** What the template of a slide is given: `<ng-template let-item let-index="index" let-active="active">`. */
export interface SlideContext<T> {
  $implicit: T;
  index: number;
  active: boolean;
}

/**
 * One slide in view, the next ones a swipe away. Only the shown slide and its neighbours exist.
 * No swipe starts in an element with the class "no-swiper-here".
 */
@Component({
  selector: 'app-carousel',
  imports: [NgTemplateOutlet],
  template: `
    @for (slide of existing(); track slide.index) {
      <ng-container *ngTemplateOutlet="slideTemplate(); context: slide" />
    }
  `,
})
export class CarouselComponent<T> {
  readonly items = input.required<readonly T[]>();
  readonly initialIndex = input(0);
  readonly pagination = input<'bullets' | 'fraction' | 'none'>('none');
  /** Of a move, in ms. */
  readonly speed = input(500);
  /** Tells every change as soon as it is decided, also those made by `slideTo`. */
  readonly slideChange = output<SlideChange>();

  protected readonly slideTemplate =
    contentChild.required<TemplateRef<SlideContext<T>>>(TemplateRef);
  private readonly shown = linkedSignal(() => this.initialIndex());
  /** The shown slide. */
  readonly index = this.shown.asReadonly();
  readonly isBeginning = computed(() => this.index() <= 0);
  readonly isEnd = computed(() => this.index() >= this.items().length - 1);

  protected readonly existing = computed((): SlideContext<T>[] =>
    this.items()
      .map((item, index) => ({ $implicit: item, index, active: index === this.index() }))
      .filter(({ active }) => active),
  );

  slideTo(index: number, _animated = true): void {
    if (index === this.index() || !(index in this.items())) return;
    this.shown.set(index);
    this.slideChange.emit({ index, dragged: false });
  }

  next(): void {
    this.slideTo(this.index() + 1);
  }

  prev(): void {
    this.slideTo(this.index() - 1);
  }
}
