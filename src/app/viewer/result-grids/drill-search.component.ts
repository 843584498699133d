/*
 * Lays out drills in a virtual-scrolling grid whose rows depend on the screen as well as on the
 * column. The grid hands each entry to the template, which unwraps it for the card, and returns
 * only the index of a tapped card.
 */
import { Component, input, output } from '@angular/core';
import { type CardDrill, DrillCardComponent } from '../../ui/cards/drill-card.component';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { CardGridComponent } from './card-grid.component';
import { recordOf, type Result } from './result';

/** Shows drill cards with their descriptions. */
@Component({
  selector: 'app-drill-search',
  imports: [CardGridComponent, DrillCardComponent],
  template: `
    <app-card-grid
      [items]="drillResults()"
      [width]="width()"
      [textHeight]="isPhone() ? 93 : 158"
      (opened)="openDrill.emit($event)"
    >
      <ng-template let-item>
        <app-drill-card [drill]="record(item)" [showDescription]="true" />
      </ng-template>
    </app-card-grid>
  `,
  styles: ':host { display: contents; }',
})
export class DrillSearchComponent {
  /** Phones show the cards without descriptions. */
  protected readonly isPhone = injectMedia(`(width <= ${WIDE}px)`);
  readonly drillResults = input<readonly Result<CardDrill>[] | null>();
  /**
   * Width of the column, not of the screen: it sets the number of cards in a row, while `isPhone`
   * sets the text height, 93 or 158 px before text scaling.
   */
  readonly width = input<number>();
  /** True if the list holds the records themselves instead of search results. */
  readonly fromFavourites = input(false);
  readonly openDrill = output<number>();

  protected record(item: Result<CardDrill>): CardDrill | undefined {
    return recordOf(item, this.fromFavourites());
  }
}
