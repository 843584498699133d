/*
 * Shows the texts and settings of one item and saves edits through an AutoSaveForm. Edits go from
 * the change methods to the saver, which calls back to read the stored record, send changes or
 * show values. The signal `saved` holds the server's state, while `fields` holds what the form
 * shows, and both start again from the input when the item is replaced. The form's first values
 * come from opening the saver, and each successful save updates the folder list and the parent.
 */
import {
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  type OnInit,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { toSignal, toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, switchMap } from 'rxjs';
import { AutoSaveForm, storedRecord } from '../../../account/auto-save-form';
import { OtherTextComponent } from '../../../account/other-text.component';
import { UserAccountService } from '../../../account/user-account.service';
import { isPupil, pupilIdOf } from '../../../account/user-record';
import { ApiService } from '../../../core/api.service';
import { hasValues } from '../../../core/compare';
import { sendAndConfirm, recordWith } from '../../../core/http/send-and-confirm';
import { SportDefinitionsService } from '../../../core/sports/sport-definitions.service';
import { ToastService } from '../../../core/toast.service';
import { FoldersService } from '../../../folders/folders.service';
import { AutoSaveBarComponent } from '../../../ui/auto-save-bar.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { SanitiseTextPipe } from '../../../ui/pipes/sanitise-text.pipe';
import { RichTextComponent } from '../../../ui/rich-text/rich-text.component';
import type { Sketch } from '../../sketch';
import { SketchActionsService } from '../sketch-actions.service';
import { draftKeyOf, saveQuery, type SketchChanges, tidyMarkup } from './sketch-texts';

const STORED = 'drills/JSON/CustomPractice.do';
const sketchIn = recordWith<Sketch>('customPracticeId');

/** Form for the texts and settings of an item. It saves changes by itself. */
@Component({
  selector: 'app-sketch-edit-text',
  imports: [
    AutoSaveBarComponent,
    IconComponent,
    OtherTextComponent,
    RichTextComponent,
    SanitiseTextPipe,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './sketch-edit-text.component.html',
  styleUrl: './sketch-edit-text.component.scss',
})
export class SketchEditTextComponent implements OnInit {
  readonly sketch = input.required<Sketch>();
  /** Emits the record as last saved. */
  readonly editClosed = output<Sketch>();
  /** Emits whether the item is private, after each save. */
  readonly accessSaved = output<boolean>();

  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);
  protected readonly actions = inject(SketchActionsService);
  private readonly sports = inject(SportDefinitionsService);
  /**
   * Pupils can only withdraw what is public, but publish nothing, because their pictures and videos
   * may show other children.
   */
  protected readonly isPupil = isPupil(this.account.currentUser());

  /** The record as last saved on the server. */
  protected readonly saved = linkedSignal(() => this.sketch());
  /**
   * The order matters: show() fills the rich text editor at the same index as the entry here, so
   * the template must render the editors in this order.
   */
  protected readonly texts = [
    { name: 'description', label: 'Description' },
    { name: 'coachingPoints', label: 'Coaching Points' },
  ] as const;
  /** The values that the form shows. */
  protected readonly fields = linkedSignal<Partial<SketchChanges>>(() => this.sketch());
  /**
   * Stays false until the saver has delivered the first values, which may differ from the input.
   */
  protected readonly isReady = signal(false);
  private readonly editors = viewChildren(RichTextComponent);
  readonly saver = new AutoSaveForm<SketchChanges>({
    draftKey: () => draftKeyOf(this.sketch()),
    stored: linkedSignal<Partial<SketchChanges>>(() => this.sketch()),
    read: () => this.read(),
    send: (changes) => this.saveChanges(changes),
    show: (values) => this.show(values),
  });

  /**
   * Being computed, this changes only when the code itself does, so another version of the item
   * with the same sport doesn't load the categories again.
   */
  private readonly sportCodeId = computed(() => this.sketch().sportCodeId);
  protected readonly categories = toSignal(
    toObservable(this.sportCodeId).pipe(
      switchMap((id) => {
        // A change of sport drops a request that is still running, so late categories of the
        // previous sport can't replace the new ones.
        const language = this.account.currentUser().user?.userLangCode ?? 'en';
        return this.sports.getCategories(id, true, language);
      }),
      map((list) => (Array.isArray(list) ? list : undefined)),
    ),
  );

  /**
   * The fields are set before the form is marked ready, so that it doesn't start with outdated
   * values.
   */
  async ngOnInit(): Promise<void> {
    this.fields.set(await this.saver.open());
    this.isReady.set(true);
  }

  private async read(): Promise<Sketch> {
    const query = { cpId: this.saved().customPracticeId };
    // Kept to compare by identity after the request. updateSaved() always creates a new object, so
    // a different one means that the record was replaced while this reading was under way.
    const known = this.saved();
    const reply = await firstValueFrom(this.api.getKvText(STORED, query, { quiet: true }));
    const record = storedRecord(reply, sketchIn);
    // If a save was answered meanwhile, that reply is newer.
    if (this.saved() === known) this.updateSaved(record);
    return record;
  }

  /**
   * Merges the record over the known one, so properties that a reply leaves out survive. Both
   * texts are tidied here, so `saved` holds them in tidied form.
   */
  private updateSaved(record: Sketch): void {
    this.saved.update((saved) => ({
      ...saved,
      ...record,
      description: tidyMarkup(record.description),
      coachingPoints: tidyMarkup(record.coachingPoints),
    }));
  }

  /**
   * Changes only the given values. The rich text editors are filled by a call of their own, in
   * addition to the fields.
   */
  private show(values: Partial<SketchChanges>): void {
    this.fields.update((fields) => ({ ...fields, ...values }));
    this.texts.forEach(({ name }, index) => {
      // Tests for the key and not for a value: a text that is present but undefined empties its
      // editor, while an absent one leaves the editor alone.
      if (name in values) this.editors()[index]?.replace(values[name] ?? '');
    });
  }

  protected change(changes: Partial<SketchChanges>): void {
    this.fields.update((fields) => ({ ...fields, ...changes }));
    // The item keeps its title until there is a new one, so save neither an empty nor a
    // half-deleted one.
    if (changes.title?.trim() === '') this.saver.withdraw('title');
    else this.saver.changed(changes);
  }

  /**
   * Unlike change(), this leaves `fields` as it is and only tells the saver.
   */
  protected changeText(name: 'description' | 'coachingPoints', markup: string): void {
    this.saver.changed({ [name]: markup });
  }

  /**
   * Sends only the changed values, together with the id of the item as last saved. An error from
   * sending or confirming rejects before the steps below, so the folder list and `saved` take over
   * only a confirmed record.
   */
  private async saveChanges(changes: Partial<SketchChanges>): Promise<Sketch> {
    const pupil = pupilIdOf(this.account.currentUser());
    const body = saveQuery(this.saved().customPracticeId, changes, pupil);
    const request = this.api.postKvText('/drills/SaveCustomPractice.do', {}, { body });
    const reply = await sendAndConfirm(request, {
      read: sketchIn,
      // Looks in the stored record for the changes. If the title "A" was sent and the record has
      // "A", that record serves as the reply; otherwise the result is false.
      find: async () => {
        const now = await this.read();
        return hasValues(now, changes) && now;
      },
    });
    this.folders.updateMedia(reply);
    this.updateSaved(reply);
    // A reply without this property counts as public, so the parent always gets a boolean.
    this.accessSaved.emit(!!reply.privateContent);
    void this.toasts.presentToast('Changes Saved');
    return reply;
  }
}
