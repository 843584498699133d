import type { Route } from '@playwright/test';
import { findAccount } from '../local-server/samples/accounts.ts';
import { EntryPage } from './pages/entry.page.ts';
import { answerFirstQuestions, leaveIntroduction } from './pages/introduction.page.ts';
import { ProfilePage } from './pages/profile.page.ts';
import { SettingsPage } from './pages/settings.page.ts';
import { expect, sendEmptyReplies, test } from './support/test.ts';

test('a new coach fills in a profile, is found and followed, and deletes the account', async ({
  control,
  openApp,
  server,
  expectedErrors,
}) => {
  await sendEmptyReplies(control, 'FollowUser', 'User/ProfileStatus');
  const page = await openApp('/register', { user: null, phone: true });
  const entry = new EntryPage(page);
  const nadia = { name: 'Nadia Farrow', email: 'nadia@kestrova.test', password: 'whistle' };
  await entry.fillRegistration(nadia);
  await entry.acceptTerms();
  await expect.poll(() => entry.path()).toBe('/app/home');
  const { userAccountId } = findAccount(server.store, nadia.email)!.user;
  await answerFirstQuestions(page, 'Hockey');
  await leaveIntroduction(page);
  await page.goto(new URL('/settings', page.url()).href);

  const own = new ProfilePage(page);
  await own.button('Edit').click();
  await own.bio().fill('Goalkeepers   first.');
  await page.getByRole('checkbox', { name: 'Available for Work' }).check();
  await own.button('Close the editor').click();
  await expect(own.shown.getByText('Goalkeepers first.')).toBeVisible();
  await own.button('Account settings').click();
  const settings = new SettingsPage(page);
  await settings.button('My Details').click();
  await settings.button('Change your picture').click();
  await settings.button('Done').click();
  await expect
    .poll(() => findAccount(server.store, nadia.email)?.user['hasProfileImage'])
    .toBe(true);

  const colleague = await openApp(`/app/home?profile=${userAccountId}`, { width: 1280 });
  const hers = new ProfilePage(colleague);
  await expect(hers.name()).toHaveText('Nadia Farrow');
  await expect(hers.shown.getByText('Want to work with Nadia Farrow?')).toBeVisible();
  const portrait = hers.shown.locator('.portrait').first();
  await expect(portrait).toHaveAttribute('src', /profile\/\w+-360_thumb/);
  await hers.button('follow').click();
  await expect(hers.button('Following')).toBeVisible();
  await expect(hers.button('1 Follower')).toBeVisible();

  await settings.deleteAccount('delete me');
  await expect.poll(() => entry.path()).toBe('/welcome');
  await expect(page.getByText('Your account has been deleted!')).toBeVisible();
  await expect(page.getByText('Your details expired')).toBeHidden();
  expect(findAccount(server.store, nadia.email)).toBeUndefined();
  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn(nadia.email, nadia.password);
  await expect(page.getByRole('alertdialog')).toBeVisible();
  expect(findAccount(server.store, 'coach@kestrova.test')?.following).not.toContain(userAccountId);
  expectedErrors();
});

test('an unsaved bio survives a reload, and saving it changes nothing else in the profile', async ({
  openApp,
  control,
  expectedErrors,
  server,
}) => {
  const { user } = findAccount(server.store, 'jonas@kestrova.test')!;
  const page = await openApp('/settings', { user: user.userName, width: 1280 });
  const own = new ProfilePage(page);
  await own.button('Edit').click();
  await control('next', { action: 'drills/User/ProfileStatus.do', status: 500 });
  await own.bio().fill('I coach.  I play.');
  await own.button('Close the editor').click();
  const alert = page.getByRole('alertdialog');
  await expect(alert.getByText('could not be saved')).toBeVisible();
  await alert.getByRole('button', { name: 'Stay' }).click();
  // The unsaved bio survives a reload, which opens the editor again and sends it.
  expectedErrors();
  page.on('dialog', (dialog) => dialog.accept());
  // Another tab and another product change the profile first.
  user['profileStatus'] = { kestrova: { availableForWork: false }, corvane: { seen: 4 } };
  await page.reload();
  await expect(own.bio()).toHaveText('I coach. I play.');
  const status = () => user['profileStatus'];
  const about = 'I coach. I play.';
  const kestrova = expect.objectContaining({ about, availableForWork: false });
  await expect.poll(status).toEqual({ kestrova, corvane: { seen: 4 } });
});

