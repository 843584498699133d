import {
  Component,
  computed,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AutoSaveForm, RecordGone, storedRecord } from '../../../account/auto-save-form';
import { OtherTextComponent } from '../../../account/other-text.component';
import { UserAccountService } from '../../../account/user-account.service';
import { pupilIdOf } from '../../../account/user-record';
import { ApiService } from '../../../core/api.service';
import { hasValues } from '../../../core/compare';
import { sendAndConfirm, recordWith } from '../../../core/http/send-and-confirm';
import { ToastService } from '../../../core/toast.service';
import { FoldersService } from '../../../folders/folders.service';
import { AutoSaveBarComponent } from '../../../ui/auto-save-bar.component';
import { TextBoxComponent } from '../../../ui/fields/text-box.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { RichTextComponent } from '../../../ui/rich-text/rich-text.component';
import type { PlanSummary } from '../../published-plan';
import {
  commentsIn,
  isTooRich,
  draftKeyOf,
  type PlanTexts,
  textEntries,
  type TextEntry,
  textsOf,
} from './plan-texts';

const STORED = 'drills/JSON/Session.do';
const planIn = recordWith<PlanSummary>('sessionEntityId');

/** Editor for a plan's texts; saves them automatically. */
@Component({
  selector: 'app-session-edit-text',
  imports: [
    AutoSaveBarComponent,
    OtherTextComponent,
    RichTextComponent,
    TextBoxComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './session-edit-text.component.html',
  styleUrl: './session-edit-text.component.scss',
})
export class SessionEditTextComponent implements OnInit {
  readonly session = input.required<PlanSummary>();
  readonly editClosed = output<true>();

  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);

  private readonly stored = signal<Partial<PlanTexts>>({});
  /** The plan as it was read last, which is just before each save. */
  private current: PlanSummary | undefined;
  /** The texts that the fields show; the formatted ones keep what is typed themselves. */
  protected readonly texts = signal<Partial<PlanTexts>>({});
  /**
   * The fields to show. They depend on the stored texts, because a field must not disappear while
   * the user empties it.
   */
  protected readonly entries = computed(() => textEntries(this.stored()));
  /** Names of the texts whose markup is edited as it is. */
  protected readonly asMarkup = signal<readonly string[]>([]);
  private readonly editors = viewChildren(RichTextComponent);
  readonly saver = new AutoSaveForm<PlanTexts>({
    draftKey: () => draftKeyOf(this.session()),
    stored: this.stored,
    read: () => this.read(),
    send: (changes) => this.saveChanges(changes),
    // These texts were changed elsewhere, so the plan's page doesn't have them yet.
    show: (texts) => {
      this.show(texts);
      this.folders.updateSession({ ...this.session(), ...texts });
    },
  });

  ngOnInit(): void {
    // The page has just loaded the plan, so its texts are up to date.
    this.stored.set(textsOf(this.session()));
    const isStaff = !!this.account.currentUser().user?.adminAccess;
    const plain = Object.entries(this.stored()).filter(
      // In the long story, staff also edit marks such as PDFONLY, which formatted text can't show.
      ([name, markup]) => isTooRich(markup) || (isStaff && name === 'longStory'),
    );
    this.asMarkup.set(plain.map(([name]) => name));
    this.show({ ...this.stored(), ...this.saver.restore() });
  }

  private show(texts: Partial<PlanTexts>): void {
    this.texts.update((shown) => ({ ...shown, ...texts }));
    for (const { label, name } of this.entries()) {
      const text = texts[name];
      const editor = this.editors().find((one) => one.label() === label);
      if (text !== undefined) editor?.replace(text);
    }
  }

  private async read(): Promise<PlanSummary> {
    const query = { seId: this.session().sessionEntityId };
    const reply = await firstValueFrom(this.api.getKvText(STORED, query, { quiet: true }));
    // The server has no such plan for this user.
    if (!reply.trim()) throw new RecordGone();
    return (this.current = storedRecord(reply, planIn));
  }

  protected changeMarkup({ name, pause }: TextEntry, markup: string): void {
    // The editor drops comments.
    this.saver.changed({ [name]: markup + commentsIn(this.stored()[name]) }, pause);
  }

  protected changeLine({ name, pause }: TextEntry, text: string): void {
    if (text === this.texts()[name]) return;
    this.texts.update((shown) => ({ ...shown, [name]: text }));
    // Never save an empty title; the plan keeps the old one until there is a new one.
    if (name === 'title' && !text.trim()) this.saver.withdraw(name);
    else this.saver.changed({ [name]: text }, pause);
  }

  private async saveChanges(changes: Partial<PlanTexts>): Promise<PlanSummary> {
    const { title, purpose, shortStory, longStory } = textsOf(this.current ?? this.session());
    const body = {
      seId: this.session().sessionEntityId,
      // The server expects these four together.
      ...{ title, purpose, shortStory, longStory, ...changes },
      userProfileId: pupilIdOf(this.account.currentUser()),
    };
    const request = this.api.postKvText('/drills/Session/Save.do', {}, { body });
    const plan = await sendAndConfirm(request, {
      read: planIn,
      find: async () => {
        const now = await this.read();
        return hasValues(now, changes) && now;
      },
    });
    this.folders.updateSession(plan);
    void this.toasts.presentToast('Changes Saved');
    return plan;
  }
}
