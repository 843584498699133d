/*
 * Splits one rating into filled and empty stars, drawn in that order as a single image for screen
 * readers. The spoken label is derived from the filled stars, so it can't differ from what is
 * drawn.
 */
import { Component, computed, input } from '@angular/core';
import { IconComponent } from '../icon/icon.component';
import { oppositeArray, STARS, toArray } from '../stars';

/** A rating as five stars, all empty if there is none. */
@Component({
  selector: 'app-star-row',
  imports: [IconComponent],
  host: { role: 'img', '[attr.aria-label]': 'label()' },
  template: `
    @for (star of filled(); track star) {
      <app-icon name="fas-star" />
    }
    @for (star of empty(); track star) {
      <app-icon class="empty" name="far-star" />
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      gap: 2px;
      color: var(--action);
      font-size: var(--text-xs);
    }

    .empty {
      color: var(--brand);
    }
  `,
})
export class StarRowComponent {
  readonly rating = input<number>();

  protected readonly filled = computed(() => toArray(this.rating()));
  protected readonly empty = computed(() => oppositeArray(this.rating()));
  /**
   * Counts stars, not the rating itself; with none filled it says "Not rated" instead of a count
   * of zero.
   */
  protected readonly label = computed(() =>
    this.filled().length ? `${this.filled().length} of ${STARS.length} stars` : 'Not rated',
  );
}
