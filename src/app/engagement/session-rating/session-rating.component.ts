/*
 * Shows the plans to rate in a dialog: a single plan as a plain card, several as slides of a
 * carousel with step buttons. When a card emits slideNext, the carousel moves on, but only if that
 * card's slide is the active one, so a late reply for an earlier card doesn't skip a plan. The
 * list comes in as an input; nothing is loaded here.
 */
import { Component, inject, input, viewChild } from '@angular/core';
import { CarouselComponent } from '../../ui/carousel/carousel.component';
import { StepButtonsComponent } from '../../ui/carousel/step-buttons.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { UserHistory } from '../user-history.service';
import type { RatedSession } from './rated-session';
import { SessionRateCardComponent } from './session-rate-card.component';

/** Dialog to rate some plans, with a card for each. */
@Component({
  selector: 'app-session-rating',
  imports: [CarouselComponent, ModalBarComponent, SessionRateCardComponent, StepButtonsComponent],
  template: `
    @let list = sessionList();
    @let these = list.length > 1 ? 'these sessions' : 'this session';
    <app-modal-bar [heading]="'How did you like ' + these + '?'" (closed)="close()" />
    @if (list.length === 1) {
      <app-session-rate-card [session]="list[0]" />
    } @else {
      <app-carousel [items]="list" [keepSlides]="true" pagination="bullets">
        <ng-template let-session let-isActive="active">
          <app-session-rate-card [session]="session" (slideNext)="isActive && carousel()?.next()" />
        </ng-template>
      </app-carousel>
    }
    @if (list.length > 1) {
      <app-step-buttons
        [isBeginning]="carousel()?.isBeginning() ?? true"
        [isEnd]="carousel()?.isEnd() ?? true"
        (pressed)="$event > 0 ? carousel()?.next() : carousel()?.prev()"
      />
    }
  `,
  styles: `
    app-carousel {
      --slide-gap: 4px;

      min-height: 0;
      flex: 1;
      padding-bottom: var(--space-8);
    }

    :host > app-session-rate-card {
      height: auto;
      min-height: 0;
    }

    app-step-buttons {
      position: absolute;
      justify-content: space-between;
      right: var(--space-2);
      bottom: 2px;
      left: var(--space-2);
    }

    ::ng-deep ion-modal.rateSessionModal {
      --width: min(560px, 100% - 30px);
      --height: min(550px, 100% - 50px);
      --border-radius: 6px;
      --background: var(--card);

      /* A single card is only as high as its contents. */
      &:not(:has(app-carousel)) {
        --height: auto;
      }
    }
  `,
})
export class SessionRatingComponent {
  /**
   * Expected to hold at least one plan. An empty list would give a carousel without slides or step
   * buttons, under the heading for one session.
   */
  readonly sessionList = input.required<RatedSession[]>();

  protected readonly close = injectClose();
  /**
   * Undefined for a single plan, which is shown without a carousel. Until the carousel is there,
   * the step buttons treat both ends as reached.
   */
  protected readonly carousel = viewChild(CarouselComponent);

  constructor() {
    // Noted when the dialog is created, so it counts as seen even if the user closes it without
    // rating anything.
    inject(UserHistory).note('seenReviewSession');
  }
}
