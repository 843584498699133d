/*
 * Collects an email address, a name and optionally one voucher group, then asks that person to
 * join the user's team. The fields are signals, and the messages and the state of the submit
 * button are computed from them. Submitting looks the address up first: a match gets a team
 * request, and an address without a match gets an invitation that carries the typed name. After
 * success the team is loaded again and the dialog closes with true; after a failure it stays open
 * with the input intact.
 */
import { Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { EMAIL_PATTERN } from '../../account/email-pattern';
import { nameLength } from '../../account/person-name';
import { injectUser } from '../../account/signed-in';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { focusedField } from '../../core/focus/in-use';
import { sendAndConfirm, notSent } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { DialogFootComponent } from '../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { injectTouch } from '../../ui/screen-width';
import { htmlToText } from '../../ui/texts';
import { ManageMyTeamService } from '../manage-my-team.service';

/** Invites a colleague to the user's team, even if they have no account yet. */
@Component({
  selector: 'add-team-member',
  imports: [DialogFootComponent, BusyTextComponent, ModalBarComponent],
  template: `
    <app-modal-bar heading="Add a teammate" (closed)="close()" />
    <form id="add-teammate" (submit)="addTeammate($event)">
      <label for="teammate-email">Email</label>
      <div class="box">
        <input
          #first
          id="teammate-email"
          type="email"
          name="email"
          autocomplete="off"
          inputmode="email"
          [value]="email()"
          (input)="email.set($any($event.target).value)"
          (blur)="hasLeftEmail.set(true)"
        />
      </div>
      @if (hasLeftEmail() && email() && !isEmail()) {
        <p role="alert">Please enter a valid email address</p>
      } @else if (isOwn()) {
        <p role="alert">This is your own email address</p>
      }
      <label for="teammate-name">Name</label>
      <div class="box">
        <input
          id="teammate-name"
          type="text"
          name="name"
          autocomplete="off"
          [value]="name()"
          (input)="name.set($any($event.target).value)"
        />
      </div>
      @if (nameMessage(); as message) {
        <p role="alert">{{ message }}</p>
      }
      @for (group of groups(); track group.noltVoucherId) {
        <label class="group">
          <input
            type="checkbox"
            [checked]="groupId() === group.noltVoucherId"
            (change)="toggleGroup(group.noltVoucherId)"
          />
          Give this user access to {{ toText(group.title) }}
        </label>
      }
    </form>
    <app-dialog-foot>
      <button
        type="submit"
        form="add-teammate"
        class="wide-button main"
        [disabled]="!isValid() || loading()"
      >
        <app-busy-text [busy]="loading()" doing="Sending">INVITE</app-busy-text>
      </button>
    </app-dialog-foot>
  `,
  styleUrls: ['../../ui/fields/field-box.scss', './add-team-member.component.scss'],
})
export class AddTeamMemberComponent {
  protected readonly toText = htmlToText;
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  protected readonly close = injectClose<true>();
  private readonly team = inject(ManageMyTeamService);
  private readonly toasts = inject(ToastService);
  private readonly user = injectUser();
  private readonly isTouch = injectTouch();
  private readonly first = viewChild.required<ElementRef<HTMLElement>>('first');

  /**
   * Holds the text exactly as typed. Validation and sending each trim it, so spaces around the
   * address neither block the form nor reach the server.
   */
  protected readonly email = signal('');
  protected readonly name = signal('');
  /**
   * Set on the first blur and not reset, so the address isn't called invalid while it is first
   * being typed, but later edits are judged at once.
   */
  protected readonly hasLeftEmail = signal(false);
  protected readonly loading = signal(false);
  protected readonly groupId = signal<number | undefined>(undefined);
  /**
   * Offers just the groups in which the user is voucherAdmin. Without such a group the list is
   * empty and the form shows no checkboxes.
   */
  protected readonly groups = computed(() =>
    (this.user().voucherGroups ?? []).filter(({ voucherAdmin }) => voucherAdmin),
  );
  protected readonly isEmail = computed(() => EMAIL_PATTERN.test(this.email().trim()));
  protected readonly isOwn = computed(
    () => this.email().trim().toLowerCase() === this.user().user?.email?.toLowerCase(),
  );
  /**
   * Returns the message to show, or an empty string if there is nothing to complain about. A blank
   * name gives no message, which is why isValid tests for it separately. The upper limit counts
   * the trimmed characters, so 50 pass and 51 don't, while the lower limit goes by nameLength.
   */
  protected readonly nameMessage = computed(() => {
    const name = this.name().trim();
    if (name.length > 50) return 'Name cant be longer than 50 characters';
    return name && nameLength(name) < 3 ? 'Name must be longer than 2 characters' : '';
  });
  protected readonly isValid = computed(
    () => this.isEmail() && !this.isOwn() && !!this.name().trim() && !this.nameMessage(),
  );

  /**
   * Ionic calls this once the opening transition has ended. Focus is left alone on touch devices,
   * where it could bring up the on-screen keyboard, and when a field is already in use.
   */
  ionViewDidEnter(): void {
    if (!this.isTouch() && !focusedField()) this.first().nativeElement.focus();
  }

  /**
   * Makes the checkboxes behave as a single optional choice: ticking 7 and then 9 leaves 9, and
   * clicking 9 again leaves undefined, meaning no group.
   */
  protected toggleGroup(id: number | undefined): void {
    this.groupId.update((chosen) => (chosen === id ? undefined : id));
  }

  protected async addTeammate(event: Event): Promise<void> {
    // Without this the browser would submit the form itself and load a new page.
    event.preventDefault();
    if (!this.isValid() || this.loading()) return;
    this.loading.set(true);
    try {
      await this.send();
    } catch (error) {
      const refused = 'There was an error seding your invite';
      // Awaited inside the catch, so loading stays true until say has finished. The finally block
      // still runs after the return below and makes the form usable again.
      await this.alerts.say(...notSent(error, refused, 'Invite Failed'));
      return;
    } finally {
      this.loading.set(false);
    }
    void this.toasts.presentToast(
      'This teammate will be added to your team when they accept your request',
      'Invite Sent',
    );
    // Reached after success only. The value true lets the opener tell a sent invitation from a
    // dialog that was dismissed.
    await this.close(true);
  }

  /** Sends a request to people who have an account, and an e-mail to all others. */
  private async send(): Promise<void> {
    const sender = this.user().user;
    // Thrown errors end up in the catch block of addTeammate, which keeps the dialog open.
    if (!sender) throw new Error('Nobody is signed in.');
    const email = this.email().trim();
    const known = await firstValueFrom(
      this.api.getKv<{ rid: number }[]>('drills/SearchUsersForMyTeam.do', {
        'userName[0]': email,
        forward: 'ajax',
      }),
    );
    // A reply that isn't an array must not pass for "no account found", or someone who has an
    // account could be sent the invitation meant for newcomers.
    if (!Array.isArray(known)) throw new Error('It is not known who has an account.');
    // An empty array means that nobody matched. Otherwise the first match is used and the typed
    // name plays no part in the request.
    const request = known.length
      ? this.team.addToMyTeam(known[0].rid, this.groupId())
      : this.team.inviteToMyTeam(this.name().trim(), email, sender, this.groupId());
    await sendAndConfirm(request, { read: () => true });
    // Runs only once the request has been confirmed, as a failure above throws first. It isn't
    // awaited, so the dialog needn't wait for the new list.
    this.team.getMyTeam(sender.userAccountId);
  }
}
