/*
 * Tests the app as it behaves inside a phone's native shell. Each test opens it with `phone: true`
 * and presses its Continue button on the way. Native effects are read back as lists of calls, and
 * what the phone would report is sent in as events. Where the order of two things matters, a test
 * holds back a request or counts from a fixed point, so that the result doesn't depend on speed.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { DrillPage, FIRST_DRILL } from './pages/drill.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlayerPage } from './pages/player.page.ts';
import { emit, filesOf, nativeCalls } from './support/phone.ts';
import { expect, test } from './support/test.ts';

test('the phone app opens links, makes room for the keyboard and hides its splash screen', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { phone: true });
  await expect(page.getByRole('heading').first()).toBeVisible();
  await expect.poll(() => nativeCalls(page)).toContain('StatusBar.setStyle');
  await expect.poll(() => nativeCalls(page)).toContain('SplashScreen.hide');
  // The whole list is compared, so a second `show` or `hide` would fail, too.
  expect((await nativeCalls(page)).filter((call) => call.startsWith('SplashScreen'))).toEqual([
    'SplashScreen.show',
    'SplashScreen.hide',
  ]);

  await page.getByRole('button', { name: 'Continue' }).click();
  const menu = page.getByRole('button', { name: 'Menu', exact: true });
  await expect(menu).toBeVisible();
  const root = page.locator('html');
  // No real keyboard opens here, so its event is sent by hand. The height travels as a property of
  // the event and has to arrive in the style: 300 becomes `300px`.
  await page.evaluate(() =>
    dispatchEvent(Object.assign(new Event('keyboardWillShow'), { keyboardHeight: 300 })),
  );
  await expect.poll(() => root.getAttribute('class')).toContain('keyboardOpen');
  expect(await root.getAttribute('style')).toMatch(/--app-keyboard-height: ?300px/);
  await expect(menu).toBeHidden();
  await page.evaluate(() => dispatchEvent(new Event('keyboardWillHide')));
  await expect.poll(() => root.getAttribute('class')).not.toContain('keyboardOpen');
  await expect(menu).toBeVisible();

  // The host comes from the running page, so that the links lead to the same server.
  const site = new URL(page.url()).host;
  await emit(page, 'App.appUrlOpen', { url: `https://${site}/kv/app/plans?fromSport=Netball` });
  // Nothing waits between the two links, so this one can arrive while the first is still opening.
  // The app has to end at the later one.
  await emit(page, 'App.appUrlOpen', { url: `https://${site}/kv/app/answers/open/52005` });
  await expect.poll(() => page.url()).toMatch(/\/app\/answers\/open\/52005$/);
});

test('a video stays in view while the user comments on it, and stops if the keyboard leaves no room for it', async ({
  openApp,
}) => {
  const page = await openApp(FIRST_DRILL, { phone: true });
  await page.getByRole('button', { name: 'Continue' }).click();
  await new DrillPage(page).use('Comment');
  const player = new PlayerPage(page);
  await player.playOn();
  // The video has to be playing first, or "paused" at the end would prove nothing.
  await expect.poll(() => player.videoState()).toContain('playing');
  await page.getByPlaceholder('Write a comment...').click();
  await page.evaluate(() => dispatchEvent(new Event('keyboardWillShow')));
  await expect(page.locator('html.keyboardOpen')).toBeVisible();
  await expect(player.video()).toBeVisible();
  // The open keyboard alone must not hide the video. Only this lower window takes its room away,
  // and then it has to stop instead of playing on unseen.
  await page.setViewportSize({ width: 390, height: 500 });
  await expect(player.video()).toBeHidden();
  await expect.poll(() => player.videoState()).toContain('paused');
});

test('two people who use the same phone have separate clipboards', async ({ openApp }) => {
  const page = await openApp('/app/home', { user: 'colleague@kestrova.test', phone: true });
  const clipboard = new ClipboardPage(page);
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(clipboard.titles).toHaveCount(3);
  await clipboard.close();
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await expect(frame.sideMenu().getByText('Maya').first()).toBeVisible();
  let answer = () => {};
  // The function given to a promise runs at once, so `answer` already resolves it when the route
  // below is set.
  const mayAnswer = new Promise<void>((resolve) => (answer = resolve));
  await page.route(/LogoutAction/, async (route) => {
    await mayAnswer;
    await route.continue();
  });
  // The logout request is held until `answer` is called. The phone therefore has to be
  // unregistered before the server replies, and a wait for that reply inside `logOut` would hang.
  await frame.logOut();
  await expect.poll(() => nativeCalls(page)).toContain('PushNotifications.unregister');
  answer();
  const entry = new EntryPage(page);
  await expect.poll(() => entry.path()).toBe('/welcome');
  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('coach@kestrova.test', 'practice');
  await frame.openSideMenu();
  await expect(frame.sideMenu().getByText('Robin Ashdown')).toBeVisible();
  // Loading the address anew also drops what the page held in memory.
  await page.goto(new URL(FIRST_DRILL, page.url()).href);
  await new DrillPage(page).use('Add to Clipboard');
  // An array checks the number as well: exactly one title, so none of the colleague's three came
  // along.
  await expect(clipboard.titles).toHaveText(['Give and Go into the Circle']);
});

test('the phone app signs the user in again after a restart, and opens even if the server fails', async ({
  openApp,
  control,
  requests,
}) => {
  const user = 'coach@kestrova.test';
  const page = await openApp('/logged-out/login', { user: null, phone: true });
  const entry = new EntryPage(page);
  await entry.logIn(user, 'practice');
  await entry.button('CONTINUE').click();
  await expect.poll(() => entry.path()).toBe('/app/home');
  await page.waitForLoadState('networkidle');
  // Wait until the app remembers that it has explained notifications. Only then does it register
  // the phone for them.
  await expect.poll(() => nativeCalls(page)).toContain('PushNotifications.register');
  await control('session', { user, do: 'drop' });
  // The login by hand is among the earlier requests, so count only from here.
  const start = (await requests()).length;
  await page.reload();
  const logins = async () =>
    (await requests()).slice(start).filter(({ address }) => /Login\.do/.test(address)).length;
  await expect.poll(logins).toBe(1);
  await expect(page.getByRole('heading').first()).toBeVisible();

  const action = 'drills/iphone/app2010/properties.jsp';
  // Two requests are to fail, so that a single repeat wouldn't hide the failure.
  await control('next', { action, status: 503, times: 2 });
  await page.reload();
  await new FramePage(page).openSideMenu();
  await expect(new FramePage(page).sideMenu().getByText('Robin Ashdown')).toBeVisible();
});

test('the phone app keeps a copy of each picked file until it is uploaded', async ({ openApp }) => {
  const page = await openApp('/app/folders/9', { phone: true });
  const folders = new FoldersPage(page);
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  await folders.button('Add to this folder').click();
  await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
  const video = readFileSync(
    join(import.meta.dirname, '../local-server/samples/media/netball-shot.mp4'),
  );
  // The two videos come without a MIME type, so the app can't rely on one.
  const files = ['one.mov', 'two.mov'].map((name) => ({ name, mimeType: '', buffer: video }));
  const letter = { name: 'letter.doc', mimeType: 'application/msword', buffer: video };
  await page.getByLabel('Files', { exact: true }).setInputFiles([...files, letter]);
  const cards = page.locator('app-file-selector article');
  await expect(cards).toHaveText(['one.mov', 'two.mov', 'letter.doc']);
  await expect(cards.last().locator('app-icon')).toBeVisible();
  // `writeFile` gets paths within the cache, but `deleteFile` gets full addresses. The prefix
  // makes the two lists comparable.
  const copies = (await filesOf(page, 'writeFile')).map((path) => `file:///cache/${path}`);
  // Files that shared a path would overwrite each other.
  expect(new Set(copies).size).toBe(3);
  await page.getByRole('button', { name: 'Upload' }).click();
  // Both lists are sorted, because the order in which the copies are deleted doesn't matter.
  await expect.poll(async () => (await filesOf(page, 'deleteFile')).sort()).toEqual(copies.sort());
});

test('with nothing stored but the login, the phone app shows the welcome page until the server works', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/logged-out/login', { user: null, phone: true });
  const entry = new EntryPage(page);
  await entry.logIn('coach@kestrova.test', 'practice');
  await entry.button('CONTINUE').click();
  await expect.poll(() => entry.path()).toBe('/app/home');
  await page.waitForLoadState('networkidle');
  await page.evaluate(async () => {
    // Without a version, the database opens as it is, and no upgrade starts.
    const request = indexedDB.open('kestrova');
    await new Promise((resolve) => (request.onsuccess = resolve));
    const items = request.result.transaction('items', 'readwrite').objectStore('items');
    const keys = items.getAllKeys();
    // The transaction stays open only while its own requests follow one another. Waiting for
    // anything else before the deletions would close it, and `delete` would throw.
    await new Promise((resolve) => (keys.onsuccess = resolve));
    // The login stays, so the app still knows its user but has no stored data to start with.
    for (const key of keys.result) if (key !== 'login') items.delete(key);
  });
  // Both the data and the new login fail, so the app can't get past the welcome page until the
  // routes are removed.
  await page.route(/(properties\.jsp|Login\.do)/, (route) => route.fulfill({ status: 500 }));
  await page.reload();
  await expect(page.getByRole('link', { name: 'Log in' })).toBeVisible();
  // The app tries again by itself.
  await page.unrouteAll();
  await expect.poll(() => entry.path()).toBe('/app/home');
  expectedErrors();
});
