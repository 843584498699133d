/*
 * Checks how users choose, change and remove their sports, and that the app asks for one when they
 * have none it can use. The tests work through the dialog for sports, with `add` to press a button
 * there and `mySports` to read the list. Two of them also reach into the server's store, one to
 * prepare an account before the app opens, the other to see that a choice has been saved.
 */
import type { Page } from '@playwright/test';
import { findAccount } from '../local-server/samples/accounts.ts';
import { leaveIntroduction } from './pages/introduction.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

/**
 * Doesn't wait: it gives an empty array while the list isn't there. That is why the tests call it
 * through `expect.poll`. The order of the names counts in their comparisons.
 */
const mySports = (page: Page) => page.getByTestId('my-sport').allInnerTexts();
const add = (page: Page, sport: string) =>
  page.getByRole('button', { name: `Add ${sport}`, exact: true }).click();

test('new users are asked for their sports, and again when they have removed the last one', async ({
  openApp,
}) => {
  const page = await openApp('/app/drills', { user: 'newcomer@kestrova.test', width: 1280 });
  await expect(page.getByText('Edit my sports')).toBeVisible();
  // Without a sport, the user can't leave; the button appears once the first one has been added.
  await expect(page.getByRole('button', { name: 'Close' })).toHaveCount(0);
  // Choosing the first sport must not move the list, or a second press would choose another sport.
  const above = page.getByRole('button', { name: 'Add Hockey', exact: true });
  const before = (await boxOf(above)).y;
  await add(page, 'Netball');
  await expect(page.getByRole('button', { name: 'Close' })).toBeVisible();
  // Compared to the exact pixel, and only after Close has appeared, since a button that is added
  // above the list is what could push it down.
  expect((await boxOf(above)).y).toBe(before);
  await expect(page.locator('app-edit-my-sports').getByText('Netball added')).toBeVisible();
  await add(page, 'Rugby');
  await page.getByRole('tab', { name: 'My Sports' }).click();
  await expect.poll(() => mySports(page)).toEqual(['Netball', 'Rugby']);
  await page.getByRole('button', { name: 'Close' }).click();
  await leaveIntroduction(page);

  // The sports now have to come from what was saved, not from the page's memory.
  await page.reload();
  await page.getByRole('button', { name: 'Netball' }).click();
  await expect(page.getByRole('button', { name: 'Rugby' })).toBeVisible();
  await page.getByRole('button', { name: 'Manage Sports' }).click();
  for (const sport of ['Netball', 'Rugby']) {
    await page.getByRole('button', { name: `Remove ${sport}` }).click();
  }
  await expect(page.getByText('Please select a sport')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Add Hockey' })).toBeVisible();
});

for (const width of [390, 1280]) {
  test(`users of a retired sport are asked once for another one, at ${width} px`, async ({
    openApp,
    server,
  }) => {
    // The account is changed before the page opens, so the app meets the retired sport on its
    // first load.
    const newcomer = findAccount(server.store, 'newcomer@kestrova.test')!;
    newcomer.sports.push({ interestId: 1, sportCodeId: 2386, sportName: 'Gymnastics' });
    const page = await openApp('/app/home', { user: 'newcomer@kestrova.test', width });
    await expect(page.getByRole('heading', { name: 'Choose sport' })).toBeVisible();
    // Gives a second dialog the time to appear. Right after the heading, the count could still be
    // one.
    await page.waitForLoadState('networkidle');
    await expect(page.locator('app-change-sport')).toHaveCount(1);
  });
}

test('a class can change its sport, but not remove the last one', async ({ openApp }) => {
  const page = await openApp('/app/home', { user: 'class@kestrova.test', width: 1280 });
  await page.getByLabel('Select').selectOption({ index: 1 });
  await page.getByRole('textbox', { name: 'phrase' }).fill('blue boots');
  await page.getByRole('button', { name: 'LOG IN' }).click();
  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Manage Sports' }).click();
  // The locator is looked up anew at each use, so it serves for both checks: no Remove button with
  // Hockey alone, and none again once Netball is the only one left.
  const removal = page.getByRole('button', { name: /^Remove / });
  await expect.poll(() => mySports(page)).toEqual(['Hockey']);
  await expect(removal).toHaveCount(0);
  await page.getByRole('tab', { name: 'Add Sports' }).click();
  await add(page, 'Netball');
  await page.getByRole('tab', { name: 'My Sports' }).click();
  await page.getByRole('button', { name: 'Remove Hockey' }).click();
  await expect.poll(() => mySports(page)).toEqual(['Netball']);
  await expect(removal).toHaveCount(0);
  await page.locator('app-edit-my-sports').getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('app-change-sport')).toContainText('Netball');
});

// `shows` is a heading that appears once Netball is chosen. The pattern allows for any white
// space, or none, between its two words.
for (const { section, width, shows } of [
  { section: 'drills', width: 1280, shows: /Netball\s*DRILLS/ },
  { section: 'plans', width: 390, shows: 'Win Your Centre Pass' },
]) {
  test(`the app opens with the sport that was chosen last, in ${section} at ${width} px`, async ({
    openApp,
    server,
  }) => {
    const page = await openApp(`/app/${section}`, { width });
    await page.getByRole('button', { name: 'Change sport' }).click();
    await page.getByRole('button', { name: 'Netball' }).click();
    const heading = page.getByRole('heading', { name: shows });
    await expect(heading).toBeVisible();
    const { user } = findAccount(server.store, 'coach@kestrova.test')!;
    // Waits until the choice has reached the store; opening the page again before that could still
    // bring the old sport.
    await expect.poll(() => user['lastSportId']).toBe(1002);
    await page.goto(new URL(`/app/${section}`, page.url()).href);
    await expect(heading).toBeVisible();
  });
}

test('a new user gets the sport named in the address, and is asked for one if that fails', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const user = 'newcomer@kestrova.test';
  const address = '/app/home?fromSport=Netball&forwardDrill=/app/drills/Netball';
  // Refuses the first attempt to add the sport from the address, so the app has to ask. The reload
  // below brings the same address again, and this time the sport is accepted.
  await control('next', { action: 'ltad/UpdateSportInterest.do', status: 500 });
  const page = await openApp(address, { user, width: 1280 });
  await expect(page.getByText('Edit my sports')).toBeVisible();
  expectedErrors();
  await page.reload();
  // Only the path is compared, so it doesn't matter what else the address carries. Arriving at the
  // `forwardDrill` path shows that the app went on without asking.
  await expect.poll(() => new URL(page.url()).pathname).toBe('/app/drills/Netball');
  await expect(page.getByText('Edit my sports')).toHaveCount(0);
});
