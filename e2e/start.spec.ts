/*
 * Checks the ways into the app: plain and unknown addresses, links in mails, reloads, and starts
 * during which a script or the server fails. To make a script fail or wait, a test routes the file
 * that `scriptWith` finds by a piece of its text; the server's failures are ordered through
 * `control`. Both have to be in place before the step that needs the script or the answer, so
 * several tests open another page first and go to the real address afterwards.
 */
import { plans } from '../local-server/planner/plan-store.ts';
import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { scriptWith } from './support/script-with.ts';
import { expect, test } from './support/test.ts';

for (const base of ['/', '/kv/']) {
  test(`the app opens below ${base}, and again after a reload`, async ({ openApp }) => {
    const page = await openApp(`${base}app/home`);
    // Each round ends with a reload, so the first one checks the page as opened and the second as
    // reloaded.
    for (const _ of ['first', 'reload']) {
      await expect(page.getByRole('heading').first()).toBeVisible();
      expect(new URL(page.url()).pathname).toBe(`${base}app/home`);
      await page.reload();
    }
  });
}

// The last two can't be decoded: `%A` lacks its second digit, and `%E0` begins a character of
// three bytes that doesn't go on. `decodeURIComponent` throws on both, and the app has to open all
// the same.
for (const address of [
  '/no/such/page',
  '/kv/nowhere',
  '/app/home%E0%A4%A',
  '/app/home%E0;jsessionid=AB?a=1',
]) {
  test(`the unknown address ${address} opens the home page`, async ({ openApp }) => {
    const page = await openApp(address);
    // Bound to the end only, so that `/app/home` passes with or without `/kv` before it, but not
    // with the old query behind it.
    await expect.poll(() => page.url()).toMatch(/\/app\/home$/);
    await expect(page.getByRole('heading').first()).toBeVisible();
  });
}

test('the app works without the functions that the oldest supported browsers lack', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280, likeOldest: true });
  // Makes sure that `likeOldest` has taken the function away; otherwise the rest would prove
  // nothing.
  expect(await page.evaluate(() => 'Segmenter' in Intl)).toBe(false);
  await expect(page.locator('app-trending .slot .open').first()).toBeVisible();
  await new FramePage(page).choose('Folders');
  const library = new SharingPage(page);
  await library.open('Monday: U12 girls');
  await library.view();
  await expect(new PlannerPage(page).editor()).toContainText('GATES RACE');
  await page.goto(new URL('/app/folders', page.url()).href);
  await library.open('Autosave 12');
  const board = new ChalkboardPage(page);
  await board.edit();
  const before = await board.picture();
  await board.press('Lines/Shapes', 'Straight Lines', 'Straight Line');
  await board.draw([100, 100], [200, 200]);
  await expect.poll(() => board.picture()).not.toBe(before);
  // `runBeforeUnload` lets the page object to being closed. The unsaved line must make it do so,
  // and the wait is set up first so that the question isn't missed.
  const question = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  expect((await question).type()).toBe('beforeunload');
});

test('visitors see the welcome page, and nothing of the signed-in app', async ({ openApp }) => {
  const page = await openApp('/', { user: null });
  await expect(page.getByRole('link', { name: 'Log in' })).toBeVisible();
  expect(new URL(page.url()).pathname).toBe('/welcome');
  await expect(page.locator('ion-menu')).toHaveCount(0);
});

test('the page reloads when a part of the app is gone, as after an update, and keeps an unsaved plan', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const planner = new PlannerPage(page);
  await planner.begin('Evening', 'Simple');
  await planner.write('Title', 'Cold evening');
  await page.waitForLoadState('networkidle');
  // The server's page names another main script now.
  const ownPage = new URL('/', page.url()).href;
  // Only the root address gets this body. A reload of `/app/home` still brings the server's real
  // page.
  await page.route(ownPage, (route) => route.fulfill({ body: '<app-root></app-root>' }));
  // The reload may begin before `evaluate` returns, so both are awaited together. `void` drops the
  // promise of the import, which would otherwise be waited for and fail the call.
  await Promise.all([page.waitForEvent('load'), page.evaluate("void importPart('./gone.js')")]);
  await expect(planner.waiting('Cold evening')).toBeVisible();
  // The expected text has no spaces because the errors are listed without them.
  expect(expectedErrors().join()).toContain('Failedtofetchdynamicallyimported');
});

