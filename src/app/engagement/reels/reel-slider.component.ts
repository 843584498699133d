import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  contentChild,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { followMouse } from '../../ui/carousel/mouse-drag';

/**
 * Context of the slide's template: `<ng-template let-item let-position="position"
 * let-active="active">`
 */
export interface ReelContext<T> {
  $implicit: T;
  position: number;
  active: boolean;
}

/**
 * The items are rendered three times, so that the middle copy always has neighbours on both sides.
 */
const COPIES = [0, 1, 2];
/** A scroll counts as finished after this time without movement, in ms. */
const STILL = 120;

/** An endless slider, vertical on narrow screens and horizontal on wide ones. */
@Component({
  selector: 'app-reel-slider',
  imports: [NgTemplateOutlet],
  templateUrl: './reel-slider.component.html',
  styleUrl: './reel-slider.component.scss',
  host: {
    role: 'group',
    'aria-roledescription': 'carousel',
    '[class.upright]': 'isUpright()',
    '(keydown)': 'onKey($event)',
  },
})
export class ReelSliderComponent<T> {
  readonly items = input.required<readonly T[]>();
  /** Position of the first slide shown. */
  readonly start = input(0);
  readonly isUpright = input(false);
  readonly hasBullets = input(false);
  /** Emits the position of each slide that has stopped in the middle, including the first. */
  readonly settled = output<number>();

  protected readonly slide = contentChild.required<TemplateRef<ReelContext<T>>>(TemplateRef);
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  protected readonly slides = computed(() =>
    COPIES.flatMap((copy) =>
      this.items().map((item, position) => ({
        item,
        position,
        key: copy * this.items().length + position,
      })),
    ),
  );
  /** Index of the middle slide among all three copies. */
  protected readonly active = signal(-1);
  readonly position = computed(() => Math.max(0, this.active()) % this.items().length);
  private still: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      this.jump(this.items().length + this.start());
      const track = this.track().nativeElement;
      const leave = followMouse(track, {
        started: () => track.classList.add('moving'),
        ended: () => {
          track.classList.remove('moving');
          this.scrollToSlide(this.nearest());
        },
      });
      destroyRef.onDestroy(leave);
    });
    destroyRef.onDestroy(() => clearTimeout(this.still));
  }

  /** Moves forward by this number of slides, or back if it is negative. */
  move(steps: number): void {
    this.scrollToSlide(this.active() + steps);
  }

  protected scrollToSlide(key: number): void {
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
    this.track().nativeElement.scrollTo({
      ...this.scrollOffsetOf(key),
      behavior: isStill ? 'instant' : 'smooth',
    });
  }

  protected scrollToPosition(position: number): void {
    this.move(position - this.position());
  }

  protected onScroll(): void {
    clearTimeout(this.still);
    this.still = setTimeout(() => this.settle(), STILL);
  }

  private settle(): void {
    if (this.track().nativeElement.classList.contains('moving')) return;
    const count = this.items().length;
    const key = this.nearest();
    const middle = count + (key % count);
    if (middle !== this.active()) this.jump(middle);
    else if (key !== middle) this.track().nativeElement.scrollTo(this.scrollOffsetOf(middle));
  }

  /** Jumps to the same slide of the middle copy, which looks the same to the user. */
  private jump(key: number): void {
    this.track().nativeElement.scrollTo({ ...this.scrollOffsetOf(key), behavior: 'instant' });
    this.active.set(key);
    this.settled.emit(this.position());
  }

  private scrollOffsetOf(key: number): { left: number; top: number } {
    const track = this.track().nativeElement;
    const slide = track.children[key] as HTMLElement | undefined;
    if (!slide) return { left: track.scrollLeft, top: track.scrollTop };
    return {
      left: slide.offsetLeft + slide.offsetWidth / 2 - track.clientWidth / 2,
      top: slide.offsetTop + slide.offsetHeight / 2 - track.clientHeight / 2,
    };
  }

  private nearest(): number {
    const { scrollLeft, scrollTop, children } = this.track().nativeElement;
    const distances = [...children].map((_, key) => {
      const { left, top } = this.scrollOffsetOf(key);
      return Math.abs(left - scrollLeft) + Math.abs(top - scrollTop);
    });
    return distances.indexOf(Math.min(...distances));
  }

  /** A click beside the middle slide moves to the neighbour on that side. */
  protected onClick({ clientX, clientY, target }: MouseEvent): void {
    const track = this.track().nativeElement;
    if (target !== track) return;
    const slide = track.children[this.active()].getBoundingClientRect();
    if (clientX < slide.left || clientY < slide.top) this.move(-1);
    else if (clientX > slide.right || clientY > slide.bottom) this.move(1);
  }

  protected onKey(event: KeyboardEvent): void {
    const steps: Record<string, number> = {
      ArrowLeft: -1,
      ArrowUp: -1,
      ArrowRight: 1,
      ArrowDown: 1,
    };
    if (!(event.key in steps)) return;
    event.preventDefault();
    this.move(steps[event.key]);
  }
}
