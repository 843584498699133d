import { computed, DestroyRef, ElementRef, inject, Injectable, signal } from '@angular/core';
import type { IDrill } from '../../core/records/drill';
import { type ItemLayout, placeIn } from '../../item/item-layout';
import { firstLayout, resized, textCap } from './page-layout';

/** Follows the size of one drill page and decides what has room where. */
@Injectable()
export class PageSize {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** The page's own width in px; a guess until it is measured. */
  readonly width = signal(500);
  readonly layout = signal<ItemLayout>({ isPortrait: false, isSideLayout: false, smallView: true });
  /** The reader wants an upright drill in full, above the texts. */
  private readonly showFullPortrait = signal(false);
  readonly place = computed(() => placeIn(this.layout(), this.showFullPortrait()));
  private readonly measuredCap = signal(0);
  private readonly showMore = signal(false);
  /** The height at which long texts are cut off for now; 0 for none, also not to cut a film beside. */
  readonly cap = computed(() =>
    this.showMore() || this.place() === 'besideTexts' ? 0 : this.measuredCap(),
  );
  private drillWidth = NaN;

  constructor() {
    const observer = new ResizeObserver(([entry]) => this.resize(entry.contentRect.width));
    observer.observe(this.host);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  private resize(exact: number): void {
    const width = Math.round(exact);
    if (!width || width === this.width()) return;
    this.width.set(width);
    this.layout.update((layout) => resized(layout, this.drillWidth, width));
  }

  fit(drill: IDrill): void {
    this.drillWidth = Number(drill.width);
    this.layout.set(firstLayout(drill, this.width()));
  }

  toggleFullPortrait(): void {
    this.showFullPortrait.update((isFull) => !isFull);
  }

  /** The height of what stays above the texts while they scroll; px. */
  covered(area: HTMLElement): number {
    return area.querySelector<HTMLElement>('.preview')?.offsetHeight ?? 0;
  }

  measureTexts(area: HTMLElement | undefined): void {
    const texts = this.host.querySelector<HTMLElement>('#description');
    if (!texts || !area) return;
    this.measuredCap.set(textCap(area.clientHeight - this.covered(area), texts.offsetHeight));
  }

  liftCap(): void {
    this.showMore.set(true);
  }
}
