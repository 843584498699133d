/*
 * Lists the people who wait to join the user's team and lets the user accept or decline them one
 * at a time. Both buttons lead to one shared method, declining after a confirmation. That method
 * marks the row as busy, calls the team service, asks for the team to be loaded again and closes
 * the list with a flag that tells the opener about the change. If the call fails, a toast appears
 * and the list stays open for another try.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { SignInService } from '../../account/sign-in.service';
import { injectUser } from '../../account/signed-in';
import type { TeamMember } from '../../account/team';
import { AlertService } from '../../core/alert.service';
import { failureMessage } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { ManageMyTeamService } from '../manage-my-team.service';

/** Requests to join the user's team. The list closes after the first answer. */
@Component({
  selector: 'app-my-team-requests',
  imports: [IconComponent, IonSpinner, ProfileThumbComponent, TranslatePipe],
  template: `
    @let requests = myTeam()?.unconfirmedTeam ?? [];
    <h2>Requests</h2>
    <p>You have {{ requests.length }} new team requests</p>
    @for (member of requests; track member.roleId) {
      <div class="row">
        <app-profile-thumb [user]="member.userAccount" [imageSize]="80" />
        <span>
          <strong translate="no">{{ member.userAccount.fullName }}</strong>
          <small>{{
            'involvementType.' + (member.userAccount.involvementType || '0') | translate
          }}</small>
        </span>
        <button
          type="button"
          class="yes"
          [attr.aria-label]="busy() === member ? null : 'Accept ' + member.userAccount.fullName"
          [disabled]="!!busy()"
          (click)="acceptRequest(member)"
        >
          @if (busy() === member) {
            <ion-spinner name="dots" aria-label="Answering" />
          } @else {
            Accept
          }
        </button>
        <button
          type="button"
          class="bare-button no"
          [attr.aria-label]="'Decline ' + member.userAccount.fullName"
          [disabled]="!!busy()"
          (click)="removeRequest(member)"
        >
          <app-icon name="far-trash-alt" />
        </button>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: var(--space-4);
    }

    h2 {
      font-size: var(--text-m);
    }

    .row {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      padding-top: var(--space-3);
      gap: var(--space-2);
    }

    app-profile-thumb {
      width: 48px;
      height: 48px;
      flex: none;
    }

    span {
      display: flex;
      min-width: 0;
      flex: 1 0 calc(100% - 48px - var(--space-2));
      flex-direction: column;
      overflow-wrap: anywhere;
    }

    small {
      color: var(--ink-quiet);
    }

    .yes {
      min-width: 84px;
      padding: 0 var(--space-3);
      margin-left: calc(48px + var(--space-2));
      min-height: var(--target);
      border-radius: var(--pill);
      background: var(--good-text);
      color: var(--ink-inverse);
      font-weight: 700;
    }

    .no {
      color: var(--bad);
    }

    ::ng-deep ion-popover.my-team-pop {
      --width: min(360px, calc(100vw - 2 * var(--space-4)));
    }
  `,
})
export class MyTeamRequestsComponent {
  private readonly alerts = inject(AlertService);
  /**
   * The result is sent after a successful answer only. The opener reads updateTeam to learn that
   * the team has changed.
   */
  private readonly close = injectClose<{ updateTeam: true }>();
  private readonly signIn = inject(SignInService);
  private readonly team = inject(ManageMyTeamService);
  private readonly toasts = inject(ToastService);
  private readonly user = injectUser();
  /**
   * With requireSync the signal has a value from the start, but toSignal throws if the stream
   * doesn't emit at once on subscription. myTeam must therefore keep a current value, which may
   * itself be empty; the template then falls back to an empty list.
   */
  protected readonly myTeam = toSignal(this.team.myTeam, { requireSync: true });
  /** The member whose request is being answered. */
  protected readonly busy = signal<TeamMember | undefined>(undefined);

  /**
   * Accepting needs no confirmation, unlike declining.
   */
  protected async acceptRequest(member: TeamMember): Promise<void> {
    await this.answer(member, 'acceptToTeam');
  }

  protected async removeRequest(member: TeamMember): Promise<void> {
    const question = `Are you sure you want to remove the request from ${member.userAccount.fullName || 'this person'}?`;
    // Asked before the row becomes busy, so answering "no" leaves nothing to undo.
    if (await this.alerts.confirm(question, 'Remove Teammate', 'Yes')) {
      await this.answer(member, 'removeFromTeam');
    }
  }

  /**
   * The action is the name of the service method to call, which lets both answers share the busy
   * state, the reload and the error handling. Failures are caught here, so callers don't get a
   * rejected promise from the service call.
   */
  private async answer(
    member: TeamMember,
    action: 'acceptToTeam' | 'removeFromTeam',
  ): Promise<void> {
    const me = this.user().user;
    // A second answer is dropped while one is under way. The buttons are disabled then as well,
    // but a confirmation can finish later than the click that opened it, so the state is tested
    // again here.
    if (!me || this.busy()) return;
    // The template compares this with each member by identity: the matching row shows the spinner,
    // and the buttons of every row are disabled.
    this.busy.set(member);
    try {
      // Must succeed before anything below runs; a rejection skips the reload and the closing and
      // goes straight to the catch block.
      await this.team[action](me, member);
      this.team.getMyTeam(me.userAccountId);
      // Accepting a request may also give access to a club.
      if (action === 'acceptToTeam') void this.signIn.getUserProperties(false, false);
      // Not awaited, so busy is cleared below without waiting for the popover to finish closing.
      void this.close({ updateTeam: true });
    } catch (error) {
      const refused = 'Your team was not changed, please try again.';
      // The list remains open after a failure, and the cleared busy state lets the user answer
      // again.
      void this.toasts.presentToast(failureMessage(error, refused, 'your team was changed'));
    } finally {
      this.busy.set(undefined);
    }
  }
}
