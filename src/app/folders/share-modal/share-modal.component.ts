import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { readMyTeam, type TeamMember } from '../../account/team';
import { UserAccountService } from '../../account/user-account.service';
import type { VoucherGroup } from '../../account/user-details';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import type { Person } from '../../core/records/person';
import { ToastService } from '../../core/toast.service';
import { HomeSegmentService } from '../../notifications/home-segment.service';
import { PlanSharingService } from '../../plans/plan-sharing.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { asScrolled } from '../../ui/in-portions';
import { closeByKey, injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { FoldersService } from '../folders.service';
import type { FolderContents, FolderShare, SessionFolder } from '../session-folder';
import { type AccessLevel, levelFields, levelOf, LEVELS } from './access-level';

/** An access level that was chosen for a user. Two choices of the same level are two records. */
interface Choice {
  level: AccessLevel;
}

/** The dialog in which the owner of a folder chooses who may use it. */
@Component({
  selector: 'app-share-modal',
  imports: [
    BusyTextComponent,
    IconComponent,
    IonSelect,
    IonSelectOption,
    IonSpinner,
    NgTemplateOutlet,
    PageMessageComponent,
    ProfileThumbComponent,
    SafePipe,
    TranslatePipe,
  ],
  templateUrl: './share-modal.component.html',
  styleUrls: ['../folder-window.scss', './share-modal.component.scss'],
})
export class ShareModalComponent implements OnInit {
  readonly folder = input.required<SessionFolder>();
  /**
   * Filled with each change when it is sent, because the dialog may be closed before the server
   * replies.
   */
  readonly changes = input<Promise<unknown>[]>([]);

  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly folders = inject(FoldersService);
  private readonly alerts = inject(AlertService);
  private readonly closeWith = injectClose<object>();
  private readonly backNavigation = inject(BackNavigationService);
  private readonly segments = inject(HomeSegmentService);
  private readonly sharing = inject(PlanSharingService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  protected readonly levels = LEVELS;
  protected readonly shown = linkedSignal(() => this.folder());
  protected readonly shares = computed(() =>
    (this.shown().sharedUsers ?? []).map((share) => ({
      person: share.userAccount,
      level: levelOf(share),
    })),
  );
  private readonly team = signal<TeamMember[]>([]);
  protected readonly hasTeamFailed = signal(false);
  /** Colleagues without access to the folder. */
  protected readonly myTeam = computed(() => {
    const known = new Set(this.shares().map(({ person }) => Number(person.userAccountId)));
    return this.team().filter((one) => !known.has(Number(one.userAccount.userAccountId)));
  });
  private readonly sharesEnd = viewChild<ElementRef<HTMLElement>>('sharesEnd');
  private readonly teamEnd = viewChild<ElementRef<HTMLElement>>('teamEnd');
  protected readonly drawnShares = asScrolled(this.shares, this.sharesEnd);
  protected readonly drawnTeam = asScrolled(this.myTeam, this.teamEnd);
  protected readonly adminVouchers = (this.account.currentUser().voucherGroups ?? []).filter(
    (group) => group.voucherAdmin === true,
  );

  /** What was chosen in this dialog, by account id. */
  private readonly chosen = signal<ReadonlyMap<number, Choice>>(new Map());
  /** Whether somebody was given access who had none when the dialog was opened. */
  protected readonly hasGivenAccess = computed(() =>
    [...this.chosen().values()].some(({ level }) => level !== 'no'),
  );
  /** Whether the folder has plans that the user received. Those are never shared with it. */
  protected readonly hasReceived = signal(false);
  protected readonly saving = signal(0);
  /**
   * While the folder is being shared with a group, no level can be chosen: the reply may replace the
   * person's row, and a choice in it would be lost.
   */
  protected readonly loadingShare = signal(false);
  private accessUpdated = false;
  private lastChange: Promise<unknown> = Promise.resolve();
  private voucherShared = false;

  constructor() {
    closeByKey(() => this.close());
  }

  async ngOnInit(): Promise<void> {
    void this.getTeam();
    const reading = this.folders.readNow(this.folder().sessionFolderId);
    const { sessions = [] } = await reading.catch((): FolderContents => ({}));
    this.hasReceived.set(sessions.some(({ receivedFrom }) => !!receivedFrom));
  }

  protected async getTeam(): Promise<void> {
    const { user } = this.account.currentUser();
    if (!user) return;
    this.hasTeamFailed.set(false);
    const request = readMyTeam(this.api, user.userAccountId).pipe(
      map((team) => team ?? {}),
      catchError(() => of(undefined)),
    );
    const reply = await firstValueFrom(request);
    this.hasTeamFailed.set(!reply);
    this.team.set(reply?.confirmedTeam ?? []);
  }

  protected levelFor(person: Person, level: AccessLevel): AccessLevel {
    return this.chosen().get(Number(person.userAccountId))?.level ?? level;
  }

  protected async changeSelect(
    select: { value?: unknown },
    person: Person,
    before: AccessLevel,
  ): Promise<void> {
    const id = Number(person.userAccountId);
    const level = select.value as AccessLevel;
    const former = this.levelFor(person, before);
    if (level === former) return;
    const choice = this.choose(id, level);
    this.saving.update((count) => count + 1);
    const { sessionFolderId: sfId } = this.shown();
    const find = () => this.isStored(sfId, id, level);
    const change = this.queue(async () => {
      // Sharing with a group, also on another device, may have opened the subfolders.
      const { shareSubFolders = false } = await this.folders.readStored(sfId);
      const query = { ...levelFields(level, id), shareSubFolders, sfId };
      return sendAndConfirm(this.folders.updateAccess(query), { read: () => true, find });
    });
    try {
      await change;
      this.accessUpdated = true;
      void this.toasts.presentSuccess('Share access has been updated', 2000);
    } catch (error) {
      if (this.chosen().get(id) === choice) {
        this.choose(id, former);
        // Reset the select, which already shows the new level.
        select.value = former;
      }
      const refused = 'The access was not changed. Please try again.';
      void this.toasts.presentToast(failureMessage(error, refused, 'the access was changed'));
    } finally {
      this.saving.update((count) => count - 1);
    }
  }

  private async isStored(sfId: number, person: number, level: AccessLevel): Promise<boolean> {
    const folder = await this.folders.readStored(sfId);
    const isTheirs = (share: FolderShare) => Number(share.userAccount.userAccountId) === person;
    const share = folder.sharedUsers?.find(isTheirs);
    return (share ? levelOf(share) : 'no') === level;
  }

  private choose(id: number, level: AccessLevel): Choice {
    const choice = { level };
    this.chosen.update((choices) => new Map(choices).set(id, choice));
    return choice;
  }

  /** Sends changes one after the other, because the server keeps the one that arrives last. */
  private queue<T>(send: () => Promise<T>): Promise<T> {
    const change = this.lastChange.then(send);
    this.lastChange = change.catch(() => undefined);
    this.changes().push(this.lastChange);
    return change;
  }

  protected async shareVoucherFolder({ noltVoucherId: nvId }: VoucherGroup): Promise<void> {
    if (this.loadingShare()) return;
    this.loadingShare.set(true);
    const { sessionFolderId: sfId } = this.shown();
    const query = { nvId, sfId, shareSubFolders: true };
    const request = this.api.getKv<SessionFolder | null>('drills/MyStuff/ShareFolder.do', query);
    const before = this.chosen();
    try {
      this.shown.set(await this.queue(() => sendAndConfirm(request, { read: (folder) => folder })));
      // The group's members have access now, unless it was withdrawn after this.
      const isOver = (choice: Choice, id: number) =>
        choice.level === 'no' && before.get(id) === choice;
      this.chosen.update((all) => new Map([...all].filter(([id, one]) => !isOver(one, id))));
      this.voucherShared = true;
    } catch (error) {
      const refused = 'The folder was not shared. Please try again.';
      void this.toasts.presentToast(failureMessage(error, refused, 'the folder was shared'));
    } finally {
      this.loadingShare.set(false);
    }
  }

  protected openHelp(): void {
    const paragraphs = LEVELS.flatMap(({ allows, key }) =>
      allows ? `${this.texts.instant(key)}:\n${allows}` : [],
    );
    void this.alerts.open({
      header: 'Sharing Access',
      message: paragraphs.join('\n\n'),
      buttons: ['OK'],
      cssClass: 'share-access-alert',
    });
  }

  /** Shares the folder by e-mail, also with people who have no account. */
  protected showInviteNew(): void {
    const invite = async () => {
      await this.closeWith();
      await this.sharing.mailFolder(this.shown());
    };
    // Recipients who have an account get access at once, so the shares may have changed.
    this.changes().push(invite());
  }

  protected async toMyTeam(): Promise<void> {
    if (!(await this.backNavigation.leaveFor('/app/home', 'root'))) return;
    this.segments.changeSegment('myTeam');
  }

  protected close(): void {
    void this.closeWith(
      this.voucherShared ? { newFolderUpdate: this.shown() } : { updated: this.accessUpdated },
    );
  }
}
