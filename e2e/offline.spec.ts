/*
 * Checks what a user still sees when the network, some requests or the server fail, and that lost
 * parts come back. The tests start with `openApp`, then cut the connection with `setOffline`,
 * abort requests with a route, or order error replies through `control`; one only waits for code
 * that has to load in advance. Tests that check a recovery lift the block first. Those that
 * provoke failures end with `expectedErrors`, which also returns the errors as a list.
 */
import { DrillsPage } from './pages/drills.page.ts';
import { isStored } from './support/device-store.ts';
import { scriptWith } from './support/script-with.ts';
import { expect, test } from './support/test.ts';

test('a bar appears while the device is offline, also at the start, and disappears afterwards', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home');
  await expect(page.getByRole('heading').first()).toBeVisible();
  const bar = page.locator('app-off-line');
  // The bar is in the page even while the device is online, with a height of 0. Playwright takes
  // such an element for hidden, so this waits for `attached`; a wait for visibility would time
  // out.
  await bar.waitFor({ state: 'attached' });
  const height = () => bar.evaluate((element) => element.getBoundingClientRect().height);
  expect(await height()).toBe(0);
  await page.context().setOffline(true);
  await expect(bar.getByText('Offline')).toBeVisible();
  await expect.poll(height).toBe(60);
  await bar.getByRole('button', { name: 'Retry' }).click();
  await expect(bar.getByText('No Internet')).toBeVisible();
  await page.context().setOffline(false);
  await expect.poll(height).toBe(0);
  // Parts of the page that were still loading when the connection was lost are here now.
  await expect(page.getByRole('button', { name: 'Menu', exact: true })).toBeVisible();

  // Phones can start the app without a network, because its files are on the device.
  const isFile = ({ pathname }: URL) => !/\.(do|jsp)/.test(pathname);
  // `route.fetch` gets the file from outside the page, so `setOffline` doesn't stop it, and the
  // reload below finds the app's files as if they were on the device. Addresses with `.do` or
  // `.jsp` in the path are not caught and do fail.
  await page.route(isFile, async (route) => route.fulfill({ response: await route.fetch() }));
  await page.context().setOffline(true);
  await page.reload();
  await expect(bar.getByText('Offline')).toBeVisible();
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  expectedErrors();
});

test('a drill opened offline shows its picture once the device is online again', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/drills/Hockey/shooting');
  // No drill was opened yet, but the app loads the code for its other pages by itself.
  const drillPage = await page.waitForResponse(
    async (reply) => reply.url().endsWith('.js') && /\[.app-drills.\]/.test(await reply.text()),
  );
  // This also waits for the files that it imports.
  await page.evaluate((file) => import(file), drillPage.url());
  const drills = new DrillsPage(page);
  // The connection goes before the click, so the drill's heading has to come from code and data
  // that are already there, while its picture can't be loaded.
  await page.context().setOffline(true);
  await drills.drill('Rebound Alley').click();
  await expect(drills.heading('Rebound Alley').first()).toBeVisible();
  const picture = page.locator('app-display-practice img').first();
  await expect(picture).toBeHidden();
  await page.context().setOffline(false);
  await expect(picture).toBeVisible();
  expectedErrors();
});

test('a phone has the page of a plan before any plan is opened, because there may be no network later', async ({
  openApp,
}) => {
  const page = await openApp('/app/home');
  // This wait is the whole check. No plan is opened, so a script that contains the selector has to
  // arrive by itself, or the wait times out. The dots in the expression accept any kind of
  // quotation mark around the name.
  await page.waitForResponse(
    async (reply) =>
      reply.url().endsWith('.js') && /\[.app-session-mob.\]/.test(await reply.text()),
  );
});

for (const [address, list] of [
  ['drills/Hockey/shooting', 'app-open-category'],
  ['folders', 'app-folder-card'],
]) {
  test(`pictures of ${address} that failed to load appear later, even if the device never went offline`, async ({
    openApp,
    expectedErrors,
  }) => {
    const page = await openApp('/app/home', { clock: true });
    const pictures = ({ pathname }: URL) =>
      /\.(png|jpe?g|gif|svg)$/.test(pathname) && !pathname.includes('/assets/');
    await page.route(pictures, (route) => route.abort());
    await page.goto(new URL(`/app/${address}`, page.url()).href);
    await expect(page.locator(list).first()).toBeVisible();
    const shown = page.locator(list).locator('app-picture.shown img').filter({ visible: true });
    // Counts the visible pictures that are marked as shown and don't come from the assets, which
    // is the kind aborted above. The number is 0 while they fail and rises once they appear.
    const lost = async () =>
      (await shown.evaluateAll((all) => all.map((one) => (one as HTMLImageElement).src))).filter(
        (src) => !src.includes('assets'),
      ).length;
    await page.clock.runFor(1000);
    expect(await lost()).toBe(0);
    await page.unroute(pictures);
    // Lets a minute pass on the page's clock, so that timers for another attempt fire without a
    // real wait. The replies still take real time, which is why the count is then polled.
    await page.clock.runFor(60_000);
    await expect.poll(lost).toBeGreaterThan(0);
    expectedErrors();
  });
}

