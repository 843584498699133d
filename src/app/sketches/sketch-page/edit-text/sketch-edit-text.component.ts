import {
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  type OnInit,
  output,
  signal,
} from '@angular/core';
import { toSignal, toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, switchMap } from 'rxjs';
import { KeptForm } from '../../../account/kept-form';
import { LeftWordsComponent } from '../../../account/left-words.component';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { haveDone, recordWith } from '../../../core/http/have-done';
import { holds } from '../../../core/same-words';
import { SportDefinitionsService } from '../../../core/sports/sport-definitions.service';
import { ToastService } from '../../../core/toast.service';
import { FoldersService } from '../../../folders/folders.service';
import { AutoSaveBarComponent } from '../../../ui/auto-save-bar.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { SanitiseTextPipe } from '../../../ui/pipes/sanitise-text.pipe';
import { RichTextComponent } from '../../../ui/rich-text/rich-text.component';
import { DisplayPracticeComponent } from '../../../viewer/player/display-practice.component';
import type { Sketch } from '../../sketch';
import { uprightShape } from '../../../ui/cards/picture-shapes';
import { SketchActionsService } from '../sketch-actions.service';
import { placeOfTexts, saveQuery, type SketchChanges, tidyMarkup } from './sketch-texts';

const STORED = 'drills/JSON/CustomPractice.do';

/** The words and settings of an item, edited in its page and saved by themselves. */
@Component({
  selector: 'app-sketch-edit-text',
  imports: [
    AutoSaveBarComponent,
    DisplayPracticeComponent,
    IconComponent,
    LeftWordsComponent,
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
  /** Shows the item beside the form. */
  readonly isPortrait = input(false);
  /** Gives the record as it was last saved. */
  readonly editClosed = output<Sketch>();

  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);
  protected readonly actions = inject(SketchActionsService);
  private readonly sports = inject(SportDefinitionsService);

  /** The record with everything that the server has taken. */
  protected readonly saved = linkedSignal(() => this.sketch());
  protected readonly shape = computed(() => uprightShape(this.sketch()));
  protected readonly texts = [
    { name: 'description', label: 'Description' },
    { name: 'coachingPoints', label: 'Coaching Points' },
  ] as const;
  /** As the form shows them. */
  protected readonly fields = linkedSignal<Partial<SketchChanges>>(() => this.sketch());
  /** It is known what an earlier visit could not save. */
  protected readonly isReady = signal(false);
  readonly saver = new KeptForm<SketchChanges>(
    () => placeOfTexts(this.sketch()),
    this.saved,
    (changes) => this.saveChanges(changes),
  );

  private readonly sportCodeId = computed(() => this.sketch().sportCodeId);
  protected readonly categories = toSignal(
    toObservable(this.sportCodeId).pipe(
      switchMap((id) => {
        const language = this.account.currentUser().user?.userLangCode ?? 'en';
        return this.sports.getCategories(id, true, language);
      }),
      map((list) => (Array.isArray(list) ? list : undefined)),
    ),
  );

  async ngOnInit(): Promise<void> {
    const left = await this.saver.takeUp(() => this.read());
    this.fields.update((fields) => ({ ...fields, ...left }));
    this.isReady.set(true);
  }

  private read(): Promise<Sketch> {
    const query = { cpId: this.saved().customPracticeId };
    return firstValueFrom(this.api.getKv<Sketch>(STORED, query));
  }

  protected change(changes: Partial<SketchChanges>): void {
    this.fields.update((fields) => ({ ...fields, ...changes }));
    // An item keeps its name until it has a new one, and that is no remnant of the old one.
    if (changes.title?.trim() === '') this.saver.withdraw('title');
    else this.saver.changed(changes);
  }

  protected changeText(name: 'description' | 'coachingPoints', markup: string): void {
    this.saver.changed({ [name]: markup });
  }

  private async saveChanges(changes: Partial<SketchChanges>): Promise<boolean> {
    const sketch = this.saved();
    const { user, userProfile } = this.account.currentUser();
    const pupil = user?.isStudentUser ? userProfile?.userProfileId : undefined;
    const body = saveQuery(sketch.customPracticeId, changes, pupil);
    const request = this.api.postKvText('/drills/SaveCustomPractice.do', {}, { body });
    const reply = await haveDone(request, {
      read: recordWith<Sketch>('customPracticeId'),
      find: async () => {
        const now = await this.read();
        return holds(now, changes) && now;
      },
    });
    this.folders.updateMedia(reply);
    this.saved.set({
      ...sketch,
      ...reply,
      description: tidyMarkup(reply.description),
      coachingPoints: tidyMarkup(reply.coachingPoints),
    });
    void this.toasts.presentToast('Changes Saved');
    return true;
  }
}
