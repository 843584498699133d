import {
  ChangeDetectorRef,
  Component,
  DestroyRef,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { AlertService } from '../../core/alert.service';
import type { IDrill } from '../../core/records/drill';
import { shareRunningCall } from '../../core/share-running-call';
import type { Sport, SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { DialogFootComponent } from '../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { textLength } from '../../ui/text-length';
import type { AnswerThread } from '../answer-thread';
import { AskQuestionService } from '../ask-question.service';
import type { Attachment, QuestionDraft } from '../drafts';
import { AnswersHomeService, nameOf } from '../lists/answers-home.service';
import { AttachmentMenuService } from '../writing/attachment-menu.service';
import { attachPickedFile } from '../writing/picked-file.service';
import { PostedService } from '../writing/posted.service';
import { AttachedItemComponent } from './attached-item.component';

/** Form for a new question in the forum, with at most one item attached. */
@Component({
  selector: 'app-ask-question',
  imports: [
    BusyTextComponent,
    DialogFootComponent,
    ModalBarComponent,
    AttachedItemComponent,
    FormField,
    IconComponent,
    IonContent,
    IonSpinner,
    TextBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './ask-question.component.html',
  styleUrl: './ask-question.component.scss',
})
export class AskQuestionComponent implements OnInit {
  private readonly questions = inject(AskQuestionService);
  private readonly alerts = inject(AlertService);
  private readonly attachments = inject(AttachmentMenuService);
  private readonly lists = inject(AnswersHomeService);
  private readonly posted = inject(PostedService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly toasts = inject(ToastService);
  private readonly dismiss = injectClose<object>();
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly view = inject(ChangeDetectorRef);

  readonly attachment = input<Attachment | '' | null>();
  readonly hasAttachment = input(false);
  readonly fromAnswers = input(true);
  readonly fromDrill = input(false);
  readonly currentSport = input<Partial<SportDefinition>>();
  readonly answerTitle = input<string>();
  readonly answerMessage = input<string>();
  readonly typedTitle = input<() => string>();

  private readonly titleBox = viewChild.required<TextBoxComponent>('title');
  private readonly sport = injectSport();
  protected readonly attached = linkedSignal<Attachment | undefined>(() =>
    this.hasAttachment() ? this.attachment() || undefined : undefined,
  );
  /** Id of the picked file while it is being uploaded. */
  private readonly uploadId = signal<string | undefined>(undefined);
  protected readonly uploading = attachPickedFile(
    () => ({ attached: this.attached(), uploading: this.uploadId() }),
    (item) => {
      this.uploadId.set(undefined);
      this.attached.set(item);
    },
  );
  protected readonly loading = signal(false);
  protected readonly form = form(signal({ titleText: '', questionText: '' }), (fields) => {
    textLength(fields.titleText, 'Question title', 4, 200);
    textLength(fields.questionText, 'Question text', 4, 1000);
  });
  /** The draft as this form last read or saved it. */
  private latest: QuestionDraft = {};
  /** Whether the device had the draft when this form last looked. */
  private isStored = false;
  private isClosed = false;
  /** The open dialog that asks whether to keep the draft. */
  private draftPrompt: HTMLIonAlertElement | undefined;

  constructor() {
    effect(() => this.store());
    this.destroyRef.onDestroy(() => {
      // Effects don't run if the form is closed right after a key press.
      if (!this.isClosed) this.store();
    });
  }

  ngOnInit(): void {
    const [title, question] = [decoded(this.answerTitle()), decoded(this.answerMessage())];
    const isFromLink = !!(title || question);
    this.restore(
      this.questions.questionFor({
        ...{ title, question },
        item: (this.hasAttachment() && this.attachment()) || undefined,
        forum: this.currentSport()?.sportName ?? (isFromLink ? this.sport().sportName : undefined),
        isNew: this.fromDrill(),
      }),
      { title, question },
    );
    effect(() => this.followOtherTabs(), { injector: this.injector });
  }

  /** The user goes on typing while the form opens, so the letters must reach its own field. */
  ionViewWillEnter(): void {
    // The form becomes visible right after this call.
    queueMicrotask(() => {
      const typed = this.typedTitle()?.();
      if (typed === undefined) return;
      const title = this.form.titleText();
      if (typed.startsWith(title.value())) title.value.set(typed);
      // Otherwise the next letter would be added to the old text.
      this.view.detectChanges();
      this.titleBox().focus({ preventScroll: true });
    });
  }

  /** Shows a question that was begun before. The texts that the form was opened with are newer. */
  private restore(draft: QuestionDraft, given: { title?: string; question?: string } = {}): void {
    this.latest = draft;
    this.form().value.set({
      titleText: given.title || draft.title || '',
      questionText: draft.question || given.question || '',
    });
    this.isStored = this.questions.isStored(draft);
    if (!this.fromAnswers() || !this.isStored) return;
    this.attached.set((draft.hasAttachment && draft.attachment) || undefined);
    this.uploadId.set(draft.uploading);
  }

  /** Empties the form if another tab has posted or discarded its question. */
  private followOtherTabs(): void {
    const [isStored, wasStored] = [this.questions.isStored(this.latest), this.isStored];
    this.isStored = isStored;
    if (isStored || !wasStored || this.isClosed || untracked(this.loading)) return;
    const { draftKey, origin } = this.latest;
    untracked(() => this.restore({ draftKey, origin }));
  }

  /** Saves the typed text until the question is posted. An open draft stays open. */
  private store(): void {
    const draft = this.toDraft(!!this.latest.draft);
    const { title = '', question = '', attachment = '' } = this.latest;
    const isChanged =
      draft.title !== title ||
      draft.question !== question ||
      draft.uploading !== this.latest.uploading ||
      (!!(title || question) && draft.attachment !== attachment);
    if (!isChanged || untracked(this.loading)) return;
    this.latest = draft;
    this.questions.updateQuestionDraft(draft);
  }

  private toDraft(draft: boolean): QuestionDraft {
    const { titleText: title, questionText: question } = this.form().value();
    const attachment = this.attached();
    const { draftKey, origin } = this.latest;
    return {
      ...{ draftKey, origin },
      ...{ title, question, draft, hasAttachment: !!attachment, attachment: attachment ?? '' },
      uploading: this.uploadId(),
      ...(draft && { sport: this.forum() }),
    };
  }

  /** Returns the sport in whose forum the question is asked. An open draft stays in its own. */
  private forum(): Sport {
    const { sportCodeId } = (this.attached() ?? {}) as Partial<IDrill>;
    const ofItem = this.sports.getSportDefById(Number(sportCodeId));
    return this.latest.sport ?? this.currentSport() ?? (ofItem?.hasAnswers ? ofItem : this.sport());
  }

  protected async addAttachment(): Promise<void> {
    const { sportName } = this.forum();
    const file = await this.attachments.open(sportName, () => this.leave(this.toDraft(true)));
    if (file) this.uploadId.set(file);
  }

  protected remove(): void {
    this.attached.set(undefined);
  }

  private async leave(draft: QuestionDraft): Promise<void> {
    this.latest = draft;
    this.isClosed = true;
    this.questions.updateQuestionDraft(draft);
    await this.dismiss();
  }

  readonly close = shareRunningCall(() => this.askToKeep());

  /** Asks whether to keep the text. Closing the question in any other way leads back to the form. */
  private async askToKeep(): Promise<void> {
    const { role } = await this.alerts.open(
      {
        header: 'Save As Draft',
        message: 'Would you like to save this question to use later?',
        buttons: [
          { text: 'No', role: 'discard' },
          { text: 'Yes', role: 'keep' },
        ],
      },
      (alert) => (this.draftPrompt = alert),
    );
    if (role === 'discard') await this.discard();
    if (role === 'keep') await this.leave(this.toDraft(true));
  }

  private async discard(): Promise<void> {
    this.isClosed = true;
    // A question that is being posted ends its draft itself, unless the server refuses it.
    if (!this.loading()) this.questions.updateQuestionDraft({ draftKey: this.latest.draftKey });
    await this.dismiss();
  }

  async post(event?: Event): Promise<void> {
    event?.preventDefault();
    if (this.form().invalid() || this.loading()) return;
    this.loading.set(true);
    const newQuestion = await this.askQuestion();
    // After posting, the button stays disabled, because the user may tap again while the modal
    // closes.
    if (!newQuestion) return this.loading.set(false);
    this.isClosed = true;
    // Otherwise "Yes" would keep the posted question as a draft.
    void this.draftPrompt?.dismiss();
    this.lists.addQuestion(newQuestion, nameOf(this.forum(), false));
    this.posted.show('Your question has beed posted!');
    await this.dismiss({ newQuestion });
  }

  private async askQuestion(): Promise<AnswerThread | false> {
    const question = 'Your file is still uploading. Post the question without it?';
    const isMissed = () => this.alerts.confirm(question, 'Uploading', 'Post', 'Wait');
    // A file that arrives while the dialog is open isn't attached.
    const attached = this.attached();
    if (this.uploading() === 'coming' && !(await isMissed())) return false;
    const asked = await this.questions.askQuestion(this.toDraft(false), attached, this.forum());
    if (!asked)
      void this.toasts.presentToastWithOptions(this.questions.errorMessage, '', 'top', 3000);
    return asked;
  }
}

/** Decodes a text of a link. A text with a stray "%" is returned unchanged. */
function decoded(text = ''): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
