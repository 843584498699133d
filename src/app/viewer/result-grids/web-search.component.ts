/*
 * Lays out web videos in a virtual-scrolling grid of simple cards. The entries are the records
 * themselves, so the template reads their fields without unwrapping, and a tap reports the index
 * in `youtubeResults`.
 */
import { Component, input, output } from '@angular/core';
import { PictureComponent } from '../../ui/cards/picture.component';
import { CardGridComponent } from './card-grid.component';
import { ViewCardComponent } from './view-card.component';

/** A YouTube video, as its card shows it. */
export interface WebCard {
  /**
   * May hold markup, which the card turns into text; a missing title shows as empty.
   */
  title?: string;
  thumb?: string;
}

@Component({
  selector: 'app-web-search',
  imports: [CardGridComponent, PictureComponent, ViewCardComponent],
  template: `
    <app-card-grid
      [items]="youtubeResults()"
      [width]="width()"
      [textHeight]="109"
      (opened)="openDrill.emit($event)"
    >
      <ng-template let-item>
        <app-view-card [title]="item.title">
          <span><app-picture kind="photo" [address]="item.thumb" /></span>
        </app-view-card>
      </ng-template>
    </app-card-grid>
  `,
  styles: ':host { display: contents; }',
})
export class WebSearchComponent {
  readonly youtubeResults = input<readonly WebCard[] | null>();
  readonly width = input<number>();
  readonly openDrill = output<number>();
}
