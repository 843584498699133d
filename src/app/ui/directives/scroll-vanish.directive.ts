import {
  DestroyRef,
  Directive,
  effect,
  ElementRef,
  inject,
  input,
  numberAttribute,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { KeyboardService } from '../../core/keyboard.service';

/** A scrolling content area of Ionic. */
export type ScrollArea = HTMLElement & { getScrollElement(): Promise<HTMLElement> };

/** By scrolling element: how much each header above it has given up, in px. */
const givenUpOver = new WeakMap<HTMLElement, Map<ScrollVanishDirective, number>>();

/** Speed in px/ms from which an upward scroll counts as a fling. */
const FLING = 0.12;

interface Scroll {
  currentY: number;
  /** Distance from where the scroll began. */
  deltaY: number;
  velocityY: number;
}

/**
 * A header that shrinks while its content scrolls down. Once hidden, it comes back at the top of
 * the content or on an upward fling, and when a control in it gets the focus. The content area must
 * send its scroll events.
 */
@Directive({ selector: '[appScrollVanish]', host: { '(focusin)': 'hasFocus && restore()' } })
export class ScrollVanishDirective {
  readonly appScrollVanish = input<ScrollArea>();
  /** The header's full height in px. */
  readonly staticHeight = input(0, { transform: (value: unknown) => numberAttribute(value, 0) });
  /** Element that takes the height given up by the header. */
  readonly swiperContainer = input<HTMLElement | ElementRef<HTMLElement>>();

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private currentDelta = 0;
  private hidden = false;
  private noKeyboard = true;
  private frame = 0;

  constructor() {
    effect((onCleanup) => {
      const area = this.appScrollVanish();
      const full = this.staticHeight();
      this.currentDelta = 0;
      this.hidden = !full;
      cancelAnimationFrame(this.frame);
      // Without delay, because the page would move if the header got its height later.
      void this.write(full, 0);
      const listen = (event: Event) => this.follow((event as CustomEvent<Scroll>).detail);
      area?.addEventListener('ionScroll', listen);
      onCleanup(() => area?.removeEventListener('ionScroll', listen));
    });
    inject(KeyboardService)
      .keyboardState.pipe(takeUntilDestroyed())
      .subscribe((state) => {
        if (state === 'keyboardDidShow') {
          this.noKeyboard = false;
          this.hide();
        } else if (state === 'keyboardDidHide') {
          this.noKeyboard = true;
        }
      });
    inject(DestroyRef).onDestroy(() => {
      cancelAnimationFrame(this.frame);
      void this.appScrollVanish()
        ?.getScrollElement()
        .then((scrolling) => this.makeUp(scrolling, 0));
    });
  }

  /** Whether a keyboard user has moved the focus to a control of the header. */
  protected get hasFocus(): boolean {
    return !!this.host.querySelector(':is(a, button):focus-visible');
  }

  private follow({ currentY, deltaY, velocityY }: Scroll): void {
    // Somebody who uses the keyboard must see where the focus is.
    if (!this.noKeyboard || this.hasFocus) return;
    if (currentY === 0 && this.currentDelta) this.restore();
    else if (!this.hidden && deltaY) this.hide(deltaY);
    if (Math.abs(velocityY) > FLING && deltaY < 0) this.restore();
  }

  protected restore(): void {
    this.currentDelta = 0;
    this.hide();
  }

  /** Writes the sizes once per frame, however many scroll events come. */
  private hide(delta = 0): void {
    this.currentDelta -= delta;
    const full = this.staticHeight();
    const height = Math.max(0, Math.min(full, full + this.currentDelta));
    this.hidden = height === 0;
    cancelAnimationFrame(this.frame);
    this.frame = requestAnimationFrame(() => void this.write(height, full - height));
  }

  private async write(height: number, givenUp: number): Promise<void> {
    const size = `${height}px`;
    Object.assign(this.host.style, {
      height: size,
      minHeight: size,
      overflow: 'hidden',
      padding: '0',
    });
    const container = this.swiperContainer();
    const swiper = container instanceof ElementRef ? container.nativeElement : container;
    if (swiper) swiper.style.maxHeight = `calc(100% - ${size})`;
    const scrolling = await this.appScrollVanish()?.getScrollElement();
    if (scrolling) this.makeUp(scrolling, givenUp);
  }

  /** Adds to the top of the content what the headers have given up, so that its text stays put. */
  private makeUp(scrolling: HTMLElement, givenUp: number): void {
    const headers = givenUpOver.get(scrolling) ?? new Map<ScrollVanishDirective, number>();
    givenUpOver.set(scrolling, headers.set(this, givenUp));
    const sum = [...headers.values()].reduce((one, other) => one + other);
    scrolling.style.setProperty('--kv-padding-top', `${sum}px`);
    scrolling.style.paddingTop =
      'calc(var(--padding-top) + var(--offset-top) + var(--kv-padding-top))';
  }
}
