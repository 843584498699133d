import {
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { form, FormField, minLength, required } from '@angular/forms/signals';
import { UserAccountService } from '../../account/user-account.service';
import type { AnswerThread } from '../../answers/answer-thread';
import { AskModalService } from '../../answers/ask-question/ask-modal.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import { QuestionHeaderComponent } from '../../answers/question-header.component';
import { AnalyticsService } from '../../core/analytics.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { canAttach } from '../../item/attachable';
import { RelatedModalHolderComponent } from '../../item/related/related-modal-holder.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';

/** On the page of an item: a field to ask about it, and the related questions. */
@Component({
  selector: 'app-drills-questions',
  imports: [FormField, ProfileThumbComponent, QuestionHeaderComponent, TextBoxComponent],
  template: `
    @if (canAsk()) {
      <h2>Ask A Question</h2>
      <div class="ask">
        <app-profile-thumb [user]="user" />
        <app-text-box
          label="Your question"
          hint="Start typing your question..."
          [formField]="questionForm.titleText"
          (valueChange)="changeDetected($event)"
        />
      </div>
    }
    @if (questions()?.length) {
      <h2>Related Questions</h2>
      @for (question of questions(); track question.threadId) {
        <article class="card">
          <button
            type="button"
            class="open"
            [attr.aria-label]="question.title"
            (click)="openRelated($event, $index)"
          ></button>
          <app-question-header [answer]="question" />
        </article>
      }
    }
  `,
  styleUrl: './drills-questions.component.scss',
})
export class DrillsQuestionsComponent {
  private readonly asking = inject(AskModalService);
  private readonly related = inject(RelatedNavModalService);
  private readonly analytics = inject(AnalyticsService);
  private readonly unsent = inject(AskQuestionService);

  readonly drill = input<IDrill>();
  readonly sketch = input<CustomPracticeBean>();
  readonly relatedQuestions = input<AnswerThread[]>();

  private readonly signedIn = inject(UserAccountService).currentUser();
  protected readonly user = this.signedIn.user;
  protected readonly canAsk = computed(
    () => !this.user?.isStudentUser && canAttach(this.sketch() ?? {}, this.signedIn),
  );
  protected readonly questionForm = form(signal({ titleText: '' }), (fields) => {
    required(fields.titleText);
    const message = 'Question title must be longer than 4 characters';
    minLength(fields.titleText, 5, { message });
  });
  protected readonly questions = linkedSignal(() => this.relatedQuestions());
  /** Title of a question about this item that was begun, but not posted. */
  private readonly begun = computed(() => this.unsent.titleAbout(this.drill() ?? this.sketch()));
  private openedQuestion = false;

  constructor() {
    effect(() => {
      const title = this.begun();
      if (!this.openedQuestion) untracked(() => this.show(title));
    });
  }

  /** The next letter in the field continues the question with this title. */
  private show(title: string): void {
    this.questionForm().reset({ titleText: title });
  }

  /** Opens the full question form as soon as the title is long enough. */
  protected changeDetected(title: string): void {
    if (title.length > 4) void this.openQuestion(title);
  }

  async openQuestion(title: string): Promise<void> {
    if (this.openedQuestion) return;
    this.openedQuestion = true;
    try {
      const result = await this.asking.open({
        attachment: this.drill() ?? this.sketch(),
        hasAttachment: true,
        fromDrill: true,
        answerTitle: encodeURI(title),
        typedTitle: () => this.questionForm.titleText().value(),
      });
      this.show(this.begun());
      if (result) this.questions.update((list = []) => [result.newQuestion, ...list]);
    } finally {
      this.openedQuestion = false;
    }
  }

  protected openRelated(event: Event, slideIndex: number): void {
    event.stopPropagation();
    this.analytics.logEvent('opened_related_content', { type: 'question' });
    void this.related.show(RelatedModalHolderComponent, {
      drill: this.drill(),
      relatedQuestions: this.questions(),
      slideIndex,
    });
  }
}