test('a new bio stays when the old profile arrives late, while another change is being saved', async ({
  openApp,
  server,
}) => {
  const { user } = findAccount(server.store, 'jonas@kestrova.test')!;
  const page = await openApp('/settings', { user: user.userName, width: 1280 });
  const own = new ProfilePage(page);
  await expect(own.button('Edit')).toBeVisible();
  const [whole, part] = [/User\.do.*followers/, /User\.do(?!.*followers)/];
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => (release = resolve));
  await page.route(whole, async (route) => {
    const response = await route.fetch();
    await isReleased;
    await route.fulfill({ response });
  });
  await page
    .locator('app-settings ion-refresher')
    .evaluate((refresher) => refresher.dispatchEvent(new CustomEvent('ionRefresh')));
  await own.button('Edit').click();
  await own.bio().fill('Written just now');
  const status = () => user['profileStatus']?.kestrova;
  await expect.poll(status).toMatchObject({ about: 'Written just now' });

  // The editor reads the account before it saves. The old profile arrives first.
  const readAndRelease = async (route: Route) => {
    const response = await route.fetch();
    const late = page.waitForResponse(whole);
    release();
    await late;
    // Let the page read it first.
    await page.waitForTimeout(100);
    await route.fulfill({ response });
  };
  await page.route(part, readAndRelease, { times: 1 });
  const box = page.getByRole('checkbox', { name: 'Available for Work' });
  const isAvailable = !(await box.isChecked());
  await box.click();
  await expect
    .poll(status)
    .toMatchObject({ about: 'Written just now', availableForWork: isAvailable });
  await own.button('Close the editor').press('Enter');
  await expect(own.shown.getByText('Written just now')).toBeVisible();
  await expect(own.button('Edit')).toBeFocused();
});

test("the account of a school class can't edit its bio", async ({ openApp }) => {
  for (const [user, id, buttons] of [
    ['class', 4105, 0],
    ['academy', 4110, 1],
  ] as const) {
    const page = await openApp(`/app/home?profile=${id}`, { user: `${user}@kestrova.test` });
    const own = new ProfilePage(page);
    await expect(own.shown.getByLabel('Organisation')).toBeVisible();
    await expect(own.button('Edit')).toHaveCount(buttons);
  }
});

test('a user who refuses followers is not shown as followed', async ({ openApp }) => {
  const page = await openApp('/app/home?profile=4114', { width: 1280 });
  const hers = new ProfilePage(page);
  await hers.button('follow').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect(hers.button('follow')).toBeVisible();
  await expect(hers.button('0 Followers')).toBeVisible();
});

test("closing a follower's profile returns to the user's own", async ({ openApp }) => {
  const page = await openApp('/settings');
  const own = new ProfilePage(page);
  await own.button(/Followers/).click();
  await page.getByRole('button', { name: 'Maya Thornbury' }).click();
  const hers = own.dialogs().locator('app-settings');
  await expect(hers.getByRole('heading', { level: 1 })).toHaveText('Maya Thornbury');
  await hers.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/settings$/);
  await expect(own.name()).toHaveText('Robin Ashdown');
  // The dialog may still be closing.
  await own.button(/Followers/).click();
  await expect(page.getByRole('button', { name: 'Jonas Weir' })).toBeVisible();
});

test('a profile has a Back button only if there is a page below it', async ({ openApp }) => {
  const page = await openApp('/app/home?profile=4111');
  const profile = new ProfilePage(page);
  await profile.button('2 Following').click();
  await page.getByRole('button', { name: 'Maya Thornbury' }).click();
  await expect(profile.name()).toHaveText('Maya Thornbury');
  await profile.button('Back').click();
  await expect(profile.name()).toHaveCount(0);
  await page.locator('app-stack-bar').getByRole('button', { name: 'Back' }).click();
  await expect(profile.name()).toHaveText('Jonas Weir');
  await expect(profile.button('Back')).toHaveCount(0);
});
