/*
 * Draws the average as a row of stars, with one bar below it for each number of stars. The average
 * and the total come in as inputs of their own, so they can show before the single ratings have
 * loaded; the bars are worked out from those ratings by starLevels.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import type { SessionRating } from '../published-plan';
import { starLevels } from './summary-rules';

/**
 * Ordered from one star upwards, because the template looks a label up by stars - 1: five stars
 * read index 4, 'fiveStar'.
 */
const LABELS = ['oneStar', 'twoStar', 'threeStar', 'fourStar', 'fiveStar'];

/** A plan's average rating, and how often each number of stars was given. */
@Component({
  selector: 'app-star-levels',
  imports: [StarRowComponent, TranslatePipe],
  template: `
    <p>
      <b>{{ 'session.summary.averageRating' | translate }}</b>
      <app-star-row [rating]="rating()" />
      <small>from {{ 'session.summary.ratings' | translate: { count: ratingCount() } }}</small>
    </p>
    <ul>
      @for (level of levels(); track level.stars) {
        <li>
          <span>{{ 'session.summary.' + labels[level.stars - 1] | translate }}</span>
          <span class="bar"><span [style.width.%]="level.share"></span></span>
          @if (ratings()) {
            <span>{{ 'session.summary.votes' | translate: { count: level.count } }}</span>
          }
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: block;
      font-size: var(--text-s);
    }

    p {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-2);
    }

    small {
      color: var(--ink-quiet);
    }

    ul {
      padding: 0;
      margin: var(--space-2) 0 0;
      list-style: none;
    }

    li {
      display: grid;
      align-items: center;
      color: var(--ink-quiet);
      column-gap: var(--space-2);
      font-size: var(--text-xs);
      grid-template-columns: 46px minmax(20px, 1fr) 48px;
      line-height: 22px;
    }

    .bar {
      height: 6px;
      overflow: hidden;
      border-radius: var(--pill);
      background: var(--shape);

      span {
        display: block;
        height: 100%;
        border-radius: inherit;
        background: var(--action);
      }
    }
  `,
})
export class StarLevelsComponent {
  readonly rating = input<number>();
  /**
   * The total that the bars' shares are measured against: 2 ratings of a kind out of 3 fill 67% of
   * the bar. With 0 the bars stay empty.
   */
  readonly ratingCount = input(0);
  /** Undefined or null until they have loaded. */
  readonly ratings = input<readonly SessionRating[] | null>();

  protected readonly labels = LABELS;
  /**
   * Until the ratings arrive, an empty list stands in, so the rows are there with empty bars. The
   * template leaves out the vote counts meanwhile; a loaded but empty list does show them.
   */
  protected readonly levels = computed(() => starLevels(this.ratings() ?? [], this.ratingCount()));
}
