import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { FollowService } from './follow.service';
import { accountClient, type AccountClient, login } from './testing/account-client';

const ann = { userAccountId: 9, fullName: 'Ann' };
let app: AccountClient;
let isFollowed: boolean;

beforeEach(async () => {
  isFollowed = false;
  app = await accountClient();
  app.server.answer('drills/User.do', () => ({ body: { following: isFollowed ? [ann] : [] } }));
  await app.signIn.login(login);
  app.account.setProfile({ following: [] });
});

const follow = () => firstValueFrom(TestBed.inject(FollowService).toggleFollowing(ann, false));
const following = () => app.account.currentUser().profile?.following;

it('updates the list of followed people even if the answer was lost', async () => {
  app.server.answer('FollowUser.do', () => {
    isFollowed = true;
    return { status: 0 };
  });
  expect(await follow()).toBe(true);
  expect(following()).toEqual([ann]);
});
