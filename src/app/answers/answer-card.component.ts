/*
 * Draws one question as a card, with everything derived from the single `question` input. A video
 * takes precedence over the counts, and an entry with neither `vimeoId` nor `answersCount` ends
 * after the title and the icon.
 */
import { Component, computed, input } from '@angular/core';
import { IconComponent } from '../ui/icon/icon.component';
import { CapitalizeWordsPipe } from '../ui/pipes/capitalize-words.pipe';
import { type AnswerThread, backgroundOf, isSupport } from './answer-thread';

/** The fields of a question, or of an entry in the help centre, that the card shows. */
export type CardQuestion = Pick<AnswerThread, 'title'> &
  Partial<Pick<AnswerThread, 'answersCount' | 'imageUrl' | 'sportName' | 'viewed' | 'vimeoId'>>;

/** A question in a row of cards. The parent handles the tap. */
@Component({
  selector: 'app-answer-card',
  imports: [CapitalizeWordsPipe, IconComponent],
  host: { '[class.support]': 'isHelp()' },
  template: `
    @let shown = question();
    <p class="few-lines title">
      {{ shown.title | capitalizeWords }}
      @if (shown.sportName) {
        <em>{{ shown.sportName }}</em>
      }
    </p>
    <app-icon name="fas-quote-left" />
    @if (shown.vimeoId) {
      <span class="video" [style.background-image]="picture()">
        <img src="./assets/gfx/icon-play2.svg" alt="Video" />
      </span>
    } @else if (shown.answersCount !== undefined) {
      <p class="counts">
        <span>{{ shown.viewed === 1 ? '1 view' : (shown.viewed ?? 0) + ' views' }}</span>
        <span>{{ shown.answersCount === 1 ? '1 answer' : shown.answersCount + ' answers' }}</span>
      </p>
    }
  `,
  styleUrl: './answer-card.component.scss',
})
export class AnswerCardComponent {
  readonly question = input.required<CardQuestion>();

  /**
   * Either sign is enough, the sport name "Support" or a video, so a video without a sport name
   * still gets the host class `support`.
   */
  protected readonly isHelp = computed(
    () => isSupport(this.question()) || !!this.question().vimeoId,
  );
  /**
   * Stays undefined without an `imageUrl`, so the video box then has no inline background and
   * shows just the play icon.
   */
  protected readonly picture = computed(() => backgroundOf(this.question()));
}
