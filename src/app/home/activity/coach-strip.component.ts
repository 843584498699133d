/*
 * Turns a list of people into portrait cards for a slider, optionally led by a button for adding
 * someone. A tap on a portrait is logged and opens the profile, whereas a tap on "Add" is only
 * passed to the parent, which decides what happens.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { AnalyticsService } from '../../core/analytics.service';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { TruncatePipe } from '../../ui/pipes/truncate.pipe';

/** A row of portraits that open the coaches' profiles. */
@Component({
  selector: 'app-coach-strip',
  imports: [CardSliderComponent, ProfileThumbComponent, TruncatePipe],
  template: `
    <app-card-slider [items]="cards()" [cardWidth]="92" [label]="label()">
      <ng-template let-coach>
        @if (coach) {
          <button type="button" (click)="viewCoach(coach)">
            <app-profile-thumb [user]="coach" [imageSize]="80" />
            <span translate="no">{{ coach.fullName ?? '' | truncate }}</span>
          </button>
        } @else {
          <button type="button" (click)="add.emit()">
            <img src="./assets/gfx/plus-button.svg" alt="" width="56" height="56" />
            <span>Add</span>
          </button>
        }
      </ng-template>
    </app-card-slider>
  `,
  styleUrl: './coach-strip.component.scss',
})
export class CoachStripComponent {
  private readonly analytics = inject(AnalyticsService);
  private readonly nav = inject(NavWithParamsService);
  readonly coaches = input<readonly Person[]>([]);
  /** Describes the row to screen readers. */
  readonly label = input.required<string>();
  /** Whether the row begins with a button "Add". */
  readonly canAdd = input(false);
  readonly add = output();
  /**
   * A null entry stands for the "Add" button, since the template draws that button for a falsy
   * item. With `canAdd` and two coaches, the cards are null, first coach, second coach.
   */
  protected readonly cards = computed(() => [...(this.canAdd() ? [null] : []), ...this.coaches()]);

  /**
   * Hands over the whole person as well as the id that identifies the profile.
   */
  protected viewCoach(user: Person): void {
    this.analytics.logEvent('opened_top_coach');
    this.nav.doNav({ profile: user.userAccountId }, { user });
  }
}
