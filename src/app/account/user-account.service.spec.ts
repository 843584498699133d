import { filter, firstValueFrom } from 'rxjs';
import { beforeEach, describe, expect, it } from 'vitest';
import { accountClient, type AccountClient, login, person, stored } from './testing/account-client';
import type { UserDetails } from './user-details';

let app: AccountClient;
beforeEach(async () => void (app = await accountClient()));

it('remembers the login under the new address after the user has changed it', async () => {
  await app.signIn.login(login);
  app.account.setUser(person('new@b.test') as unknown as UserDetails);
  await expect.poll(async () => (await stored())?.userName).toBe('new@b.test');
  expect([...app.passwords]).toEqual([['new@b.test', 'right']]);
  expect(app.account.currentUser().user?.password).toBe('right');
});

it('keeps the profile when the same user is read again, and reloads the page for another user', async () => {
  await app.signIn.login(login);
  app.account.setUserProfile({ userProfileId: 5 });
  app.account.setProfile({ followers: [] });
  app.account.setUser({ user: { userAccountId: 7, userName: 'a@b.test' } });
  const unchanged = { userProfile: { userProfileId: 5 }, profile: { followers: [] } };
  expect(app.account.currentUser()).toMatchObject(unchanged);
  expect(app.reloadPage).not.toHaveBeenCalled();
  app.account.setUser({ user: { userAccountId: 8, userName: 'b@b.test' } });
  await expect.poll(() => app.reloadPage.mock.calls).toHaveLength(1);
  // It would sign the former user in again.
  expect(await stored()).toBeUndefined();
  expect(app.account.currentUser()).toMatchObject(unchanged);
});

it("ignores the session's last pupil in a class account, but keeps the one who was chosen", () => {
  const read = () =>
    app.account.setUser({
      user: { userAccountId: 9, userName: 'class@b.test', isStudentUser: true },
      userProfile: { userProfileId: 5 },
    });
  read();
  expect(app.account.currentUser().userProfile).toBeUndefined();
  app.account.setUserProfile({ userProfileId: 6 });
  read();
  expect(app.account.currentUser().userProfile).toEqual({ userProfileId: 6 });
});

describe('the shared record', () => {
  const follower = { userAccountId: 9, fullName: 'Ann' };
  const following = () => app.account.currentUser().profile?.following;
  let published: number;

  beforeEach(async () => {
    app.server.on('drills/User.do', { following: [follower, follower], followers: [] });
    await app.signIn.login(login);
    published = 0;
    app.account.loggedInUser.subscribe(() => published++);
  });

  it('loads the profile on demand, and updates whom the user follows', async () => {
    app.account.pushFollower(follower);
    expect(following()).toBeUndefined();
    const follows = app.account.amIFollowing(9).pipe(filter((answer) => answer !== undefined));
    expect(await firstValueFrom(follows)).toBe(true);
    const emitted: unknown[] = [];
    const listener = app.account.getCurrentUserProfile().subscribe((one) => emitted.push(one));
    expect(emitted).toEqual([undefined, app.account.currentUser().profile]);
    expect(following()).toEqual([follower]);
    listener.unsubscribe();
    app.account.pushFollower(follower);
    app.account.pushFollower({ userAccountId: 10 });
    app.account.popFollower(follower);
    expect(following()).toEqual([{ userAccountId: 10 }]);
  });

  it('is published only after a change', () => {
    const { user } = app.account.currentUser();
    app.account.setUserClipId(5);
    if (user) user.clipboardId = '5';
    app.account.setUserClipId(5);
    expect(published).toBe(1);
    app.account.setUserClipId(6);
    expect([published, user?.clipboardId]).toEqual([2, '6']);
    for (const threadId of [5, 5]) app.account.pushWatch(threadId);
    expect([published, app.account.currentUser().watchedThreads]).toEqual([3, [5]]);
  });
});