test('a remembered user can open the app while the server fails', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const page = await openApp('/logged-out/login', { user: null });
  await page.getByRole('textbox', { name: 'Email' }).fill('coach@kestrova.test');
  await page.locator('input[type=password]').fill('practice');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect.poll(() => page.url()).toMatch(/\/app\/home$/);
  await page.reload();
  await expect(page.getByRole('heading').first()).toBeVisible();
  const action = 'drills/iphone/app2010/properties.jsp';
  // A single failure could be covered up by a second attempt, so the next 20 requests for this
  // address get status 500.
  await control('next', { action, status: 500, times: 20 });
  await page.reload();
  await expect(page.getByRole('heading').first()).toBeVisible();
  expect(page.url()).toMatch(/\/app\/home$/);
  // Proves that the page did meet the failure; otherwise the test would also pass if the app never
  // asked for this address.
  expect(expectedErrors().join()).toContain('500');
});

test('drills that were read before can be opened without a server, even after a reload', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/drills/Hockey', { width: 1280 });
  const drills = new DrillsPage(page);
  await drills.category('Passing & Receiving').click();
  await drills.drill('Five Against Two').click();
  const text = page.getByText('The five keep the ball with two touches').last();
  await expect(text).toBeVisible();
  // The reload below would cancel whatever is still being stored.
  await expect.poll(() => isStored(page, 'five-against-two')).toBe(true);
  // The app's own files are stored on the phone, so only requests to the server fail.
  const isAsked = ({ pathname }: URL) => /^\/+(drills|ltad|Login)/.test(pathname);
  // The expression is tied to the start of the path: `/drills/x.do` is aborted, but a page address
  // such as `/app/drills/Hockey` passes, so the reload itself still works.
  await page.route(isAsked, (route) => route.abort('internetdisconnected'));
  await page.reload();
  await expect(drills.drill('Five Against Two')).toBeVisible();
  await expect(drills.heading('Five Against Two').first()).toBeVisible();
  await expect(text).toBeVisible();
  expectedErrors();
});

/**
 * For each page: the request that fails, the missing part as the message names it, and a text that
 * appears once it has loaded.
 */
const LATE_PARTS = {
  community: ['PublicCustomPracticeCounts.do', 'The categories', 'Passing & Receiving'],
  helpCenter: ['faq.json', 'Some of the questions', 'Plans and folders'],
  'answers/open/52005': ['GetContent.do', 'The attachments', 'Passes That Beat a Press'],
};

for (const [address, [action, part, arrived]] of Object.entries(LATE_PARTS)) {
  test(`${part} can be loaded again after an error`, async ({ openApp, expectedErrors }) => {
    const page = await openApp('/app/home', { width: 1280 });
    const asked = `**/${action}*`;
    await page.route(asked, (route) => route.abort());
    await page.goto(new URL(`/app/${address}`, page.url()).href);
    const message = page.locator('app-page-message', { hasText: `${part} did not load` });
    await expect(message.first()).toBeVisible();
    // Has to come before the click, or the new attempt would be aborted as well.
    await page.unroute(asked);
    await message.first().getByRole('button', { name: 'Try again' }).click();
    await expect(page.getByText(arrived).first()).toBeVisible();
    await expect(message).toHaveCount(0);
    expectedErrors();
  });
}

test('a page that has loaded stays usable when every request fails', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/drills/Hockey/shooting', { width: 1280 });
  const drills = new DrillsPage(page);
  await expect(drills.drill('Rebound Alley')).toBeVisible();
  // Wait for the code that shows messages, which loads after the first page.
  await page.waitForLoadState('networkidle');
  await page.route('**', (route) => route.abort('failed'));
  const assistant = scriptWith('selectors:[[`app-bot`');
  // The console is searched for the script's name without punctuation: `chunk-A1.js` would become
  // `chunkA1js`.
  const reported = assistant.replace(/\W/g, '');
  // Not awaited yet, because the line can be written as soon as the button is clicked, and a wait
  // that started later would miss it.
  const hasFailed = page.waitForEvent('console', (line) => line.text().includes(reported));
  await drills.drill('Rebound Alley').click();
  await page.getByRole('button', { name: 'Assistant' }).click();
  await hasFailed;
  await expect(page.getByText('This page did not load').first()).toBeVisible();
  await expect(drills.drill('Rebound Alley')).toBeVisible();
  // Some browsers never request a script again that has failed.
  await page.route(`**/${assistant}`, (route) => route.abort());
  // The app may still be looking for the server. If that answered now, the app would take the parts
  // for gone and reload the page.
  await page.route(new URL('/', page.url()).href, (route) => route.abort());
  // Removes only the route registered with this same pattern. The two narrower ones were added
  // before, so there is no moment in which the script or the start page gets through.
  await page.unroute('**');
  await page.getByRole('button', { name: 'Assistant' }).click();
  await expect(page.locator('app-bot')).toBeVisible();
  expectedErrors();
});
