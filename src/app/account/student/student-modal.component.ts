/*
 * Lets a pupil pick an existing profile and enter its phrase, or create a new profile with a name
 * and a phrase. The signals for the loaded list, the chosen name and the two "show" flags decide
 * which step is visible, and each step has its own form. Submitting either form goes through
 * logIn, which creates the profile first if needed and then enters it. The dialog closes only
 * after the login or through its bar; failures show a toast and keep it open.
 */
import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import {
  form,
  FormField,
  maxLength,
  minLength,
  required,
  type SchemaPath,
  validate,
} from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import {
  sendAndConfirm,
  ChangeFailedError,
  failureMessage,
} from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../ui/fields/text-field.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { capitalizeName, longEnough } from '../person-name';
import { PupilService } from '../pupil.service';

function nameRules(field: SchemaPath<string>): void {
  required(field);
  longEnough(field, 4, 'Name must be longer than 3 characters');
  maxLength(field, 100, { message: 'Name must be shorter than 100 characters' });
}

const PHRASE_TOO_SHORT = 'Phrase must be longer than 3 characters';

/**
 * Both forms share these rules, so a phrase that was accepted for a new profile also passes when
 * the pupil logs in with it later.
 */
function phraseRules(field: SchemaPath<string>): void {
  required(field);
  minLength(field, 4, { message: PHRASE_TOO_SHORT });
  maxLength(field, 100, { message: 'Phrase must be shorter than 100 characters' });
}

interface Profile {
  userName: string;
}

/** Asks the pupils of a shared school account who they are before they begin. */
@Component({
  selector: 'app-student-modal',
  imports: [
    FormField,
    IconComponent,
    BusyTextComponent,
    ModalBarComponent,
    PageMessageComponent,
    TextFieldComponent,
  ],
  templateUrl: './student-modal.component.html',
  styleUrls: [
    './student-dialog.scss',
    '../../ui/fields/field-box.scss',
    './student-modal.component.scss',
  ],
})
export class StudentModalComponent implements OnInit {
  /** Resolves to the profiles that exist when the dialog opens. */
  readonly profiles = input.required<Promise<Profile[]>>();

  private readonly api = inject(ApiService);
  private readonly close = injectClose();
  private readonly injector = inject(Injector);
  private readonly pupils = inject(PupilService);
  private readonly toasts = inject(ToastService);
  private readonly productionServer = inject(SETTINGS).productionServer;

  /**
   * Undefined until the list has been read. An empty list means something else: there is nobody to
   * choose, so the form for a new profile appears at once.
   */
  protected readonly schoolUsers = signal<Profile[] | undefined>(undefined);
  /**
   * Set when the list could not be read, and cleared when show() starts another try.
   */
  protected readonly unreadable = signal(false);
  protected readonly logInUser = signal('');
  /** Shows the field for the phrase, after a profile was chosen. */
  protected readonly showMemorable = signal(false);
  protected readonly showCreate = signal(false);
  protected readonly loading = signal(false);
  /**
   * While the list is still undefined, the comparison with 0 is false, so the form for a new
   * profile does not flash up during loading.
   */
  protected readonly isCreating = computed(
    () => this.showCreate() || this.schoolUsers()?.length === 0,
  );
  /**
   * Going back needs a list to return to, so it is not offered when the form is shown because
   * there are no profiles.
   */
  protected readonly canGoBack = computed(
    () => !!this.schoolUsers()?.length && (this.showMemorable() || this.showCreate()),
  );

  private readonly known = signal({ phraseOne: '' });
  protected readonly studentFormOne = form(this.known, (fields) => phraseRules(fields.phraseOne));
  private readonly fresh = signal({ fullName: '', phrase: '' });
  /**
   * The extra rule catches a phrase such as "  ab ", which has 5 characters but only 2 without its
   * blanks. It skips phrases under 4 characters, which phraseRules already reports, so that the
   * message does not appear twice.
   */
  protected readonly studentForm = form(this.fresh, (fields) => {
    nameRules(fields.fullName);
    phraseRules(fields.phrase);
    // Blanks around the phrase are not sent.
    validate(fields.phrase, ({ value }) =>
      value().length >= 4 && value().trim().length < 4
        ? { kind: 'minLength', message: PHRASE_TOO_SHORT }
        : undefined,
    );
  });
  protected readonly canLogIn = computed(() =>
    this.isCreating()
      ? this.studentForm().valid()
      : this.studentFormOne().valid() && !!this.logInUser(),
  );

  private readonly nameField = viewChild<TextFieldComponent>('fullName');

