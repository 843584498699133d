/*
 * Holds the user's team in one subject and sends the requests that change it. `getMyTeam` fills
 * the subject, and `removeFromTeam` edits the held copy after confirmation, so that subscribers
 * see the result without another load. Removing and accepting share `change`, which supplies a
 * check that reads the team afresh. The other requests, and accepting too, leave the subject
 * alone, so the team has to be loaded again for `myTeam` to show their effect.
 */
import { inject, Service, signal } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable, take } from 'rxjs';
import { type MyTeam, readMyTeam, type TeamMember } from '../account/team';
import type { UserAccount } from '../account/user-details';
import { ApiService } from '../core/api.service';
import { sendAndConfirm } from '../core/http/send-and-confirm';
import { OfflineService } from '../core/offline.service';
import type { Person } from '../core/records/person';
import { SETTINGS } from '../core/settings';

/** Loads and changes the user's team. `myTeam` emits it to all pages after each request. */
@Service()
export class ManageMyTeamService {
  private readonly api = inject(ApiService);
  private readonly offline = inject(OfflineService);
  private readonly publicSite = inject(SETTINGS).publicSite;
  /**
   * Keeps the last team for late subscribers. A failed load does not clear it.
   */
  private readonly myTeamSubject = new BehaviorSubject<MyTeam | undefined>(undefined);
  readonly myTeam = this.myTeamSubject.asObservable();
  private readonly failed = signal(false);
  /** Whether the last request for the team failed. */
  readonly hasFailed = this.failed.asReadonly();

  /** If this fails, it is tried again when the device is back online. */
  getMyTeam(userAccountId: number): Observable<MyTeam | undefined> {
    this.failed.set(false);
    readMyTeam(this.api, userAccountId).subscribe({
      next: (team) => {
        // A reply without a team leaves the last known one in place.
        if (team) this.myTeamSubject.next(team);
      },
      error: () => {
        this.failed.set(true);
        // Taking one event gives one retry per failure. If the retry fails as well, it registers
        // itself for the next reconnection.
        this.offline.reconnected.pipe(take(1)).subscribe(() => this.getMyTeam(userAccountId));
      },
    });
    // This is the shared stream and not the reply to this request: it first emits the last known
    // team, or undefined before any load.
    return this.myTeam;
  }

  /** Removes a teammate, or declines a request. Rejects unless the server has done so. */
  async removeFromTeam(me: UserAccount, member: TeamMember): Promise<void> {
    // The order of the ids differs between the two methods: here the user's id is the `creatorId`,
    // while `acceptToTeam` sends the other person's as such.
    const request = this.update(me.roleId, member.roleId, 'remove');
    // The member must be in none of the three lists, which covers a removed teammate and a
    // declined request alike. A rejection leaves this method here, so the held team stays
    // unchanged.
    await this.change(me, request, (team) => !everybodyIn(team).some(isSame(member)));
    // Read only after the wait, because a load may have replaced the team in the meantime and an
    // earlier copy would undo that.
    const team = this.myTeamSubject.value;
    // A list that is missing stays undefined instead of becoming empty.
    const others = (members?: TeamMember[]) => members?.filter((one) => !isSame(member)(one));
    if (!team) return;
    const [confirmedTeam, unconfirmedTeam] = [team.confirmedTeam, team.unconfirmedTeam].map(others);
    this.myTeamSubject.next({ ...team, confirmedTeam, unconfirmedTeam });
  }

  /** Accepts a request. Rejects unless the server has done so. */
  acceptToTeam(me: UserAccount, member: TeamMember): Promise<true> {
    const request = this.update(member.roleId, me.roleId, 'add');
    // Being listed as unconfirmed is not enough here, as that is also the state before acceptance.
    return this.change(me, request, (team) => !!team.confirmedTeam?.some(isSame(member)));
  }

  private change(
    { userAccountId }: UserAccount,
    request: Observable<string>,
    isDone: (team: MyTeam) => boolean,
  ): Promise<true> {
    const find = async () => {
      const team = await firstValueFrom(readMyTeam(this.api, userAccountId));
      // Without a team there is nothing to judge by. Treating it as an empty one would make any
      // removal look done.
      if (!team) throw new Error('The server tells of no team.');
      return isDone(team);
    };
    return sendAndConfirm(request, { read: () => true, find });
  }

  private update(
    creatorId: number | undefined,
    roleId: number | undefined,
    update: 'add' | 'remove',
  ): Observable<string> {
    const query = { creatorId, roleId, update };
    return this.api.getKvText('drills/UpdateRoleLinks.do', query);
  }

  unfollow({ userAccountId }: Person): Observable<string> {
    const query = { postingId: userAccountId };
    return this.api.getKvText('drills/UnfollowUser.do', query);
  }

  addToMyTeam(roleId: number, groupId?: number): Observable<string> {
    // Turns a group id of 0 into undefined too, so that it is not sent as a real group.
    const noltVoucherId = groupId || undefined;
    const query = { roleId, forward: 'json', sport: 'Sport', noltVoucherId };
    return this.api.getKvText('drills/AddMemberToMyTeam.do', query);
  }

  /**
   * Addresses the person by e-mail, whereas `addToMyTeam` needs a role id.
   */
  inviteToMyTeam(
    name: string,
    email: string,
    sender: UserAccount,
    groupId?: number,
  ): Observable<string> {
    return this.api.getKvText('drills/InviteMemberToMyTeam.do', {
      receiversName: name,
      s: 'Sport',
      sport: 'Sport',
      sendername: sender.fullName ?? '',
      sender: sender.email ?? '',
      receiver: email,
      subject: `Join ${sender.fullName}'s Team`,
      reference: this.publicSite,
      title: 'Kestrova - Sports Coaching Made Easy',
      message:
        'I have been using Kestrova and want to share my sessions, questions and ideas with you!',
      noltVoucherId: groupId || undefined,
    });
  }
}

/**
 * The defaults let a team that lacks a list be searched as if that list were empty. `isSame` below
 * compares ids as numbers, and two entries with the id 0 match only if their e-mail addresses do.
 */
const everybodyIn = ({ confirmedTeam = [], unconfirmedTeam = [], pendingInvites = [] }: MyTeam) => [
  ...confirmedTeam,
  ...unconfirmedTeam,
  ...pendingInvites,
];

/** People without an account have no role id, only an e-mail address. */
const isSame =
  ({ roleId, userAccount }: TeamMember) =>
  (one: TeamMember): boolean =>
    Number(one.roleId) === Number(roleId) &&
    (Number(roleId) > 0 || one.userAccount.email === userAccount.email);
