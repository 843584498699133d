/*
 * Lays out a star row, a count of ratings and projected content in one line that doesn't wrap,
 * where overlong projected content ends in an ellipsis.
 */
import { Component, input } from '@angular/core';
import { StarRowComponent } from '../../ui/cards/star-row.component';

/** An item's stars and number of ratings. Projected content comes at the end of the row. */
@Component({
  selector: 'app-rating-strip',
  imports: [StarRowComponent],
  template: `
    <app-star-row [rating]="rating()" />
    {{ count() ?? 0 }} rating{{ count() === 1 ? '' : 's' }}
    <span><ng-content /></span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      margin-bottom: var(--space-1);
      color: var(--ink-quiet);
      font-size: var(--text-xs);
      gap: var(--space-2);
      white-space: nowrap;
    }

    span {
      overflow: hidden;
      flex: 1;
      text-align: end;
      text-overflow: ellipsis;
    }
  `,
})
export class RatingStripComponent {
  readonly rating = input<number>();
  /**
   * A missing count reads "0 ratings", and only exactly 1 gives the singular "1 rating".
   */
  readonly count = input<number>();
}
