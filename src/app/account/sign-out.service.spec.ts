import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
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

it('signs out everywhere, whatever was known', async () => {
  await app.signIn.login({ ...login, rememberMe: true });
  expect(document.cookie).toContain('kestrovaDrills');
  await app.signOut.logout('/welcome');
  expect(document.cookie).not.toContain('kestrovaDrills');
  expect(app.account.currentUser()).toEqual({});
  await expect.poll(() => stored()).toBeUndefined();
  expect(app.server.asked('LogoutAction.do')).toHaveLength(1);
  expect(app.navigateRoot).toHaveBeenCalledWith('/welcome');
});

it.each([
  ['the record is read', () => app.signIn.getUserProperties(false, false), 1],
  ['a session is renewed', () => app.lostSession.getFreshConnection(), 2],
])('keeps a user signed out who leaves while %s', async (_case, read, logouts) => {
  await app.signIn.login(login);
  app.server.on(USER_PAGE, person('a@b.test'));
  const reading = read();
  await app.signOut.logout();
  await reading;
  expect(app.account.currentUser()).toEqual({});
  expect(app.server.asked('LogoutAction.do')).toHaveLength(logouts);
});

it('leaves nothing on the device that arrives while the user signs out', async () => {
  await app.signIn.login(login);
  const read = () =>
    firstValueFrom(
      app.api.getApiData(
        'drills/mine.jsp',
        {},
        { ttl: 60, cacheFirst: true, responseType: 'text' },
      ),
    );
  app.server.on('mine.jsp', 'private').answer('LogoutAction.do', async () => {
    expect(await read()).toEqual({ body: 'private' });
    return { body: 'Goodbye' };
  });
  await app.signOut.logout();
  app.server.on('mine.jsp', 'of the next person');
  expect(await read()).toEqual({ body: 'of the next person' });
});
