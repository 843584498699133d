import { computed, DestroyRef, ElementRef, inject, Injectable, signal } from '@angular/core';
import type { IDrill } from '../../core/records/drill';
import { type ItemLayout, placeIn } from '../../item/item-layout';
import { firstLayout, resized, textCap } from './page-layout';

/** Watches the size of a drill's page and decides about its layout. */
@Injectable()
export class PageSize {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** Width of the page in px; a guess until it is measured. */
  readonly width = signal(500);
  readonly layout = signal<ItemLayout>({ isPortrait: false, isSideLayout: false, smallView: true });
  /** True after the user has enlarged a portrait drill. */
  private readonly showFullPortrait = signal(false);
  readonly place = computed(() => placeIn(this.layout(), this.showFullPortrait()));
  private readonly measuredCap = signal(0);
  private readonly showMore = signal(false);
  /**
   * Height at which long texts are cut; 0 for no limit. There is no limit if a portrait drill
   * stands beside the texts, because that would be cut, too.
   */
  readonly cap = computed(() =>
    this.showMore() || this.place() === 'besideTexts' ? 0 : this.measuredCap(),
  );
  private drill: Partial<IDrill> = {};
  private isMeasured = false;

  constructor() {
    const observer = new ResizeObserver(([entry]) => this.resize(entry.contentRect.width));
    observer.observe(this.host);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  private resize(exact: number): void {
    const width = Math.round(exact);
    if (!width || width === this.width()) return;
    this.width.set(width);
    // The first layout was made for a guessed width.
    if (!this.isMeasured) this.fit(this.drill);
    else this.layout.update((layout) => resized(layout, Number(this.drill.width), width));
    this.isMeasured = true;
  }

  fit(drill: Partial<IDrill>): void {
    this.drill = drill;
    this.layout.set(firstLayout(drill, this.width()));
  }

  toggleFullPortrait(): void {
    this.showFullPortrait.update((isFull) => !isFull);
  }

  /** Returns the height of the picture that stays above the texts while they scroll, in px. */
  covered(area: HTMLElement): number {
    return area.querySelector<HTMLElement>('.preview')?.offsetHeight ?? 0;
  }

  measureTexts(area: HTMLElement | undefined): void {
    const texts = this.host.querySelector<HTMLElement>('#description');
    if (!texts || !area) return;
    this.measuredCap.set(textCap(area.clientHeight - this.covered(area), texts.scrollHeight));
  }

  liftCap(): void {
    this.showMore.set(true);
  }
}