test('the tab in view stays marked if the user leaves another section before it has loaded', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/local/', { width: 1280 });
  // The promise runs its function at once, so `arrive` is the real resolver before the route is
  // set. Until it is called, the script of the other section is held back.
  let arrive = () => {};
  const isHere = new Promise<void>((resolve) => (arrive = resolve));
  await page.route(`**/${scriptWith('selectors:[[`app-session-home')}`, async (route) => {
    await isHere;
    await route.continue();
  });
  await page.goto(`${server.origin}/app/home`);
  const tab = (name: string) => page.getByRole('button', { name, exact: true });
  for (const name of ['Plans', 'Home']) {
    await tab(name).click();
    await expect(tab(name)).toHaveAttribute('aria-current', 'page');
  }
  // Lets the script through only after the user has gone back to Home. The late arrival must not
  // spoil the next visit to Plans.
  arrive();
  await tab('Plans').click();
  await expect(page.getByPlaceholder('Search Plans')).toBeVisible();
});

test('links in mails and in the app open their page even if one of its scripts fails at first', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const page = await openApp('/local/', { width: 1280 });
  let loads = 0;
  // `Number` turns true into 1 and false into 0, so this counts page loads. The listener comes
  // after the first page, so the `goto` below makes 1; a repair by reloading the page would make
  // it 2.
  page.on('request', (request) => (loads += Number(request.isNavigationRequest())));
  // Each of the two scripts is refused once. The app has to ask for it again by itself, and the
  // second request gets through.
  for (const part of ['app-folders-main', 'app-answers-home'])
    await page.route(
      `**/${scriptWith(`selectors:[[\`${part}`)}`,
      (route) => route.fulfill({ status: 404 }),
      { times: 1 },
    );
  await page.goto(`${server.origin}/app/folders/990004`);
  const card = page.locator('app-folder-card', { hasText: 'Board 2' });
  await expect(card).toBeVisible();
  await new FramePage(page).choose('Answers');
  await expect(page).toHaveURL(/\/app\/answers$/);
  await expect(page.locator('app-answers-main')).toBeVisible();
  expect(loads).toBe(1);
  await page.goBack();
  await expect(card).toBeVisible();
  expectedErrors();
});

test('a section that can’t be loaded leaves the page in view; a first page offers to try again', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  // The star at the end also matches a name with a query behind it, so a repeated request with an
  // altered address is refused too.
  const script = `**/${scriptWith('selectors:[[`app-session-home')}*`;
  await page.route(script, (route) => route.fulfill({ status: 404 }));
  await page.getByRole('button', { name: 'Plans', exact: true }).click();
  await expect(page.getByText('This page did not load')).toBeVisible();
  await expect(page.locator('app-trending')).toBeVisible();
  // Opened directly, the section has no earlier page to stay on, so the app has to offer the
  // button instead.
  await page.goto(new URL('/app/plans', page.url()).href);
  const again = page.getByRole('button', { name: 'Try again' });
  await expect(again).toBeVisible();
  await page.unroute(script);
  await again.click();
  await expect(page.getByPlaceholder('Search Plans')).toBeVisible();
  expectedErrors();
});

test("a user of a social network gets in while the session lasts, even if the network's sign-in doesn't load", async ({
  openApp,
  expectedErrors,
}) => {
  const entry = new EntryPage(await openApp('/logged-out/login', { user: null }));
  await entry.signInBy('Google', 'Robin Ashdown');
  await expect.poll(() => entry.path()).toBe('/app/home');
  await entry.page.waitForLoadState('networkidle');
  await entry.page.route(`**/${scriptWith('SocialSignInService:()=>')}*`, (route) =>
    route.fulfill({ status: 404 }),
  );
  await entry.page.reload();
  await expect(entry.page.getByRole('heading').first()).toBeVisible();
  expect(entry.path()).toBe('/app/home');
  await expect.poll(() => expectedErrors().join()).toContain('startuploginfailed');
});

test('links in mails open the folder and the plan that they name', async ({ openApp, server }) => {
  const page = await openApp('/app/index.jsp#folders/990004');
  await expect(page).toHaveURL(/\/app\/folders\/990004$/);
  await expect(page.locator('app-folder-card', { hasText: 'Board 2' })).toBeVisible();
  const { sessionEntityId } = plans(server.store)[0];
  // Ends the running app, so that the second link starts it from nothing, as a link in a mail
  // does.
  await page.goto('about:blank');
  await page.goto(`${server.origin}/app/index.jsp#sessions/Hockey/x/${sessionEntityId}`);
  const plan = page.locator('app-session-mob');
  await plan.getByRole('button', { name: 'Close' }).click();
  await expect(plan).toHaveCount(0);
  await expect(page).toHaveURL(/\/app\/home$/);
  await page.reload();
  // Waits for the loaded home page first; the plan could otherwise be absent only because nothing
  // was there yet.
  await expect(page.locator('app-newsfeed')).toBeVisible();
  await expect(plan).toHaveCount(0);
});

