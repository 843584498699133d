/*
 * Checks that a page notices when the browser's session passes to another user, and keeps each
 * user's unsaved input apart. Tabs made from one browser context share cookies and storage, so a
 * sign-in on one tab affects the others. Two tests sign in through the form on a second tab; two
 * swap the `JSESSIONID` cookie for a session ordered through `control`, so the page isn't told.
 * The last test changes the password instead, with the same user on both tabs. The list from
 * `requests` shows what was or wasn't sent.
 */
import { DrillPage } from './pages/drill.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SettingsPage } from './pages/settings.page.ts';
import { untilQuiet } from './support/quiet.ts';
import { expect, test } from './support/test.ts';

const coach = 'coach@kestrova.test';

test('after another user signs in, an open page sends nothing more, and its unsaved text waits for the author', async ({
  openApp,
  control,
  requests,
  expectedErrors,
}) => {
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  const other = await page.context().newPage();
  await other.goto(page.url());
  const signIn = async (tab: typeof page, user: string) => {
    await tab.bringToFront();
    await new EntryPage(tab).logIn(user, 'practice');
    await expect(new FramePage(tab).searchBox()).toBeVisible();
  };
  await expect(new EntryPage(other).field('EMAIL')).toBeVisible();
  await signIn(page, coach);

  const folders = new FoldersPage(page);
  const title = page.getByLabel('Title / Subject');
  await page.getByRole('button', { name: 'Folders', exact: true }).click();
  await folders.card('Monday: U12').click();
  await page.getByRole('button', { name: 'Edit the texts' }).click();
  // Ordered before the text is typed, because typing leads to a save. The 500 leaves the text
  // unsaved, which gives the page something it could still send after the user changes.
  await control('next', { action: 'drills/Session/Save.do', status: 500, times: 1 });
  await title.fill('Ours, not theirs');
  await expect(page.getByText('Not saved yet.')).toBeVisible();
  const saves = async () =>
    (await requests()).filter(({ address }) => address.includes('Session/Save.do')).length;
  // Taken after the failed save, so that the comparison after the reload covers just the time in
  // which the other user signs in.
  const before = await saves();

  await signIn(other, 'jonas@kestrova.test');
  await page.bringToFront();
  await expect(title).toHaveCount(0);
  await page.reload();
  expect(await saves()).toBe(before);

  await new FramePage(page).openSideMenu();
  await new FramePage(page).logOut();
  await expect.poll(() => page.url()).toContain('/welcome');
  await page.goto(new URL('/logged-out/login', page.url()).href);
  await signIn(page, coach);
  await page.getByRole('button', { name: 'Folders', exact: true }).click();
  await folders.card('Monday: U12').click();
  await expect(title).toHaveValue('Ours, not theirs');
  expectedErrors();
});

test('a page that comes into view again shows the user who has signed in on the older site', async ({
  openApp,
  control,
  server,
  requests,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { user: coach, width: 1280 });
  const frame = new FramePage(page);
  await expect(frame.searchBox()).toBeVisible();
  // Until the first user's sign-in is complete, the page doesn't check who is signed in.
  await untilQuiet(requests);
  const lookAgain = () =>
    page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')));
  // Counted from here on, so the load by `openApp` isn't included and 1 means a single reload.
  let loads = 0;
  page.on('load', () => loads++);
  const isAsked = page.waitForResponse(/properties\.jsp/);
  await lookAgain();
  await isAsked;
  const order = { user: 'colleague@kestrova.test', do: 'open' };
  const { kvJSession } = (await control('session', order)) as { kvJSession: string };
  // Replaces the cookie of the same name, as a sign-in outside the app would, while the open page
  // keeps what it knows about the first user.
  await page.context().addCookies([{ name: 'JSESSIONID', value: kvJSession, url: server.origin }]);
  await lookAgain();
  await expect.poll(() => loads).toBe(1);
  await frame.openSideMenu();
  await expect(frame.sideMenu().getByText('Maya')).toBeVisible();
  expectedErrors();
});

