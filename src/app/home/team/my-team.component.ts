/*
 * Shows the user's team and the coaches they follow, and lets them remove teammates, resend
 * invitations, unfollow and copy the team's addresses. The profile is loaded on creation and
 * stored in the shared account, from which the followed coaches are computed; the team comes from
 * a stream in the team service. Changes to a teammate pass through one helper that allows a single
 * busy row and loads the team again afterwards. Successful changes to the team are remembered
 * until the dialog closes, when the opener is told to update.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { FollowService } from '../../account/follow.service';
import { injectUser } from '../../account/signed-in';
import type { TeamMember } from '../../account/team';
import { UserAccountService } from '../../account/user-account.service';
import { UserProfileService } from '../../account/user-profile.service';
import { uniqueBy } from '../../account/user-record';
import { AlertService } from '../../core/alert.service';
import { writeClipboard } from '../../core/device/clipboard';
import { sendAndConfirm, notSent, failureMessage } from '../../core/http/send-and-confirm';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ToastService } from '../../core/toast.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { TabDirective } from '../../ui/directives/tab.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { anchorAt } from '../../ui/modal/anchor';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { closeByKey } from '../../ui/modal/own-overlay';
import { injectClose } from '../../ui/modal/own-overlay';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import { TopCoachesComponent } from '../activity/top-coaches.component';
import { ManageMyTeamService } from '../manage-my-team.service';
import { TeamDialogsService } from './team-dialogs.service';

/** How long messages are shown, in ms. */
const REMOVED = 5000;
const RESENT = 3000;

/**
 * Teammates, invitations and followed coaches. Requests to join the team open whenever the dialog
 * appears.
 */
