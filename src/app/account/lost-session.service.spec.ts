import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { accountClient, type AccountClient, login, person, stored } from './testing/account-client';

let app: AccountClient;
beforeEach(async () => void (app = await accountClient()));

const signedInAs = () => app.account.currentUser().user?.userName;

it('renews a lost session with one login, however many requests lost it', async () => {
  await app.signIn.login(login);
  const before = app.server.asked('Login.do').length;
  let renewed = false;
  app.server
    .answer('drills/list', () => (renewed ? { body: '[1]' } : { status: 666 }))
    .answer('Login.do', () => {
      renewed = true;
      return { body: person('a@b.test') };
    });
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
  { trouble: 'out of reach', status: 0 },
  { trouble: 'restarting', status: 503 },
  { trouble: 'behind a page of the network', body: '<html>Welcome to our hotel</html>' },
  { trouble: 'silent', body: '' },
  { trouble: 'sending half a record', body: '{"user":null}' },
  {
    trouble: 'refusing the password',
    body: '<html>userLoginFailed.jsp</html>',
    staysAs: undefined,
  },
])(
  'after a lost session with the server $trouble, the signed-in user is $staysAs',
  async (given) => {
    const { body, staysAs, status } = { body: '', staysAs: 'a@b.test', status: 200, ...given };
    await app.signIn.login(login);
    app.server
      .answer('drills/list', () => ({ status: 666 }))
      .answer('Login.do', () => ({ status, body }));
    const list = firstValueFrom(app.api.getKv('drills/list.do'));
    await expect(list).rejects.toMatchObject({ status: 666 });
    await new Promise((resolve) => setTimeout(resolve));
    expect(signedInAs()).toBe(staysAs);
    expect(!!(await stored())).toBe(!!staysAs);
  },
);
