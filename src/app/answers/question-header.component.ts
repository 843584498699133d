import { Component, computed, input } from '@angular/core';
import { IconComponent } from '../ui/icon/icon.component';
import { CommunityProfileComponent } from '../ui/cards/community-profile.component';
import { CapitalizeWordsPipe } from '../ui/pipes/capitalize-words.pipe';
import { CleanTextPipe } from '../ui/pipes/clean-text.pipe';
import { LuxonPipe } from '../ui/pipes/luxon.pipe';
import type { AnswerThread } from './answer-thread';

/** A question as lists show it: what is asked, by whom, and how many have answered. */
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
    } @else if (simple()) {
      <p class="sport">{{ thread.sportName }}</p>
    }
    @if (thread.question?.message; as message) {
      <div class="message" [innerHTML]="message | cleanText"></div>
    }
    <footer>
      @if (thread.userAccount) {
        <app-community-profile [user]="thread.userAccount" />
      }
      <p>
        <strong>
          {{ thread.answersCount === 1 ? '1 answer' : thread.answersCount + ' answers' }}
        </strong>
        <br />{{ lastWord() | luxon: 'threadDate' }}
      </p>
    </footer>
  `,
  styleUrl: './question-header.component.scss',
})
export class QuestionHeaderComponent {
  readonly answer = input.required<AnswerThread>();
  /** The compact form for cards. */
  readonly simple = input(false);

  /** When the last answer came, or the question while there is none. */
  protected readonly lastWord = computed(() => {
    const { messages, question } = this.answer();
    return (messages?.at(-1) ?? question)?.datePosted;
  });
}
