/*
 * Tests how a lost session, played by status 666, is renewed against a fake server. Each test gets
 * a new client with a known user, lets requests fail with that status, and then checks the logins
 * sent or who is still signed in.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { PasswordPromptService } from './password-prompt.service';
import {
  accountClient,
  type AccountClient,
  login,
  person,
  stored,
  USER_PAGE,
} from './testing/account-client';

let app: AccountClient;
beforeEach(async () => void (app = await accountClient()));

const signedInAs = () => app.account.currentUser().user?.userName;

it('renews a lost session with one login, however many requests lost it', async () => {
  await app.signIn.login(login);
  // Includes the login just made, so that only the renewal adds to the count below.
  const before = app.server.asked('Login.do').length;
  let renewed = false;
  app.server
    .answer('drills/list', () => (renewed ? { body: '[1]' } : { status: 666 }))
    .answer('Login.do', () => {
      renewed = true;
      return { body: person('a@b.test') };
    });
  // Both requests start in the same turn. They get 666 until the answer to Login.do sets renewed,
  // so two results of [1] show that both were sent again.
  const lists = ['drills/listA.do', 'drills/listB.do'].map(
    (path) =>
      new Promise((resolve, reject) =>
        app.api.getKv(path).subscribe({ next: resolve, error: reject }),
      ),
  );
  expect(await Promise.all(lists)).toEqual([[1], [1]]);
  expect(app.server.asked('Login.do')).toHaveLength(before + 1);
  expect(app.server.asked('LogoutAction.do')).toHaveLength(1);
});

it.each([
  { trouble: 'is out of reach', status: 0, user: 'stays' },
  { trouble: 'restarts', status: 503, user: 'stays' },
  { trouble: "is hidden by a hotel's page", body: '<html>Our hotel</html>', user: 'stays' },
  { trouble: 'sends nothing', user: 'stays' },
  { trouble: 'sends half a record', body: '{"user":null}', user: 'stays' },
  {
    trouble: 'refuses the password',
    body: '<html>userLoginFailed.jsp</html>',
    user: 'is signed out',
  },
])(
  'if the server $trouble after a lost session, the user $user',
  async ({ body = '', status = 200, user }) => {
    await app.signIn.login(login);
    app.server
      .answer('drills/list', () => ({ status: 666 }))
      .answer('Login.do', () => ({ status, body }));
    const list = firstValueFrom(app.api.getKv('drills/list.do'));
    await expect(list).rejects.toMatchObject({ status: 666 });
    // Lets work that is still pending after the rejection finish, such as a sign-out, before the
    // state is read.
    await new Promise((resolve) => setTimeout(resolve));
    const isIn = user === 'stays';
    expect(signedInAs()).toBe(isIn ? 'a@b.test' : undefined);
    expect(!!(await stored())).toBe(isIn);
  },
);

it('asks again after a wrong password, and keeps the user signed in if they close the question', async () => {
  app.server.on(USER_PAGE, person('a@b.test'));
  // Loads the user without a login, so no password is known and the renewal has to ask for it.
  await app.signIn.getUserProperties(false, false);
  const ask = vi.spyOn(TestBed.inject(PasswordPromptService), 'ask').mockResolvedValue('');
  // This value is used up by the first question; the second one gets the default above.
  ask.mockResolvedValueOnce('wrong');
  app.server.answer('drills/list', () => ({ status: 666 }));
  const list = firstValueFrom(app.api.getKv('drills/list.do'));
  await expect(list).rejects.toMatchObject({ status: 666 });
  expect(ask.mock.calls).toEqual([
    ['a@b.test', false],
    ['a@b.test', true],
  ]);
  // Only the wrong password reaches the server; closing the question sends nothing.
  expect(app.server.asked('Login.do')).toHaveLength(1);
  expect(signedInAs()).toBe('a@b.test');
});
