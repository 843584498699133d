import {
  Component,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { form, FormField } from '@angular/forms/signals';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { ToastService } from '../../core/toast.service';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { SectionServices } from '../../frame/sections';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { textLength } from '../../ui/text-length';
import { AskQuestionService } from '../ask-question.service';
import type { Attachment, QuestionDraft } from '../drafts';
import { AttachedItemComponent } from './attached-item.component';

/** A new question for the forum, with at most one item attached. */
@Component({
  selector: 'app-ask-question',
  imports: [
    AttachedItemComponent,
    FormField,
    IconComponent,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonSpinner,
    IonTitle,
    IonToolbar,
    TextBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './ask-question.component.html',
  styleUrl: './ask-question.component.scss',
})
export class AskQuestionComponent implements OnInit {
  private readonly questions = inject(AskQuestionService);
  private readonly actions = inject(UserActionService);
  private readonly alerts = inject(AlertService);
  private readonly toasts = inject(ToastService);
  private readonly modals = inject(ModalController);
  private readonly fab = inject(FabService);
  private readonly sections = inject(SectionServices);
  private readonly destroyRef = inject(DestroyRef);

  readonly attachment = input<Attachment | '' | null>();
  readonly hasAttachment = input(false);
  readonly fromAnswers = input(true);
  readonly fromDrill = input(false);
  readonly currentSport = input<Partial<SportDefinition>>();
  readonly answerTitle = input<string>();
  readonly answerMessage = input<string>();
  readonly typedTitle = input<() => string>();

  private readonly titleBox = viewChild.required<TextBoxComponent>('title');
  protected readonly attached = linkedSignal<Attachment | undefined>(() =>
    this.hasAttachment() ? this.attachment() || undefined : undefined,
  );
  protected readonly loading = signal(false);
  protected readonly form = form(signal({ titleText: '', questionText: '' }), (fields) => {
    textLength(fields.titleText, 'Question title', 4, 200);
    textLength(fields.questionText, 'Question text', 4, 1000);
  });

  constructor() {
    this.fab.setVisilibility('hidden');
    this.destroyRef.onDestroy(() => this.fab.setVisilibility('visible'));
  }

  ngOnInit(): void {
    this.questions.questionDraft
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((draft) => this.restore(draft));
    const { titleText, questionText } = this.form;
    if (this.answerMessage()) questionText().value.set(decoded(this.answerMessage()));
    if (this.answerTitle()) titleText().value.set(decoded(this.answerTitle()));
  }

  ionViewDidEnter(): void {
    const typed = this.typedTitle()?.();
    if (typed === undefined) return;
    const title = this.form.titleText();
    if (typed.startsWith(title.value())) title.value.set(typed);
    this.titleBox().focus();
  }

  private restore({ draft, title = '', question = '', ...more }: QuestionDraft): void {
    if (!draft) return;
    this.form().value.set({ titleText: title, questionText: question });
    if (this.fromAnswers()) {
      this.attached.set(more.hasAttachment ? more.attachment || undefined : undefined);
    }
  }

  private written(draft: boolean): QuestionDraft {
    const { titleText: title, questionText: question } = this.form().value();
    const attachment = this.attached();
    return { title, question, draft, hasAttachment: !!attachment, attachment: attachment ?? '' };
  }

  async close(): Promise<void> {
    const leave = (draft: QuestionDraft) => () => {
      this.questions.updateQuestionDraft(draft);
      void this.modals.dismiss(undefined, undefined, 'askModal');
    };
    await this.alerts.ask('Would you like to save this question to use later?', 'Save As Draft', [
      { text: 'No', role: 'cancel', handler: leave({}) },
      { text: 'Yes', handler: leave(this.written(true)) },
    ]);
  }

  async post(event?: Event): Promise<void> {
    event?.preventDefault();
    if (this.form().invalid() || this.loading()) return;
    this.loading.set(true);
    const newQuestion = await this.questions.askQuestion<{ threadId?: number }>(
      this.written(false),
      this.attached(),
      this.currentSport(),
    );
    const isPosted = !!newQuestion && !!newQuestion.threadId;
    const text = isPosted ? 'Your question has beed posted!' : 'Error saving question!';
    void this.toasts.presentToastWithOptions(text, '', 'top', 3000);
    // Once posted, the button stays busy: a second tap may come while the modal closes.
    if (!isPosted) return this.loading.set(false);
    this.actions.recordUserAction('usedAnswers');
    void this.sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
    await this.modals.dismiss({ newQuestion }, undefined, 'askModal');
  }
}

/** Texts from addresses; one with a stray "%" stays as it is. */
function decoded(text = ''): string {
  try {
    return decodeURI(text);
  } catch {
    return text;
  }
}
