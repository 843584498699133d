/*
 * Draws the feed card of a library drill from a single input. Its computed values tidy the title
 * and description and decide on two marks: a play icon if the drill counts as a video, and a
 * speaker icon if its text announces a spoken description. Stars appear only for a rating above 3,
 * so a drill rated exactly 3, or not rated, has none.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { tidyDescription } from '../../core/general-utils.service';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { CategoryTitlePipe } from '../../ui/pipes/category-title.pipe';
import { categoryTitle } from '../../ui/texts';
import type { FeedDrill } from '../feed-item';
import { isDrillVideo } from './card-texts';
import { RatingStripComponent } from './rating-strip.component';

/** A drill of the library, in the feed. */
@Component({
  selector: 'app-drill-item',
  imports: [
    CapitalizeWordsPipe,
    CategoryTitlePipe,
    DrillThumbComponent,
    IconComponent,
    RatingStripComponent,
    TranslatePipe,
  ],
  template: `
    <div class="card">
      <span class="picture">
        <app-drill-thumb [drill]="iDrill()" [asBackground]="true" />
        @if (isVideo()) {
          <img class="play" src="./assets/gfx/icon-play2.svg" alt="" />
        }
      </span>
      <div class="words">
        @if ((iDrill().rating ?? 0) > 3) {
          <app-rating-strip [rating]="iDrill().rating" [count]="iDrill().ratingCount" />
        }
        <h2>{{ title() | capitalizeWords }}</h2>
        <p class="few-lines">
          @if (isSpoken()) {
            <app-icon name="fas-volume" label="With a spoken description" />
          }
          <b [innerHTML]="iDrill().categoryName | categoryTitle | capitalizeWords"></b> -
          <span [innerHTML]="description()"></span>
        </p>
      </div>
      <footer>
        {{ 'newsfeed.drillButton' | translate }}
        <img src="./assets/gfx/smallSportsDrillsW.svg" alt="" />
      </footer>
    </div>
  `,
  styleUrl: './feed-card.scss',
})
export class DrillItemComponent {
  readonly iDrill = input.required<FeedDrill>();

  protected readonly title = computed(() => categoryTitle(this.iDrill().practiceTitle));
  protected readonly isVideo = computed(() => isDrillVideo(this.iDrill()));
  /**
   * Either field may hold the marker, and a missing field counts as not having it. The comparison
   * is case-sensitive, so "Audio description on" would not show the icon.
   */
  protected readonly isSpoken = computed(() =>
    [this.iDrill().description, this.iDrill().pracDescription].some((text) =>
      text?.includes('AUDIO DESCRIPTION ON'),
    ),
  );
  /**
   * The template binds this through innerHTML, so markup left in the text is rendered, after
   * Angular's own sanitising, and not shown as tags.
   */
  protected readonly description = computed(() => tidyDescription(this.iDrill()));
}
