/*
 * Edits the bio and two yes-or-no choices of the signed-in user and sends the changes through an
 * auto-save form. On opening, the given account fills the stored values, and the form then
 * supplies the values to show. Edits go to the form, which is handed callbacks for reading,
 * sending and showing. Each account that comes back is kept as the base for the next save and
 * copied into the app's shared account and profile, provided the same user is still signed in.
 */
import { Component, inject, input, type OnInit, output, signal, viewChild } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AutoSaveForm } from '../../account/auto-save-form';
import { OtherTextComponent } from '../../account/other-text.component';
import { UserAccountService } from '../../account/user-account.service';
import type { UserAccount } from '../../account/user-details';
import { UserProfileService } from '../../account/user-profile.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { hasValues } from '../../core/compare';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { AutoSaveBarComponent } from '../../ui/auto-save-bar.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { RichTextComponent } from '../../ui/rich-text/rich-text.component';
import { BIO_DRAFT_KEY, bioOf, type ProfileStatus, statusOf } from '../person-profile';

/** Editor for the user's bio; saves it automatically. */
@Component({
  selector: 'app-edit-bio',
  imports: [AutoSaveBarComponent, IconComponent, OtherTextComponent, RichTextComponent],
  templateUrl: './edit-bio.component.html',
  styleUrl: './edit-bio.component.scss',
})
export class EditBioComponent implements OnInit {
  readonly userAccount = input.required<UserAccount>();
  readonly autofocus = input(false);
  readonly editClosed = output<void>();

  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly profiles = inject(UserProfileService);
  private readonly texts = inject(TranslateService);

  protected readonly choices = [
    { name: 'availableForWork', label: 'Available for Work' },
    { name: 'contactable', label: 'Show Email Icon (contactable)' },
  ] as const;
  /** Initial values of the editor. The text that the user types stays in its own field. */
  protected readonly initial = signal<ProfileStatus | undefined>(undefined);
  /**
   * Starts empty because a required input cannot be read yet while the fields are being
   * initialised.
   */
  private readonly stored = signal<ProfileStatus>({});
  /**
   * The account as this editor last read or saved it. The profile that other parts of the app read
   * may be older.
   */
  private latest: UserAccount | undefined;
  /**
   * Number of the newest read. If reads 1 and 2 overlap and the reply to 1 comes last, the counter
   * is already 2, so that reply does not replace `latest`.
   */
  private reads = 0;
  private readonly editor = viewChild(RichTextComponent);
  protected readonly saver = new AutoSaveForm<ProfileStatus>({
    // The bio component looks for unsaved text under this same key to decide whether to reopen the
    // editor, so both must keep using the constant.
    draftKey: () => BIO_DRAFT_KEY,
    stored: this.stored,
    read: () => this.read(),
    send: (changes) => this.saveNow(changes),
    show: (status) => this.show(status),
  });

  async ngOnInit(): Promise<void> {
    // Must come before `open()`, because the form works with this signal. `initial` stays
    // undefined until `open()` has finished.
    this.stored.set(fieldsOf(this.userAccount()));
    this.initial.set(await this.saver.open());
  }

  private show(status: ProfileStatus): void {
    this.initial.update((initial) => ({ ...initial, ...status }));
    // The `in` test separates a text that is not mentioned from one that is empty: `{ contactable:
    // true }` leaves the editor alone, while an `about` of undefined clears it.
    if ('about' in status) this.editor()?.replace(status.about ?? '');
  }

  /** Replaces line breaks and repeated spaces by one space, which means the same in HTML. */
  protected changeText(markup: string): void {
    // Tabs and no-break spaces are not in the pattern and stay as they are.
    this.saver.changed({ about: markup.replace(/[ \r\n]+/g, ' ') });
  }

  protected choose(name: 'availableForWork' | 'contactable', isChosen: boolean): void {
    this.initial.update((initial) => ({ ...initial, [name]: isChosen }));
    this.saver.changed({ [name]: isChosen });
  }

  private async read(): Promise<ProfileStatus> {
    const { userAccountId } = this.userAccount();
    const read = ++this.reads;
    const request = this.profiles.getUserProfile(userAccountId, { userAccount: true });
    const { userAccount } = await firstValueFrom(request);
    // Rejecting keeps a reply without an account from being taken for an empty bio.
    if (!userAccount) throw new Error('The reply holds no account.');
    // A save may have read or changed the account again since this request.
    if (read === this.reads) this.take(userAccount);
    return fieldsOf(userAccount);
  }

  private take(account: UserAccount): void {
    this.latest = account;
    const { userAccountId, profileStatus } = account;
    const { profile } = this.account.currentUser();
    // After a change of user, the late reply must not get into the new user's account and profile.
    if (!this.isSignedIn(userAccountId)) return;
    this.account.changeAccount(userAccountId, { profileStatus });
    this.account.setProfile({ ...profile, userAccount: { ...profile?.userAccount, ...account } });
  }

  private isSignedIn(userAccountId: number): boolean {
    // Ids are compared as numbers, so "12" equals 12. With nobody signed in the left side is
    // `NaN`, which equals nothing, so the result is false.
    return Number(this.account.currentUser().user?.userAccountId) === Number(userAccountId);
  }

  /**
   * Saves the changes. The status also contains data of other products, which is sent back
   * unchanged.
   */
  private async saveNow(changes: Partial<ProfileStatus>): Promise<ProfileStatus> {
    const { userAccountId } = this.userAccount();
    // The whole status is sent, so without an account read earlier there would be no other data to
    // keep, and saving would drop it.
    if (!this.latest || !this.isSignedIn(userAccountId))
      throw new Error('Somebody else has signed in.');
    // The changes come last and win: a stored "A" with `contactable` true and a change of the bio
    // to "B" give "B" with `contactable` still true. The next line then replaces only the
    // `kestrova` part of the status.
    const kestrova = { ...fieldsOf(this.latest), ...changes };
    const profileStatus = JSON.stringify({ ...this.latest.profileStatus, kestrova });
    const request = this.api.postKv<{ userAccount?: UserAccount } | null>(
      'drills/User/ProfileStatus.do',
      { userAccountId, profileStatus },
    );
    const saved = await sendAndConfirm(request, {
      read: (reply) => reply?.userAccount,
      // `read()` normally refreshes `latest` first, and the right-hand side is evaluated only
      // afterwards, so the account returned is the one that was just compared.
      find: async () => hasValues(await this.read(), changes) && this.latest,
    });
    this.take(saved);
    return fieldsOf(saved);
  }

  protected explainWhy(name: string): void {
    const text: string = this.texts.instant(`profile.explain.${name}`);
    // Messages can show line breaks, but no HTML.
    void this.alerts.say(text.replaceAll(/ ?<br\/> ?/g, '\n'), undefined, 'Ok');
  }
}

/**
 * `about` is written after the spread, so the result of `bioOf` wins over any `about` inside the
 * status.
 */
const fieldsOf = (account?: UserAccount): ProfileStatus => ({
  ...statusOf(account),
  about: bioOf(account),
});
