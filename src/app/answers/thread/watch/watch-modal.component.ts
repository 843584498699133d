/*
 * Leads the user through two slides before offering to watch the question. The footer follows the
 * carousel: at index 0 it has only the button to the next slide, afterwards the way back and the
 * button that sends the request. Success closes the dialog with a result, while a failure leaves
 * it open for another try.
 */
import { Component, inject, input, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { AlertService } from '../../../core/alert.service';
import { failureMessage } from '../../../core/http/send-and-confirm';
import { CarouselComponent } from '../../../ui/carousel/carousel.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import { WatchService } from './watch.service';

/**
 * The footer distinguishes only the first slide from the rest. With a third slide, the second
 * would already offer to watch and have no button to go on.
 */
const SLIDES = [
  {
    heading: 'Watch an answer',
    text: 'You will be sent notifications & emails about any new answers posted to this question',
  },
  {
    heading: 'Discover it in favourites',
    text: 'The answers will be saved in your favourites for you to come back to in the future',
  },
];

/** Explains what watching a question means, and has the button that starts it. */
@Component({
  selector: 'app-watch-modal',
  imports: [CarouselComponent, IconComponent, IonButton],
  template: `
    <button type="button" class="bare-button close" aria-label="Close" (click)="close()">
      <app-icon name="far-times" />
    </button>
    <img src="./assets/gfx/watch-answer.svg" alt="" />
    <app-carousel [items]="slides" pagination="bullets">
      <ng-template let-slide>
        <section>
          <h2>{{ slide.heading }}</h2>
          <p>{{ slide.text }}</p>
        </section>
      </ng-template>
    </app-carousel>
    <footer>
      @if (carousel()?.index()) {
        <button type="button" class="round" aria-label="Back" (click)="carousel()?.prev()">
          <app-icon name="far-arrow-left" />
        </button>
        <ion-button [disabled]="busy()" (click)="watch()">WATCH ANSWER</ion-button>
      } @else {
        <button type="button" class="round next" aria-label="Next" (click)="carousel()?.next()">
          <app-icon name="far-arrow-right" />
        </button>
      }
    </footer>
  `,
  styleUrl: './watch-modal.component.scss',
})
export class WatchModalComponent {
  private readonly alerts = inject(AlertService);
  /**
   * The close button in the corner passes no result, so only a confirmed watch yields
   * updatedWatching.
   */
  protected readonly close = injectClose<{ updatedWatching: true }>();
  private readonly watching = inject(WatchService);

  readonly threadId = input.required<number>();

  protected readonly slides = SLIDES;
  /**
   * Undefined until the view exists, which the footer treats like index 0.
   */
  protected readonly carousel = viewChild(CarouselComponent);
  protected readonly busy = signal(false);

  protected async watch(): Promise<void> {
    this.busy.set(true);
    try {
      await this.watching.watch(this.threadId());
      // Reached only when watch() has resolved, and by then the service has also added the thread
      // to the user's record.
      void this.close({ updatedWatching: true });
    } catch (error) {
      const refused = 'There was an error watching this answer';
      const text = failureMessage(error, refused, 'you watch this answer');
      // Not awaited, so the button is enabled again while the message may still be open.
      void this.alerts.say(text, 'Watch Answer Failed');
    } finally {
      this.busy.set(false);
    }
  }
}
