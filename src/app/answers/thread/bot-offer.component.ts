/*
 * Decides from the thread in the shared page state whether to offer a sport's assistant, and
 * passes the question on when the button is pressed. One computed value both controls whether
 * anything is rendered and supplies the sport, so the button can't appear without one.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { DateTimeService } from '../../core/date-time.service';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { RecentSearchService } from '../../search/recent-search.service';
import { htmlToText } from '../../ui/texts';
import { questionText } from '../writing/options/thread-item';
import { ThreadPageState } from './thread-page-state';

/**
 * Offers the assistant for questions without answers: to the asker, and to everybody if they are
 * old.
 */
@Component({
  selector: 'app-bot-offer',
  imports: [IonButton],
  template: `
    @if (sport(); as sport) {
      <p>No answers yet, try our {{ sport.sportName }} AI assistant</p>
      <ion-button fill="outline" (click)="ask()">
        <img src="./assets/gfx/bot/botIcon.svg" alt="Bot Avatar" aria-hidden="true" />
        Ask {{ sport.sportName }} Bot
      </ion-button>
    }
  `,
  styles: `
    :host:not(:empty) {
      display: block;
      padding: var(--space-4);
      text-align: center;
      animation: appear 300ms 2.5s backwards;
    }

    img {
      height: 28px;
      margin-inline-end: var(--space-2);
    }

    @keyframes appear {
      from {
        opacity: 0;
        visibility: hidden;
      }
    }
  `,
})
export class BotOfferComponent {
  private readonly dates = inject(DateTimeService);
  private readonly page = inject(ThreadPageState);
  private readonly searches = inject(RecentSearchService);
  private readonly sports = inject(SportDefinitionsService);
  /**
   * Undefined until didLoad first emits. Reading it in the computed value below makes the lookup
   * run again once the definitions are there.
   */
  private readonly haveSports = toSignal(this.sports.didLoad);

  /**
   * Undefined hides the offer. The asker gets it whatever the question's age, others only once it
   * is old, and both only if takesPart() holds.
   */
  protected readonly sport = computed(() => {
    const { question, sportName = '' } = this.page.thread() ?? {};
    const sport = this.haveSports() ? this.sports.getSportDefByName(sportName) : undefined;
    if (!question || !sport?.hasAIBot || !this.page.takesPart()) return undefined;
    return this.page.isAsker() || this.isOld(question.datePosted) ? sport : undefined;
  });

  /** `threadDate` returns true after 30 days, and a text after a year. */
  private isOld(date: string): boolean {
    const age = this.dates.threadDate(date, 30);
    // Both true and a text count as old, so the text "now" has to be excluded by name.
    return !!age && age !== 'now';
  }

  protected ask(): void {
    const thread = this.page.thread();
    const sport = this.sport();
    // Both signals are read afresh at the click, so either may have become undefined since the
    // button was rendered.
    if (!thread || !sport) return;
    // Name the sport, because it may differ from the current one.
    this.searches.botInstructions.next({ question: htmlToText(questionText(thread)), sport });
  }
}
