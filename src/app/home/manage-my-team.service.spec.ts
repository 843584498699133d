/*
 * Checks that a removed member disappears from the shared team once the server has answered.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import type { MyTeam } from '../account/team';
import type { UserAccount } from '../account/user-details';
import { ApiService } from '../core/api.service';
import { ManageMyTeamService } from './manage-my-team.service';

it('takes a member out of the team as soon as the server has confirmed it', async () => {
  // The role ids 5 and 6 stand for the two members in the lists below.
  const [ann, ben] = [5, 6].map((roleId) => ({ roleId, userAccount: { userAccountId: roleId } }));
  const team = new Subject<{ team: MyTeam }>();
  const answer = new Subject<string>();
  const api = { getKv: () => team, getKvText: () => answer };
  TestBed.configureTestingModule({ providers: [{ provide: ApiService, useValue: api }] });
  const service = TestBed.inject(ManageMyTeamService);
  const shown: (number[] | undefined)[] = [];
  service.myTeam.subscribe((one) => shown.push(one?.confirmedTeam?.map(({ roleId }) => roleId)));
  service.getMyTeam(1);
  // The team is sent only this once, so the last list must come from the service's own edited copy
  // and not from a second load.
  team.next({ team: { confirmedTeam: [ann, ben] } });
  const removal = service.removeFromTeam({ roleId: 1 } as UserAccount, ann);
  answer.next('success');
  await removal;
  // The leading undefined is the value that the stream holds before the first load.
  expect(shown).toEqual([undefined, [5, 6], [6]]);
});