test("visitors soon see a message if the server doesn't answer", async ({ openApp, server }) => {
  const page = await openApp('/welcome', { user: null, clock: true });
  // A handler that neither answers nor continues leaves the request pending, like a server that is
  // silent.
  await page.route('**/properties.jsp*', () => undefined);
  await page.goto(server.origin);
  await expect(page.locator('app-loading-bar > *')).toBeVisible();
  // Moves the page's own clock on by eight seconds, so the message comes without a real wait of
  // that length.
  await page.clock.runFor(8000);
  await expect(page.getByText('Kestrova does not answer.')).toBeVisible();
  await expect(page.getByRole('link', { name: 'Log in' })).toBeVisible();
});

test('the welcome page is shown while the server fails, and signed-in users can get in afterwards', async ({
  openApp,
  control,
  server,
  expectedErrors,
}) => {
  const page = await openApp('/welcome', { clock: true });
  const action = 'drills/iphone/app2010/properties.jsp';
  await control('next', { action, status: 500, times: 3 });
  await page.goto(`${server.origin}/app/plans`);
  await expect(page.getByRole('link', { name: 'Log in' })).toBeVisible();
  // Splitting gives one piece more than there are matches: two failures cut the text into three
  // pieces, and 3 - 1 is 2. This `fetch` runs in the test's process, so the page's clock doesn't
  // affect it.
  const mails = async () =>
    (await (await fetch(`${server.origin}/local/outbox`)).text()).split('Status: 500').length - 1;
  // Counted once the first failure is on the page. The refused presses that follow must not add a
  // mail, which the comparison at the end checks.
  const before = await mails();
  const again = page.getByRole('button', { name: 'Try again' });
  const isRefused = page.waitForResponse(/properties\.jsp/);
  await again.click();
  await isRefused;
  // Each round presses again if the button is there, until the ordered failures are used up and
  // the app goes on to the address asked for at first.
  await expect
    .poll(async () => {
      // An earlier press may just have worked, and then the button disappears before this press.
      if (await again.isVisible()) await again.click({ timeout: 1000 }).catch(() => undefined);
      return new URL(page.url()).pathname;
    })
    .toBe('/app/plans');
  expect(await mails()).toBe(before);
  expectedErrors();
});
