/*
 * Renders one thread as a card from a single input, which the template reads directly and through
 * two computed values. Parts whose fields are missing are left out, so a sparse record can be
 * shown as well. A thread without a sport gets the same label as one whose sport is "Support".
 */
import { Component, computed, input } from '@angular/core';
import { CommunityProfileComponent } from '../ui/cards/community-profile.component';
import { IconComponent } from '../ui/icon/icon.component';
import { CapitalizeWordsPipe } from '../ui/pipes/capitalize-words.pipe';
import { CleanTextPipe } from '../ui/pipes/clean-text.pipe';
import { LuxonPipe } from '../ui/pipes/luxon.pipe';
import { type AnswerThread, backgroundOf, lastAnswerDate } from './answer-thread';

/** A question as shown in lists: title, text, author and number of answers. */
@Component({
  selector: 'app-question-header',
  imports: [
    CapitalizeWordsPipe,
    CleanTextPipe,
    CommunityProfileComponent,
    IconComponent,
    LuxonPipe,
  ],
  template: `
    @let thread = answer();
    <h3>
      <app-icon name="fas-quote-left" />
      {{ thread.title | capitalizeWords }}
    </h3>
    @if (!thread.sportName || thread.sportName === 'Support') {
      <span class="support"><app-icon name="fas-question" /> Support</span>
    } @else {
      <p class="sport">{{ thread.sportName }}</p>
    }
    @if (thread.question?.message; as message) {
      <div class="few-lines message" dir="auto" [innerHTML]="message | cleanText"></div>
    }
    <footer>
      @if (thread.userAccount) {
        <app-community-profile [user]="thread.userAccount" />
      }
      <!-- Entries of the help centre have no answers or date of their own. -->
      @if (thread.answersCount !== undefined) {
        <p>
          <strong>
            {{ thread.answersCount === 1 ? '1 answer' : thread.answersCount + ' answers' }}
          </strong>
          <br />{{ lastPostDate() | luxon: 'threadDate' }}
        </p>
      }
      @if (thread.vimeoId) {
        <span class="video" [style.background-image]="picture()">
          <img src="./assets/gfx/icon-play2.svg" alt="Video" />
        </span>
      }
    </footer>
  `,
  styleUrl: './question-header.component.scss',
})
export class QuestionHeaderComponent {
  /**
   * Reading a required input before the parent has bound it throws, so derive values from it in
   * computed signals, not directly in a field initialiser or the constructor.
   */
  readonly answer = input.required<AnswerThread>();

  /**
   * Runs only when the template reads it, which it does where answersCount is set. A count of 0
   * still shows a date.
   */
  protected readonly lastPostDate = computed(() => lastAnswerDate(this.answer()));
  /**
   * Bound straight to background-image, so it has to be a complete CSS value, not a bare address.
   */
  protected readonly picture = computed(() => backgroundOf(this.answer()));
}
