/*
 * Joins two independent sources on one scrolling page: the top coaches of the current sport, and
 * the general activity list held by `ActivityService`. The heading and strip of coaches appear
 * only once there are coaches, while the activity is always rendered and shows its own loading,
 * empty and failed states.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { OnboardingService } from '../../engagement/onboarding.service';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { ActivityService } from '../activity.service';
import { ActivityRowsComponent } from './activity-rows.component';
import { CoachStripComponent } from './coach-strip.component';
import { injectTopCoaches } from './top-coaches';

/** The sport's top coaches, and the recent activity of all coaches. */
@Component({
  selector: 'app-activity-segment',
  imports: [
    ActivityRowsComponent,
    CloseMenuOnScrollDirective,
    CoachStripComponent,
    IconComponent,
    IonContent,
    TranslatePipe,
  ],
  template: `
    <ion-content closeMenuOnScroll [scrollEvents]="true">
      @if (coaches().length) {
        <h2>{{ 'newsfeed.activity.topCoaches' | translate }}</h2>
        <app-coach-strip
          [coaches]="coaches()"
          [label]="'newsfeed.activity.topCoaches' | translate"
        />
      }
      <h2>
        Recent Activity
        <button
          type="button"
          class="bare-button help"
          aria-label="About the activity"
          (click)="explainActivity()"
        >
          <app-icon name="far-question-circle" />
        </button>
      </h2>
      <app-activity-rows [list]="activity.general" [isGeneral]="true" />
    </ion-content>
  `,
  styleUrl: './segment.scss',
})
export class ActivitySegmentComponent {
  /**
   * Its `general` list is passed to the rows with `isGeneral` set, so comments on answers become
   * empty placeholders there.
   */
  protected readonly activity = inject(ActivityService);
  private readonly tutorials = inject(OnboardingService);
  /**
   * Empty while loading, without a sport and after a failed request. The template treats these
   * cases alike and leaves the strip out.
   */
  protected readonly coaches = injectTopCoaches();

  protected explainActivity(): void {
    void this.tutorials.showAnyway('activity');
  }
}
