/*
 * Collects recipients, a message and, for a folder, an access level, and sends them as one mail.
 * On opening, a plan gets a public link or has its existing one checked. Typed text narrows the
 * suggestions from the user's team, and a chosen suggestion or a typed address moves into the
 * recipient list. Sending first takes in an address still in the field, stops if an entry is
 * unusable, and closes the dialog after success. A failure leaves the form as it was, so that the
 * user can try again.
 */
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TranslatePipe } from '@ngx-translate/core';
import type { TeamMember } from '../../account/team';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { notSent } from '../../core/http/send-and-confirm';
import type { SessionFolder } from '../../folders/session-folder';
import { ManageMyTeamService } from '../../home/manage-my-team.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { RowKeysDirective } from '../../ui/directives/row-keys.directive';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { DialogFootComponent } from '../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { askBeforeLoss, injectClose } from '../../ui/modal/own-overlay';
import { NoticeService } from '../../ui/notice.service';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import type { PlanSummary } from '../published-plan';
import { SharedCommentsService } from '../shared-comments.service';
import { PublishService } from './publish.service';
import { matching, recipientOf, recipientsFrom, type ShareRecipient } from './recipients';
import { type Shared, ShareByMailService } from './share-by-mail.service';

type Access = 'canView' | 'canContribute' | 'canEdit';

const NOTICE_MS = 3000;
const REFUSED =
  'There was an error sharing your folder, please try again. If the problem persists please contact the Kestrova team.';

/** Sends a plan or a folder by e-mail to colleagues and to any other address. */
@Component({
  selector: 'app-mail-my-team',
  imports: [
    DialogFootComponent,
    IconComponent,
    IonSelect,
    IonSelectOption,
    BusyTextComponent,
    ModalBarComponent,
    ProfileThumbComponent,
    RowKeysDirective,
    SanitiseTextPipe,
    SessionThumbComponent,
    TranslatePipe,
  ],
  templateUrl: './mail-my-team.component.html',
  styleUrls: ['./share-dialog.scss', './mail-my-team.component.scss'],
})
export class MailMyTeamComponent implements OnInit {
  readonly currentSession = input<PlanSummary>();
  /** Whether to share `folder` instead of a plan. */
  readonly forFolder = input(false);
  readonly folder = input<SessionFolder>();

  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly comments = inject(SharedCommentsService);
  private readonly mailing = inject(ShareByMailService);
  protected readonly close = injectClose<'sent'>();
  private readonly notices = inject(NoticeService);
  private readonly publishing = inject(PublishService);

  /**
   * Undefined until the team has loaded; the lists below are empty until then. Without a signed-in
   * user, the id is -1.
   */
  private readonly team = toSignal(
    inject(ManageMyTeamService)
      .getMyTeam(this.account.currentUser().user?.userAccountId ?? -1)
      .pipe(takeUntilDestroyed()),
  );
  private readonly confirmed = computed(() => this.team()?.confirmedTeam ?? []);
  /** Invited colleagues who have not accepted yet, except those whose address is hidden. */
  private readonly pending = computed(() =>
    (this.team()?.pendingInvites ?? []).filter(({ userAccount }) => userAccount.email),
  );

  protected readonly email = signal('');
  protected readonly message = signal('');
  /**
   * Goes out with a folder; `shared()` leaves it out for a plan.
   */
  protected readonly access = signal<Access>('canView');
  /** Newest first. */
  protected readonly recipients = signal<ShareRecipient[]>([]);
  /** Typed texts that are not e-mail addresses. */
  protected readonly unusable = computed(() =>
    this.recipients()
      .filter(({ type }) => type === 'fake')
      .map(({ email }) => `“${email}”`)
      .join(', '),
  );
  /** Whether the field holds more than a part of a name. */
  protected readonly hasAddress = computed(() => this.email().includes('@'));
  protected readonly busy = signal(false);
  /** Whether the plan's public link has a pass code, which the mail doesn't contain. */
  protected readonly hasPassCode = signal(false);
  protected readonly suggestions = computed(() => [
    { list: 'myteam' as const, members: matching(this.confirmed(), this.email()) },
    { list: 'pending' as const, members: matching(this.pending(), this.email()) },
  ]);
  /**
   * The suggestions as recipients in one list, confirmed colleagues before pending ones.
   * `addToList` also uses it to interpret typed text.
   */
  private readonly suggested = computed(() =>
    this.suggestions().flatMap(({ list, members }) => members.map((one) => recipientOf(one, list))),
  );
  /** What screen readers say about the suggestions. */
  protected readonly suggestionCount = computed(() => {
    const count = this.suggested().length;
    return count ? `${count} ${count === 1 ? 'suggestion' : 'suggestions'}` : '';
  });
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly people = viewChild.required<ElementRef<HTMLElement>>('people');

