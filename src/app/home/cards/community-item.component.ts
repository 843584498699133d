/*
 * Draws the feed card of a community item from a single input, without any actions of its own. The
 * tidied description decides the text below the title: if there is one, it follows the category
 * name, and otherwise the card tells how long ago the item was created. A second computed value
 * decides whether the author appears, by comparing the author's account with the house account
 * from the settings.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { tidyDescription } from '../../core/general-utils.service';
import { SETTINGS } from '../../core/settings';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { htmlToText } from '../../ui/texts';
import type { FeedSketch } from '../feed-item';
import { RatingStripComponent } from './rating-strip.component';

/** A drawing, video or animation by another coach, in the feed. */
@Component({
  selector: 'app-community-item',
  imports: [
    CommunityProfileComponent,
    LuxonPipe,
    RatingStripComponent,
    SketchThumbComponent,
    TranslatePipe,
  ],
  template: `
    <div class="card">
      <span class="picture">
        <app-sketch-thumb [customPractice]="iCommunity()" [asBackground]="true" />
      </span>
      <div class="words">
        <app-rating-strip [rating]="iCommunity().rating" [count]="iCommunity().ratingCount">
          {{ 'newsfeed.fromCommunity' | translate }}
        </app-rating-strip>
        @if (showInfo()) {
          <app-community-profile [user]="iCommunity().user" [clickable]="false" />
        }
        <h2>{{ iCommunity().title }}</h2>
        @if (description(); as text) {
          <p class="few-lines">
            {{ iCommunity().categoryName ? iCommunity().categoryName + ' - ' : '' }}{{ text }}
          </p>
        } @else {
          <p class="few-lines">
            {{ 'newsfeed.communityCreated' | translate }}
            {{ iCommunity().created | luxon: 'toRelative' }}
          </p>
        }
      </div>
      <footer>
        {{ 'newsfeed.drillButton' | translate }}
        <img src="./assets/gfx/small-com-icon.svg" alt="" />
      </footer>
    </div>
  `,
  styleUrl: './feed-card.scss',
})
export class CommunityItemComponent {
  private readonly house = inject(SETTINGS).houseAccountId;
  readonly iCommunity = input.required<FeedSketch>();

  /**
   * Trimming matters because the template tests this text for emptiness: a description of nothing
   * but spaces must lead to the line with the creation time.
   */
  protected readonly description = computed(() =>
    htmlToText(tidyDescription(this.iCommunity())).trim(),
  );
  /** Items made by Kestrova are shown without an author. */
  protected readonly showInfo = computed(() => {
    // A missing user or an empty full name also hides the author. Number() lets an id held as text
    // match the numeric setting: "12" equals 12.
    const { user } = this.iCommunity();
    return !!user?.fullName && Number(user.userAccountId) !== this.house;
  });
}
