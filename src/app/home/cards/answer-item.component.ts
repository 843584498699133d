/*
 * Draws a forum question as a card, with its first answer or a text in place of one. Whether the
 * reader may be invited to answer is derived from the question and the signed-in user, and decides
 * both that text and the footer. The footer appears if there is an answer or the reader can give
 * one. The date is that of the answer, or else of the question.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { injectUser } from '../../account/signed-in';
import { isPupil } from '../../account/user-record';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import type { FeedQuestion } from '../feed-item';
import { answerText } from './card-texts';

/** A question of the forum with its first answer, or an invitation to give one. */
@Component({
  selector: 'app-answer-item',
  imports: [CleanTextPipe, CommunityProfileComponent, LuxonPipe, TranslatePipe],
  template: `
    <div class="card">
      <div class="question" [class.support]="iQuestion().sportName === 'Support'">
        <span class="mark" aria-hidden="true">“</span>
        <h2 class="few-lines">{{ iQuestion().title }}</h2>
        <p class="few-lines" [innerHTML]="iQuestion().question?.message | cleanText"></p>
        <div class="dates">
          <span>
            {{ iQuestion().answer?.datePosted ?? iQuestion().dateAdded | luxon: 'toRelative' }}
          </span>
          <b>
            {{ iQuestion().answersCount ?? 0 }}
            {{
              (iQuestion().answersCount === 1
                ? 'newsfeed.numberOfAnswer'
                : 'newsfeed.numberOfAnswers'
              ) | translate
            }}
          </b>
        </div>
      </div>
      <div class="words">
        @if (iQuestion().answerUser; as author) {
          <app-community-profile [user]="author" [clickable]="false" />
        }
        <p class="few-lines">{{ text() }}</p>
      </div>
      @if (iQuestion().answer || canAnswer()) {
        <footer>
          {{
            (iQuestion().answer ? 'newsfeed.answerButton' : 'newsfeed.noAnswerButton') | translate
          }}
          <img src="./assets/gfx/answer-icon-small-blue.svg" alt="" class="plain" />
        </footer>
      }
    </div>
  `,
  styleUrl: './feed-card.scss',
  styles: `
    .question {
      position: relative;
      padding: var(--space-4) var(--space-4) var(--space-2) 56px;
      background: var(--brand-text);
      color: var(--ink-inverse);

      &.support {
        background: var(--panel);
      }

      p {
        color: inherit;
      }
    }

    .mark {
      position: absolute;
      top: 4px;
      left: var(--space-4);
      font-size: 64px;
      line-height: 1;
      opacity: 0.7;
    }

    .dates {
      display: flex;
      justify-content: space-between;
      margin-top: var(--space-3);
      font-size: var(--text-xs);
    }

    footer .plain {
      padding: 0;
      background: none;
    }
  `,
})
export class AnswerItemComponent {
  /**
   * Counts and dates may be missing: without `answersCount` the card shows 0, with the plural
   * label. The singular label is used for exactly 1.
   */
  readonly iQuestion = input.required<FeedQuestion>();
  private readonly reader = injectUser();
  /** The asker isn't invited to answer, and pupils can't. */
  protected readonly canAnswer = computed(() => {
    const reader = this.reader();
    // Compares account ids, not objects. Two absent ids count as equal, so the reader isn't
    // invited in that case.
    const isAsker = this.iQuestion().userAccount?.userAccountId === reader.user?.userAccountId;
    return !isAsker && !isPupil(reader);
  });
  /**
   * Follows both signals, so the text changes with the question as well as with the reader. It
   * gets the same `canAnswer` as the footer, which keeps the two consistent.
   */
  protected readonly text = computed(() => answerText(this.iQuestion(), this.canAnswer()));
}
