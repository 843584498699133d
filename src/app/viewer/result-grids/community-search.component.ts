/*
 * Lays out community records as cards in a virtual-scrolling grid. The grid passes each entry back
 * to the template, where `record` unwraps it for the card. A tap travels the other way, as an
 * index that the parent must look up in the list it supplied.
 */
import { Component, input, output } from '@angular/core';
import { type CardSketch, DrillCardComponent } from '../../ui/cards/drill-card.component';
import { CardGridComponent } from './card-grid.component';
import { recordOf, type Result } from './result';

/** Shows cards of users' drawings and uploads. */
@Component({
  selector: 'app-community-search',
  imports: [CardGridComponent, DrillCardComponent],
  template: `
    <app-card-grid
      [items]="communityResults()"
      [width]="width()"
      [textHeight]="93"
      (opened)="openSketch.emit($event)"
    >
      <ng-template let-item>
        <app-drill-card [sketch]="record(item)" [isCommunity]="true" />
      </ng-template>
    </app-card-grid>
  `,
  styles: ':host { display: contents; }',
})
export class CommunitySearchComponent {
  readonly communityResults = input<readonly Result<CardSketch>[] | null>();
  readonly width = input<number>();
  /** True if the list holds the records themselves instead of search results. */
  readonly fromFavourites = input(false);
  /**
   * Index in the whole list, counted from 0, not within the row.
   */
  readonly openSketch = output<number>();

  protected record(item: Result<CardSketch>): CardSketch | undefined {
    return recordOf(item, this.fromFavourites());
  }
}