  constructor() {
    // There is something to lose once a recipient, an address or a message has been entered, but
    // spaces don't count. `send()` closes with this same "sent" while the form is still filled.
    askBeforeLoss(
      () =>
        !this.busy() &&
        !!(this.recipients().length || this.email().trim() || this.message().trim()),
      'sent',
    );
  }

  /** Makes the plan public, so that its recipients can open it. An existing link keeps its pass code. */
  async ngOnInit(): Promise<void> {
    // Inputs are not set yet in the constructor, so this has to wait until here. A folder needs no
    // public link from this dialog.
    const plan = this.forFolder() ? undefined : this.currentSession();
    if (!plan) return;
    const { publishId, sessionEntityId: id } = plan;
    const asking = publishId ? this.publishing.check(id) : this.publishing.publish(id);
    // A failure here is swallowed: the dialog stays usable and `hasPassCode` stays false.
    const link = await asking.catch(() => undefined);
    this.hasPassCode.set(!!link?.passCode);
  }

  protected enterList(event: Event): void {
    const first = this.people().nativeElement.querySelector('button');
    // Without suggestions, the key keeps its usual effect in the field.
    if (!first) return;
    event.preventDefault();
    first.focus();
  }

  /** Returns to the field from the first suggestion. */
  protected leaveList(event: Event): void {
    // On any button but the first, the event is left alone.
    if (event.currentTarget !== this.people().nativeElement.querySelector('button')) return;
    event.preventDefault();
    this.field().nativeElement.focus();
  }

  /**
   * Adds the given colleague or, without one, whatever can be made of the typed text. If that
   * yields nothing, the text stays in the field.
   */
  protected addToList(member?: TeamMember, list: 'myteam' | 'pending' = 'myteam'): void {
    const added = member
      ? [recipientOf(member, list)]
      : recipientsFrom(this.email(), this.confirmed(), this.suggested());
    if (!added.length) return;
    this.email.set('');
    // Adding an address again moves it to the front instead of listing it twice. With a and b in
    // the list, adding b and c gives c, b, a. Addresses are compared exactly, including upper and
    // lower case.
    this.recipients.update((all) => [
      ...added.reverse(),
      ...all.filter(({ email }) => !added.some((one) => one.email === email)),
    ]);
    this.field().nativeElement.focus();
  }

  protected removeEmail(index: number): void {
    this.recipients.update((all) => all.filter((_, at) => at !== index));
  }

  /**
   * Sends one mail, even after a double tap. The form keeps its content until the server has sent
   * it.
   */
  protected async send(): Promise<void> {
    const shared = this.shared();
    if (this.busy() || !shared) return;
    // Add an address that was typed without pressing "Add". Ignore a name that was typed but not
    // chosen.
    if (this.hasAddress()) this.addToList();
    // Checked after the typed address was added, so that this one is covered as well. A single
    // unusable entry holds back the whole mail until it is removed.
    if (this.unusable()) {
      this.field().nativeElement.focus();
      return;
    }
    // Set before the first `await`, so a second tap finds it set and returns.
    this.busy.set(true);
    try {
      // The team may not have loaded yet; an empty object stands in for it.
      await this.mailing.share(shared, this.recipients(), this.message(), this.team() ?? {});
    } catch (error) {
      await this.alerts.say(...notSent(error, REFUSED, 'Error Sharing Folder'), 'Ok');
      // Skips the notice and the closing below. `finally` still runs, so the user can send again.
      return;
    } finally {
      this.busy.set(false);
    }
    const notice = this.forFolder() ? 'Folder Shared' : 'Session Shared';
    this.notices.show('fas-envelope', notice, NOTICE_MS);
    // A folder has no `sessionEntityId` here. For a plan, its conversations are loaded again, so
    // that a view that shows them is up to date.
    if ('sessionEntityId' in shared) this.comments.getCommentsGetFresh(shared.sessionEntityId);
    void this.close('sent');
  }

  /**
   * Returns what to share, or undefined if the matching input is missing, in which case `send()`
   * does nothing. `forFolder` decides, even if a plan is set as well.
   */
  private shared(): Shared | undefined {
    const folder = this.folder();
    if (this.forFolder()) {
      return folder && { sessionFolderId: folder.sessionFolderId, access: this.access() };
    }
    const plan = this.currentSession();
    return plan && { sessionEntityId: plan.sessionEntityId };
  }
}
