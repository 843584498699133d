import { Component, inject, input } from '@angular/core';
import { AnalyticsService } from '../../core/analytics.service';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { TruncatePipe } from '../../ui/pipes/truncate.pipe';

/** A row of portraits that open the coaches' profiles. Projected content comes first. */
@Component({
  selector: 'app-coach-strip',
  imports: [ProfileThumbComponent, TruncatePipe],
  template: `
    <ng-content />
    @for (coach of coaches(); track coach.userAccountId) {
      <button type="button" (click)="viewCoach(coach)">
        <app-profile-thumb [user]="coach" [imageSize]="80" />
        <span>{{ coach.fullName ?? '' | truncate }}</span>
      </button>
    }
  `,
  styleUrl: './coach-strip.component.scss',
})
export class CoachStripComponent {
  private readonly analytics = inject(AnalyticsService);
  private readonly nav = inject(NavWithParamsService);
  readonly coaches = input<readonly Person[]>([]);

  protected viewCoach(user: Person): void {
    this.analytics.logEvent('opened_top_coach');
    this.nav.doNav({ profile: user.userAccountId }, { user });
  }
}
