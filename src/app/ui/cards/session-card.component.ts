import { Component, computed, input } from '@angular/core';
import { SanitiseTextPipe } from '../pipes/sanitise-text.pipe';
import type { PicturedPlan } from '../plan-picture';
import { SessionThumbComponent } from './session-thumb.component';
import { StarRowComponent } from './star-row.component';

export interface CardPlan extends PicturedPlan {
  title?: string;
  publicTitle?: string;
  rating?: number;
  shortStory?: string;
  purpose?: string;
}

/** Card of a session plan. The list around it handles taps. */
@Component({
  selector: 'app-session-card',
  imports: [SanitiseTextPipe, SessionThumbComponent, StarRowComponent],
  template: `
    @if (session(); as session) {
      <div class="card">
        <app-session-thumb [session]="session" size="b" />
        <div class="words">
          <h3 class="few-lines">{{ session.publicTitle || session.title || 'Untitled' }}</h3>
          @if (showRating() || !myPlans()) {
            <app-star-row [rating]="showRating() ? session.rating : 0" />
          }
          @if (text(); as text) {
            <p class="few-lines story" [innerHTML]="text | sanitiseText"></p>
          }
        </div>
      </div>
    }
  `,
  styleUrl: './content-card.scss',
})
export class SessionCardComponent {
  readonly session = input<CardPlan | null>();
  readonly showShortStory = input(true);
  /**
   * Whether the card is in the list of the user's own plans: it then shows the purpose, and stars
   * only if there is a rating.
   */
  readonly myPlans = input(false);

  protected readonly showRating = computed(() => (this.session()?.rating ?? 0) > 2.5);
  protected readonly text = computed(() => {
    const session = this.session();
    if (this.myPlans()) return session?.purpose;
    return this.showShortStory() ? session?.shortStory : undefined;
  });
}
