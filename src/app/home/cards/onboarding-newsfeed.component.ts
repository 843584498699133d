/*
 * Shows how far a user has come in the introduction and lets a press reopen it. An effect loads
 * the saved progress for the current sport, turns it into a step with the help of that sport's
 * slide titles, and stores it in a signal that the template and the marks read. It then either
 * tells the parent that the introduction is finished or passes the position on to the progress
 * service. Until a step is known, the button is disabled and shows a loading shape.
 */
import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { injectSport } from '../../account/signed-in';
import type { Sport } from '../../core/sports/sport-definition';
import { OnboardingProgressService } from '../../engagement/onboarding-progress.service';
import {
  onboardingStep,
  type OnboardingStep,
} from '../../engagement/onboarding-slides/onboarding-step';
import { IconComponent } from '../../ui/icon/icon.component';

/** A card that takes new users back to the slide where they left the introduction. */
@Component({
  selector: 'app-onboarding-newsfeed',
  imports: [IconComponent],
  template: `
    <button type="button" [disabled]="!step()" (click)="showOnboardingSlides()">
      <strong>What Next?</strong>
      @if (step(); as step) {
        <span class="line">
          <span>
            {{ step.position }} <small>OF</small> {{ step.count }} - <b>{{ step.title }}</b>
          </span>
          <app-icon name="fas-chevron-right" />
        </span>
      } @else {
        <span class="line shape" role="status" aria-label="Loading"></span>
      }
      <span class="marks" aria-hidden="true">
        @for (mark of marks(); track $index) {
          <i [class.done]="mark"></i>
        }
      </span>
    </button>
  `,
  styles: `
    button {
      display: flex;
      width: 100%;
      flex-direction: column;
      padding: var(--space-4);
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--ink);
      gap: var(--space-2);
      text-align: start;
    }

    .line {
      display: flex;
      min-height: 32px;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2);
    }

    app-icon {
      flex: none;
      box-sizing: content-box;
      padding: var(--space-2);
      border-radius: 50%;
      background: var(--brand-text);
      color: var(--ink-inverse);
    }

    .marks {
      display: flex;
      gap: var(--space-1);
    }

    i {
      height: 6px;
      flex: 1;
      border-radius: 3px;
      background: var(--line);
    }

    .done {
      background: var(--action);
    }
  `,
})
export class OnboardingNewsfeedComponent {
  readonly currentSport = input<Sport>({});
  readonly onboardingClicked = output<true>();
  /**
   * Despite its name, this needs no click: it is emitted as soon as loaded progress turns out to
   * be at the last slide.
   */
  readonly onboardingCloseClicked = output<true>();

  private readonly slides = inject(OnboardingProgressService);
  private readonly sport = injectSport();
  /** Absent until the user's progress is loaded. */
  protected readonly step = signal<OnboardingStep | undefined>(undefined);
  /**
   * One entry per slide, true up to and including the current position. Position 3 of 7 gives
   * three filled marks and four empty ones. Before the progress is loaded, 1 of 7 stands in, so
   * that the row has marks from the start.
   */
  protected readonly marks = computed(() => {
    const { position, count } = this.step() ?? { position: 1, count: 7 };
    return Array.from({ length: count }, (_, index) => index < position);
  });

  constructor() {
    effect((onCleanup) => {
      const sport = this.sport();
      if (!sport.sportCodeId) return;
      // Signals read inside getOnboardingUserAttribute() must not become dependencies of this
      // effect, or a change to them would start the loading again.
      const subscription = untracked(() => this.slides.getOnboardingUserAttribute()).subscribe(
        (progress) => {
          // No progress is known yet, so the card stays in its loading state and waits for a later
          // value.
          if (progress === undefined) return;
          const titles = this.slides.setDisplaySportName(sport).map(({ title }) => title);
          const step = onboardingStep(progress, titles);
          this.step.set(step);
          // At the last slide, say 7 of 7, there is nothing to resume, so the parent is told and
          // no position is passed on.
          if (step.position >= step.count) this.onboardingCloseClicked.emit(true);
          else this.slides.setOnboardingProgressSlide(step.position);
        },
      );
      // Runs before the effect does again and when the card is destroyed, so a late reply for the
      // previous sport can't overwrite the step.
      onCleanup(() => subscription.unsubscribe());
    });
  }

  protected showOnboardingSlides(): void {
    if (this.step()) this.onboardingClicked.emit(true);
  }
}