@Component({
  selector: 'app-my-team',
  imports: [
    IconComponent,
    IonContent,
    ModalBarComponent,
    NgTemplateOutlet,
    PageMessageComponent,
    ProfileThumbComponent,
    TabDirective,
    TopCoachesComponent,
    TranslatePipe,
  ],
  templateUrl: './my-team.component.html',
  styleUrls: ['../../ui/choices.scss', './my-team.component.scss'],
  host: { '(document:ionModalDidPresent)': 'greet($event)' },
})
export class MyTeamComponent {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  protected readonly dialogs = inject(TeamDialogsService);
  private readonly follows = inject(FollowService);
  private readonly closeWith = injectClose<{ updateAll: true } | undefined>();
  private readonly prompts = inject(PromptScheduler);
  /**
   * Used to find out whether a presented modal is the one that contains this component.
   */
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly nav = inject(NavWithParamsService);
  private readonly overlays = inject(OverlayService);
  private readonly profiles = inject(UserProfileService);
  private readonly team = inject(ManageMyTeamService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  private readonly user = injectUser();
  /**
   * requireSync makes toSignal throw unless myTeam emits at once on subscription; in return the
   * signal has a value from the first rendering on.
   */
  protected readonly myTeam = toSignal(this.team.myTeam, { requireSync: true });
  /** The record is edited in place and emitted again. */
  protected readonly profile = computed(() => this.user().profile, { equal: () => false });
  protected readonly hasFailed = signal(false);
  /**
   * Number() brings the ids to one type, so that "12" and 12 give the same key. Without a profile
   * the list is empty.
   */
  protected readonly following = computed(() =>
    uniqueBy(this.profile()?.following ?? [], ({ userAccountId }) => Number(userAccountId)),
  );
  protected readonly tab = signal<'teammates' | 'following'>('teammates');
  /** The member or coach whose row is busy. */
  protected readonly busy = signal<unknown>(undefined);
  /**
   * Becomes true after a successful removal, resend or answered request and is never set back, so
   * one change is enough for the opener to be told on closing.
   */
  private hasChanged = false;

  /** Absent for pupils, who can't answer requests. */
  private readonly title = viewChild<ElementRef<HTMLElement>>('title');

  constructor() {
    // Closing by key goes through the same method as the other ways that call close, so the result
    // with updateAll isn't lost.
    closeByKey(() => this.close());
    void this.loadProfile();
  }

  /**
   * Also usable for another try, since it clears the earlier failure before it asks again. Without
   * a signed-in user it does nothing and reports no failure.
   */
  protected async loadProfile(): Promise<void> {
    const id = this.user().user?.userAccountId;
    if (!id) return;
    this.hasFailed.set(false);
    try {
      const profile = await firstValueFrom(this.profiles.getUserProfile(id));
      // An empty reply counts as a failure and is handled by the catch block below.
      if (!profile) throw new Error('The server has sent no profile.');
      // Another user may have signed in while the request was running. The id is compared again so
      // that one person's profile isn't stored for another.
      if (this.user().user?.userAccountId === id) this.account.setProfile(profile);
    } catch {
      this.hasFailed.set(true);
    }
  }

  /** The event also comes from dialogs that open over this one. */
  protected greet({ target }: Event): void {
    const title = this.title()?.nativeElement;
    // The event is heard on the whole document, and its target is the modal that was presented.
    // Only a modal that contains this component's element counts.
    const isHere = (target as Element).contains(this.host);
    if (!isHere || !title || !this.myTeam()?.unconfirmedTeam?.length) return;
    void this.prompts.show(() => this.openRequests(title), 'my-team-modal');
  }

  protected async openRequests(title: HTMLElement): Promise<void> {
    // The component's code is loaded on first use; later calls get the same module again.
    const { MyTeamRequestsComponent } = await import('./my-team-requests.component');
    const htmlAttributes = { 'aria-label': 'Team requests' };
    const dialog = { component: MyTeamRequestsComponent, cssClass: 'my-team-pop', htmlAttributes };
    const { data } = await this.overlays.open<{ updateTeam?: boolean }>(dialog, anchorAt(title));
    // Keeps an earlier true: if a teammate was removed and the popover is then dismissed without
    // an answer, the result is still true.
    this.hasChanged ||= !!data?.updateTeam;
  }

  protected close(): void {
    // An undefined result tells the opener that nothing needs updating.
    void this.closeWith(this.hasChanged ? { updateAll: true } : undefined);
  }

  /**
   * A missing or empty type falls back to the key "involvementType.0".
   */
  protected roleOf({ involvementType }: Person): string {
    return this.texts.instant(`involvementType.${involvementType || '0'}`);
  }

  protected viewCoach(user: Person): void {
    this.nav.doNav({ profile: user.userAccountId }, { user });
  }

  protected async remove(member: TeamMember): Promise<void> {
    const question = `Are you sure you want to remove ${member.userAccount.fullName || 'this person'} from your team?`;
    if (!(await this.alerts.confirm(question, 'Remove Teammate', 'Yes'))) return;
    // Read after the confirmation, because the user may have signed out while the question was
    // open.
    const me = this.user().user;
    if (!me) return;
    await this.change(member, async () => {
      const { fullName } = member.userAccount;
      try {
        await this.team.removeFromTeam(me, member);
        // Set after the service call has succeeded, so a failed removal doesn't make the opener
        // update.
        this.hasChanged = true;
        void this.toasts.presentSuccess(`${fullName} has been removed from My Team`, REMOVED);
      } catch (error) {
        const refused = 'There was an error removing your teammate, please try again.';
        void this.alerts.say(failureMessage(error, refused, 'your teammate was removed'));
      }
    });
  }

  /**
   * Chooses the kind of invitation by roleId: with -1 the name and email are sent again, and with
   * any other value, say 42, addToMyTeam(42) is called. No voucher group is passed in either case.
   */
  protected async resend(member: TeamMember): Promise<void> {
    const me = this.user().user;
    if (!me) return;
    const { fullName = '', email = '' } = member.userAccount;
    const request =
      member.roleId === -1
        ? this.team.inviteToMyTeam(fullName, email, me)
        : this.team.addToMyTeam(member.roleId);
    await this.change(member, async () => {
      try {
        await sendAndConfirm(request, { read: () => true });
        this.hasChanged = true;
        const text = 'My Team invitation has been resent';
        void this.toasts.presentToast(text, 'Invite Sent', undefined, RESENT);
      } catch (error) {
        const refused = 'Your invitation was not sent, please try again.';
        void this.alerts.say(...notSent(error, refused, 'Invite Failed'));
      }
    });
  }

  /**
   * Does nothing while another row is busy. Loads the team again afterwards, even after a failure.
   */
  private async change(member: TeamMember, action: () => Promise<void>): Promise<void> {
    // The action has to handle its own errors, as the two callers do. If it rejected, the lines
    // after it would be skipped, the row would stay busy and every later change would be ignored.
    if (this.busy()) return;
    this.busy.set(member);
    await action();
    this.busy.set(undefined);
    // The id is read after the action, so the team is loaded for whoever is signed in by then, or
    // not at all if nobody is.
    const id = this.user().user?.userAccountId;
    if (id) this.team.getMyTeam(id);
  }

  protected async copyEmailList(): Promise<void> {
    // Takes confirmed teammates only; people who haven't been accepted yet are left out.
    const addresses = (this.myTeam()?.confirmedTeam ?? []).map(
      ({ userAccount }) => userAccount.email,
    );
    // Turns success and failure into a boolean, so a refused clipboard leads to a message instead
    // of an unhandled rejection.
    const isCopied = await writeClipboard(addresses.join(',')).then(
      () => true,
      () => false,
    );
    if (isCopied) void this.toasts.presentSuccess('Copied email list to clipboard!');
    else void this.toasts.presentToast('The list could not be copied');
  }

  protected async unfollow(user: Person): Promise<void> {
    // Shares the busy state with the teammate rows, so unfollowing and changing the team can't
    // overlap.
    if (this.busy()) return;
    this.busy.set(user);
    await firstValueFrom(this.follows.toggleFollowing(user, true));
    this.busy.set(undefined);
  }
}
