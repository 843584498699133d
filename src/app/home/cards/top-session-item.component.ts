/*
 * Draws the feed card of a published plan from a single input, with its thumbnail, public title
 * and a description reduced to plain text. Stars appear only for a rating above 3, and a missing
 * rating counts as 0.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CardPlan } from '../../ui/cards/session-card.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { plainLine } from './card-texts';

/** A published session plan in the feed. */
@Component({
  selector: 'top-session-item',
  imports: [SessionThumbComponent, StarRowComponent, TranslatePipe],
  template: `
    <div class="card">
      <span class="picture">
        <app-session-thumb [session]="iTopSession()" size="b" />
      </span>
      <div class="words">
        <h2>{{ iTopSession().publicTitle }}</h2>
        @if ((iTopSession().rating ?? 0) > 3) {
          <app-star-row [rating]="iTopSession().rating" />
        }
        <p class="few-lines">{{ description() }}</p>
      </div>
      <footer>
        {{ 'newsfeed.sessionButton' | translate }}
        <img src="./assets/gfx/small-icon-plansNewsfeed.svg" alt="" />
      </footer>
    </div>
  `,
  styleUrl: './feed-card.scss',
})
export class TopSessionItemComponent {
  readonly iTopSession = input.required<CardPlan>();
  /**
   * Interpolated as text, so markup has to be removed first or its tags would be visible. A plan
   * without a story gives an empty line.
   */
  protected readonly description = computed(() => plainLine(this.iTopSession().shortStory));
}
