import type { Signal } from '@angular/core';
import { signal } from '@angular/core';
import type { CarouselComponent, SlideChange } from '../../ui/carousel/carousel.component';

type Carousel = Pick<CarouselComponent<unknown>, 'index' | 'slideTo'> | undefined;

/** Delay before the second carousel follows the first (ms). */
const DELAY = 200;

/** Keeps two carousels on the same slide. */
export class PairedCarousels {
  private readonly current = signal(0);
  readonly index = this.current.asReadonly();
  private following: ReturnType<typeof setTimeout> | undefined;
  /** The slide that each carousel was sent to, until it reports that move. */
  private readonly sent = new Map<Carousel, number>();

  constructor(
    private readonly pictures: Signal<Carousel>,
    private readonly texts: Signal<Carousel>,
  ) {}

  /** Handles a move of either carousel, by the user or by `slideTo`. */
  moved(carousel: Carousel, { index, dragged }: SlideChange): void {
    const isSent = !dragged && this.sent.get(carousel) === index;
    this.sent.delete(carousel);
    if (isSent) return;
    this.current.set(index);
    clearTimeout(this.following);
    const other = carousel === this.pictures() ? this.texts : this.pictures;
    this.following = setTimeout(() => this.send(other(), index), DELAY);
  }

  goTo(index: number, animated = true): void {
    clearTimeout(this.following);
    this.current.set(index);
    this.send(this.pictures(), index, animated);
    this.send(this.texts(), index, animated);
  }

  stop(): void {
    clearTimeout(this.following);
  }

  private send(carousel: Carousel, index: number, animated = true): void {
    if (!carousel || carousel.index() === index) return;
    this.sent.set(carousel, index);
    carousel.slideTo(index, animated);
  }
}
