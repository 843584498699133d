import { readJson } from '../../../core/read-json';
import {
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import { accepted } from '../../../core/http/accepted';
import { ToastService } from '../../../core/toast.service';
import { FoldersService } from '../../../folders/folders.service';
import { AutoSave } from '../../../ui/auto-save';
import { FabService } from '../../../ui/fab.service';
import { TextBoxComponent } from '../../../ui/fields/text-box.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import type { PlanSummary } from '../../published-plan';
import { type PlanTexts, textEntries, type TextEntry, textsOf } from './plan-texts';

/** The words of a plan, edited in its page and saved by themselves. */
@Component({
  selector: 'app-session-edit-text',
  host: { '(window:beforeunload)': 'holdWindow($event)' },
  imports: [IconComponent, IonSpinner, TextBoxComponent, TextFieldComponent, TranslatePipe],
  templateUrl: './session-edit-text.component.html',
  styleUrl: './session-edit-text.component.scss',
})
export class SessionEditTextComponent implements OnInit {
  /** The whole record: each save sends all of its texts. */
  readonly session = input.required<PlanSummary>();
  /** The record as the server has taken it, after each save. */
  readonly saved = output<PlanSummary>();
  readonly editClosed = output<true>();

  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly fab = inject(FabService);
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);

  /** As they stand in the fields; a list that is loaded anew changes nothing of them. */
  protected readonly texts = signal<PlanTexts>(textsOf({ sessionEntityId: -1 }));
  private readonly stored = signal(this.texts());
  /** A field stays for as long as the server holds a text for it. */
  protected readonly entries = computed(() => textEntries(this.stored()));
  protected readonly isClosing = signal(false);
  protected readonly saver = new AutoSave(() => this.saveChanges());

  constructor() {
    this.fab.setVisilibility('hidden');
    // Whatever takes the editor away, a slide of the viewer or a closed page, loses no words.
    inject(DestroyRef).onDestroy(() => {
      this.fab.setVisilibility('visible');
      void this.saver.flush();
    });
  }

  ngOnInit(): void {
    this.texts.set(textsOf(this.session()));
    this.stored.set(this.texts());
  }

  protected holdWindow(event: Event): void {
    if (this.saver.isUnsaved) event.preventDefault();
  }

  protected change({ name, pause }: TextEntry, text: string): void {
    if (text === this.texts()[name]) return;
    this.texts.update((texts) => ({ ...texts, [name]: text }));
    // A plan keeps its title until it has a new one.
    if (name !== 'title' || text.trim()) this.saver.changed(pause);
  }

  private async saveChanges(): Promise<boolean> {
    const texts = this.texts();
    const sent = { ...texts, title: texts.title.trim() ? texts.title : this.stored().title };
    const { sessionEntityId } = this.session();
    const { user, userProfile } = this.account.currentUser();
    const body = {
      seId: sessionEntityId,
      ...sent,
      publicTitle: sent.publicTitle || this.stored().publicTitle ? sent.publicTitle : undefined,
      userProfileId: user?.isStudentUser ? userProfile?.userProfileId : undefined,
    };
    const request = this.api.postKvText('/drills/Session/Save.do', {}, { body });
    const plan = readPlan(await firstValueFrom(request).catch(() => ''));
    if (!plan) return false;
    this.stored.set(sent);
    this.folders.updateSession(plan);
    this.saved.emit(plan);
    void this.toasts.presentToast('Changes Saved');
    return true;
  }

  protected async closeEdit(): Promise<void> {
    this.isClosing.set(true);
    const isSaved = await this.saver.flush();
    this.isClosing.set(false);
    if (!isSaved) {
      const question = 'Your last changes could not be saved. Leave without them?';
      if (!(await this.alerts.confirm(question, 'Not saved', 'Leave', 'Stay'))) return;
      this.saver.discard();
    }
    this.editClosed.emit(true);
  }
}

function readPlan(reply: string): PlanSummary | undefined {
  const plan = accepted(reply) ? readJson<PlanSummary>(reply) : undefined;
  return plan?.sessionEntityId ? plan : undefined;
}
