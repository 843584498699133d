import { Component, inject, input, type OnInit, output, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { KeptForm } from '../../account/kept-form';
import { LeftWordsComponent } from '../../account/left-words.component';
import { UserAccountService } from '../../account/user-account.service';
import type { PublicProfile, UserAccount } from '../../account/user-details';
import { UserProfileService } from '../../account/user-profile.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { haveDone } from '../../core/http/have-done';
import { pause } from '../../core/pause';
import { holds } from '../../core/same-words';
import { AutoSaveBarComponent } from '../../ui/auto-save-bar.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { RichTextComponent } from '../../ui/rich-text/rich-text.component';
import { bioOf, type ProfileStatus, statusOf } from '../person-profile';

/** Under which what the server lacks stays on the device. */
const PLACE = 'bio';
/** How long the editor waits for the text as it stands now; ms. */
const PATIENCE = 1500;

/** What the user says about themselves, saved by itself while they write. */
@Component({
  selector: 'app-edit-bio',
  imports: [AutoSaveBarComponent, IconComponent, LeftWordsComponent, RichTextComponent],
  templateUrl: './edit-bio.component.html',
  styleUrl: './edit-bio.component.scss',
})
export class EditBioComponent implements OnInit {
  readonly userAccount = input.required<UserAccount>();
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
  /** As the editor began, with what an earlier visit could not save. */
  protected readonly begun = signal<ProfileStatus | undefined>(undefined);
  private readonly stored = signal<ProfileStatus>({});
  protected readonly saver = new KeptForm<ProfileStatus>(
    () => PLACE,
    this.stored,
    (changes) => this.saveNow(changes),
  );

  async ngOnInit(): Promise<void> {
    // Another device may have changed it since; a slow server keeps nobody from writing.
    const { userAccountId } = this.userAccount();
    const fresh = this.read(userAccountId).then(({ userAccount }) => userAccount);
    const known = pause(PATIENCE).then(() => undefined);
    const account = await Promise.race([fresh.catch(() => undefined), known]);
    this.stored.set(wordsOf(account ?? this.userAccount()));
    const left = await this.saver.takeUp(async () => account && this.stored());
    this.begun.set({ ...this.stored(), ...left });
  }

  /** Line breaks and rows of blanks mean no more than one blank in markup. */
  protected changeText(markup: string): void {
    this.saver.changed({ about: markup.replace(/[ \r\n]+/g, ' ') });
  }

  protected choose(name: 'availableForWork' | 'contactable', isChosen: boolean): void {
    this.saver.changed({ [name]: isChosen });
  }

  /** The record also holds what other products keep there, which goes back as it came. */
  private async saveNow(changes: Partial<ProfileStatus>): Promise<boolean> {
    const { userAccountId } = this.userAccount();
    const known = await this.latest();
    const { profile, user } = this.account.currentUser();
    if (Number(user?.userAccountId) !== Number(userAccountId)) return false;
    const kestrova = { ...wordsOf(known), ...changes };
    const profileStatus = JSON.stringify({ ...known.profileStatus, kestrova });
    const request = this.api.postKv<{ userAccount?: UserAccount } | null>(
      'drills/User/ProfileStatus.do',
      { userAccountId, profileStatus },
    );
    const saved = await haveDone(request, {
      read: (reply) => reply?.userAccount,
      find: async () => {
        const { userAccount } = await this.read(userAccountId);
        return holds(statusOf(userAccount), changes) && userAccount;
      },
    });
    this.stored.set(kestrova);
    this.account.changeAccount(userAccountId, { profileStatus: saved.profileStatus });
    this.account.setProfile({ ...profile, userAccount: { ...known, ...saved } });
    return true;
  }

  /** What was changed in another tab must not be put back, so the record is read anew. */
  private async latest(): Promise<UserAccount> {
    const known = this.account.currentUser().profile?.userAccount ?? this.userAccount();
    const fresh = await this.read(known.userAccountId).catch(() => undefined);
    return fresh?.userAccount ?? known;
  }

  private read(userAccountId: number): Promise<PublicProfile> {
    return firstValueFrom(this.profiles.getUserProfile(userAccountId, { userAccount: true }));
  }

  protected explainWhy(name: string): void {
    const text: string = this.texts.instant(`profile.explain.${name}`);
    // Messages show line breaks, but no markup.
    void this.alerts.say(text.replaceAll(/ ?<br\/> ?/g, '\n'), undefined, 'Ok');
  }
}

const wordsOf = (account: UserAccount): ProfileStatus => ({
  ...statusOf(account),
  about: bioOf(account),
});
