import { filter, firstValueFrom } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import {
  accountClient,
  type AccountClient,
  login,
  person,
  USER_PAGE,
} from './testing/account-client';

let app: AccountClient;
beforeEach(async () => void (app = await accountClient()));

it('stores each sport once, and makes the only one left current', async () => {
  await app.signIn.login(login);
  const interest = (id: number) => ({ interestId: id, sportCodeId: 1002, sportName: 'Netball' });
  app.sportChoice.nextCurrentUserSportInterests([interest(1), interest(2)]);
  expect(app.account.currentUser().usi).toEqual({ userSportInterests: [interest(1)] });
  const { currentSport } = app.account.sportService;
  await firstValueFrom(currentSport.pipe(filter(({ sportCodeId }) => sportCodeId === 1002)));
});

it.each([
  ['/app/home', 1002, 1002],
  ['/app/home', -1, 1002],
  ['/app/drills/Hockey/cat/page', -1, 1001],
])('on %s, choosing sport %s makes %s current', async (address, wanted, current) => {
  app.server.on(USER_PAGE, {
    ...person('a@b.test'),
    user: { ...person('').user, lastSportId: '1002' },
    usi: { userSportInterests: [{ sportCodeId: 1001 }, { sportCodeId: 1002 }] },
  });
  await app.signIn.getUserProperties(false, false);
  await app.sportChoice.setSport(1001);
  history.replaceState(null, '', address);
  await app.sportChoice.setSport(wanted);
  let id: number | undefined;
  app.account.sportService.currentSport.subscribe(({ sportCodeId }) => (id = sportCodeId));
  await expect.poll(() => id).toBe(current);
  history.replaceState(null, '', '/');
});
