import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { DeviceMemoryService } from './device-memory.service';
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

it('replaces a removed sport, and the next start begins with the sport that was chosen last', async () => {
  const sports = [1001, 1002].map((sportCodeId) => ({ interestId: 1, sportCodeId, sportName: '' }));
  const record = { ...person('a@b.test'), usi: { userSportInterests: sports } };
  app.server.on(USER_PAGE, record);
  await app.signIn.getUserProperties(false, false);
  const { currentSport } = app.account.sportService;
  const current = async () => (await firstValueFrom(currentSport)).sportCodeId;
  await app.sportChoice.setSport(1002);
  const noted = vi.spyOn(TestBed.inject(DeviceMemoryService), 'noteSport');
  await app.sportChoice.setSport(1002);
  const storedSport = async () => (await app.signIn.rememberedUser())?.user?.lastSportId;
  await expect.poll(storedSport).toBe(1002);
  // Another sport is only visited.
  await app.sportChoice.setSport(1009);
  await app.sportChoice.setSport(1002);
  app.sportChoice.nextCurrentUserSportInterests([sports[0], { ...sports[0], sportCodeId: 1003 }]);
  await expect.poll(current).toBe(1001);
  await expect.poll(() => noted.mock.lastCall).toEqual([1001]);
  expect(noted).not.toHaveBeenCalledWith(1009);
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
