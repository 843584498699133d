/*
 * Lays out session plans in a virtual-scrolling grid with pictures of their own shape. Entries go
 * through `record` on their way to the cards, and a tapped card comes back as its index in
 * `sessionResults`.
 */
import { Component, input, output } from '@angular/core';
import { PLAN_SHAPE } from '../../ui/cards/picture-shapes';
import { type CardPlan, SessionCardComponent } from '../../ui/cards/session-card.component';
import { CardGridComponent } from './card-grid.component';
import { recordOf, type Result } from './result';

/** Shows cards of session plans. */
@Component({
  selector: 'app-session-search',
  imports: [CardGridComponent, SessionCardComponent],
  template: `
    <app-card-grid
      [items]="sessionResults()"
      [width]="width()"
      [textHeight]="162"
      [pictureShape]="shape"
      (opened)="openSession.emit($event)"
    >
      <ng-template let-item>
        <app-session-card [session]="record(item)" [myPlans]="myPlans()" />
      </ng-template>
    </app-card-grid>
  `,
  styles: ':host { display: contents; }',
})
export class SessionSearchComponent {
  readonly sessionResults = input<readonly Result<CardPlan>[] | null>();
  readonly width = input<number>();
  /** True if the list holds the records themselves instead of search results. */
  readonly fromFavourites = input(false);
  /** The plans are the user's own. */
  readonly myPlans = input(false);
  readonly openSession = output<number>();

  /**
   * The grid computes its row height from this shape, so it has to match the pictures that the
   * cards show. It is a field because a template can't read an imported constant.
   */
  protected readonly shape = PLAN_SHAPE;

  /**
   * Gives undefined for a plain record while `fromFavourites` is false, as it has no `data`.
   */
  protected record(item: Result<CardPlan>): CardPlan | undefined {
    return recordOf(item, this.fromFavourites());
  }
}