test('a change is not saved to the account of another user who has signed in on the older site', async ({
  openApp,
  control,
  requests,
  server,
  expectedErrors,
}) => {
  const drill = await DrillPage.open(openApp, { width: 1280, clock: true });
  const { page } = drill;
  await drill.use('Comment');
  const field = page.getByPlaceholder('Write a comment...');
  await field.fill('For my own account');
  // Unlike the form used in other tests, this changes only the cookie. The open page can learn of
  // the new user only when it next asks the server.
  const signIn = async (user: string) => {
    const { kvJSession } = (await control('session', { user, do: 'open' })) as Record<
      string,
      string
    >;
    const cookie = { name: 'JSESSIONID', value: kvJSession, url: server.origin };
    await page.context().addCookies([cookie]);
  };
  // By now, the app checks again who is signed in before it sends a change.
  await page.clock.runFor(3000);
  await signIn('jonas@kestrova.test');
  const isAnew = page.waitForEvent('load');
  await drill.use('Favourite');
  await isAnew;
  await drill.menuButton().waitFor();
  expect((await requests()).filter(({ address }) => address.includes('AddToFav'))).toEqual([]);
  await drill.use('Comment');
  // The first user's words must not be shown to the second. They were typed but not sent, and come
  // back below once the first user's session is in place.
  await expect(field).toHaveValue('');
  await signIn(coach);
  await page.reload();
  await drill.use('Comment');
  await expect(field).toHaveValue('For my own account');
  expectedErrors();
});

test("an unsaved plan doesn't hold up another user's sign-in on a second tab, and waits for its author", async ({
  openApp,
}) => {
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  const other = await page.context().newPage();
  await other.goto(page.url());
  const signIn = async (tab: typeof page, user: string) => {
    await tab.bringToFront();
    await new EntryPage(tab).logIn(user, 'practice');
    await expect(new FramePage(tab).searchBox()).toBeVisible();
  };
  await expect(new EntryPage(other).field('EMAIL')).toBeVisible();
  await signIn(page, coach);
  const planner = new PlannerPage(page);
  await planner.begin('Half done', 'Simple');
  await planner.write('Venue', 'Pitch 9');
  // Without a listener, Playwright would agree to leave the page.
  page.on('dialog', (question) => void question.dismiss());
  // The listener above refuses to leave the page. If the app asked about the unsaved plan before
  // it reloads, the load would not come and this wait would time out.
  const isAnew = page.waitForEvent('load');
  await signIn(other, 'jonas@kestrova.test');
  await isAnew;
  await page.bringToFront();
  // The bar for minimised plans loads after the page.
  await expect(page.locator('app-minimised-session')).toBeAttached();
  // A count of 0 is also true while the bar is missing, which is why the step above waits for the
  // bar first.
  await expect(planner.waiting('Half done')).toHaveCount(0);
  await new FramePage(page).openSideMenu();
  await new FramePage(page).logOut();
  await expect(page.getByRole('link', { name: 'Log in' })).toBeVisible();
  await page.getByRole('link', { name: 'Log in' }).click();
  await signIn(page, coach);
  await expect(planner.waiting('Half done')).toBeVisible();
});

test('after a password change on one tab, other tabs renew their session with the new password', async ({
  openApp,
  control,
  requests,
}) => {
  const page = await openApp('/app/home', { user: coach, width: 1280 });
  const other = await page.context().newPage();
  await other.goto(page.url());
  await expect(new FramePage(other).searchBox()).toBeVisible();
  await page.bringToFront();
  const settings = new SettingsPage(page);
  await settings.open();
  // The other tab's request for the properties is the sign that it heard of the change, so the
  // wait has to start before the password is changed.
  const isTold = other.waitForResponse(/properties\.jsp/);
  await settings.changePassword('practice', 'practice2');
  await expect(settings.toast.getByText('Your password has been updated!')).toBeVisible();
  await isTold;
  await other.bringToFront();
  // The page still has to read the reply.
  await other.evaluate(() => new Promise((done) => requestIdleCallback(done)));

  // Ends the session on the server, so the other tab has to sign in again before it can show the
  // folders, although nobody typed the new password there.
  await control('session', { user: coach, do: 'drop' });
  await other.getByRole('button', { name: 'Folders', exact: true }).click();
  await expect(new FoldersPage(other).card('Monday: U12')).toBeVisible();
  // The one login is the renewal itself; a first try with the old password would add a second.
  const logins = (await requests()).filter(({ address }) => address.includes('Login.do'));
  expect(logins).toHaveLength(1);
});
