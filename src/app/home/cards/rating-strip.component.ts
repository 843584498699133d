import { Component, input } from '@angular/core';
import { StarRowComponent } from '../../ui/cards/star-row.component';

/** The stars of an item, and how many people gave them. */
@Component({
  selector: 'app-rating-strip',
  imports: [StarRowComponent],
  template: `
    <app-star-row [rating]="rating()" />
    {{ count() ?? 0 }} rating{{ count() === 1 ? '' : 's' }}
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: flex-end;
      white-space: nowrap;
    }
  `,
})
export class RatingStripComponent {
  readonly rating = input<number>();
  readonly count = input<number>();
}