  ngOnInit(): void {
    void this.show(this.profiles());
  }

  /**
   * Called without an argument, this reads the list again, as for a retry. A failure ends in the
   * unreadable signal and not in a rejection, so ngOnInit can ignore the promise.
   */
  protected async show(profiles = this.readProfiles()): Promise<void> {
    this.unreadable.set(false);
    await profiles.then(
      (list) => this.schoolUsers.set(list),
      () => this.unreadable.set(true),
    );
  }

  private readProfiles(): Promise<Profile[]> {
    const path = `${this.productionServer}/drills/GetUsersProfiles.do`;
    return firstValueFrom(this.api.getKv(path, {}, { isGood: Array.isArray }));
  }

  protected change(userName: string): void {
    // The next pupil must not read the phrase of the one before.
    if (userName !== this.logInUser()) this.studentFormOne().reset({ phraseOne: '' });
    this.logInUser.set(userName);
    this.showMemorable.set(true);
  }

  protected beginProfile(): void {
    this.showCreate.set(true);
    // The name field is in the page only after the next rendering, so focusing it right away would
    // find nothing. The injector is passed because an event handler runs outside an injection
    // context.
    afterNextRender(() => this.nameField()?.focus(), { injector: this.injector });
  }

  protected back(): void {
    this.showMemorable.set(false);
    this.showCreate.set(false);
  }

  protected async logIn(event: Event): Promise<void> {
    // Keeps the browser from submitting the form itself, which would load the page anew.
    event.preventDefault();
    // Submitting with the keyboard can get here although a request is still running, so the state
    // is checked again.
    if (!this.canLogIn() || this.loading()) return;
    this.loading.set(true);
    try {
      if (this.isCreating()) await this.createProfile();
      else await this.enter(this.logInUser(), this.known().phraseOne);
    } finally {
      this.loading.set(false);
    }
  }

  private async createProfile(): Promise<void> {
    const { fullName, phrase } = this.fresh();
    // The name is normalised once, because the same text is sent, looked up in the list of
    // profiles and used for the login.
    const userName = capitalizeName(fullName.trim());
    try {
      // The find callback reads the profiles again and looks for the exact name, which tells
      // whether the profile exists when the reply alone does not.
      await sendAndConfirm(this.pupils.ask('Create', userName, phrase, { student: true }), {
        refusal: /duplicate/,
        read: () => true,
        find: async () => (await this.readProfiles()).some((one) => one.userName === userName),
      });
    } catch (error) {
      const isTaken = error instanceof ChangeFailedError && error.reply.includes('duplicate');
      // The list is refreshed before the toast asks the pupil to go back, so that the taken name
      // can be chosen there.
      if (isTaken) await this.offerProfiles();
      const refused = 'There was an error creating your account, please try again';
      const message = isTaken
        ? 'This login already exsists, please go back.'
        : failureMessage(error, refused, 'your account was created');
      return this.toasts.presentToast(message);
    }
    // The profile exists now. If the login fails, the next try only logs in with the phrase.
    this.schoolUsers.update((list = []) => [...list, { userName }]);
    // The list now has at least one entry, so clearing this flag ends isCreating, and the next
    // submit takes the login branch.
    this.showCreate.set(false);
    this.change(userName);
    // This must come after change(), which empties the phrase when the name differs from the one
    // chosen before.
    this.known.set({ phraseOne: phrase });
    await this.enter(userName, phrase);
  }

  /**
   * Loads the list of profiles again. An earlier try may have created the new profile although its
   * reply was lost, and the pupil can now go back and choose it.
   */
  private async offerProfiles(): Promise<void> {
    // Keep the form that is shown, also if it was only shown because there were no profiles.
    this.showCreate.set(true);
    // If the list cannot be read, the earlier one stays and the toast is still shown.
    await this.readProfiles().then(
      (list) => this.schoolUsers.set(list),
      () => undefined,
    );
  }

  private async enter(userName: string, phrase: string): Promise<void> {
    // A failed request becomes undefined, to tell it from a refusal. Undefined leads to the
    // message to try again, and another falsy answer to the one about a wrong phrase.
    const isIn = await this.pupils.enter(userName, phrase).catch(() => undefined);
    if (!isIn) {
      const unclear = 'There was an error logging in, please try again';
      const refused = 'Your memorable phrase is incorrect';
      return this.toasts.presentToast(isIn === undefined ? unclear : refused);
    }
    await this.close();
    await this.toasts.presentSuccess(`You are now logged in as ${userName}`);
  }
}
