/*
 * These Playwright tests drive the clipboard through page objects and compare what the browser
 * shows with what the local server holds in its store. Most steps act on the page, wait for the
 * titles to change, and then poll `stored`, because a change shows on the screen before it has
 * reached the server. Ids that a test needs later are read before it changes anything, so that an
 * expected order can be written as a rearrangement of them. Reloads and second pages check that a
 * change has outlived the page that made it.
 */
import { accountOf } from '../local-server/account/registration.ts';
import { planById } from '../local-server/planner/plan-store.ts';
import type { LocalServer } from '../local-server/server.ts';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { DrillPage } from './pages/drill.page.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { expect, sendEmptyReplies, reported, test } from './support/test.ts';

const user = 'colleague@kestrova.test';
/**
 * Their order counts: this is how the clipboard of `user` reads from top to bottom before a test
 * changes it.
 */
const [first, second, third] = [
  'Give and Go into the Circle',
  'Four-Corner Push Passing',
  'Third Player Run',
];

/** Returns the title and the drills' ids of a user's clipboard as the server has stored it. */
function stored({ store }: LocalServer, owner = user) {
  // The account holds only the clipboard's id; the plan itself is looked up anew at each call, so
  // the function can be polled. If no plan is found, the result is an undefined title and an empty
  // list.
  const clipboard = planById(store, Number(accountOf(store, owner)?.user['clipboardId']));
  const entries: { practiceVariant: { practiceVariantId: number } }[] =
    clipboard?.sessionPractices ?? [];
  // The ids keep the order of the entries, so comparing the arrays checks the order as well as the
  // contents.
  const drills = entries.map(({ practiceVariant }) => practiceVariant.practiceVariantId);
  return { title: clipboard?.title, drills };
}

for (const width of [390, 1280]) {
  test(`changes to the clipboard at ${width} px appear on another device`, async ({
    openApp,
    server,
  }) => {
    // The third id isn't needed, because that drill is removed before the store is compared.
    const [one, two] = stored(server).drills;
    const page = await openApp('/app/drills/Hockey', { user, width });
    const clipboard = new ClipboardPage(page);
    await expect(clipboard.titles).toHaveText([first, second, third]);
    await clipboard.moveDown(first);
    await expect(clipboard.titles).toHaveText([second, first, third]);
    // Neither `moveOn` call names a drill: both go on with the one just moved. ArrowUp brings
    // `first` back to the top, and ArrowDown puts it second again.
    await clipboard.moveOn('ArrowUp');
    await expect(clipboard.titles).toHaveText([first, second, third]);
    await clipboard.moveOn('ArrowDown');
    await clipboard.name().fill('Thursday, under 14');
    await clipboard.remove(third);
    await expect(clipboard.titles).toHaveText([second, first]);
    // With the last drill gone, the focus has to land on the handle of the drill that is now last,
    // so a keyboard user keeps their place.
    await expect(clipboard.button(`Move ${first}`)).toBeFocused();
    const changed = { title: 'Thursday, under 14', drills: [two, one] };
    // Title and order are compared as one object, so the poll ends only when both changes are in
    // the store.
    await expect.poll(() => stored(server)).toEqual(changed);

    // The second device gets the other width of the pair: 1670 - 390 = 1280, and 1670 - 1280 =
    // 390.
    const elsewhere = new ClipboardPage(await openApp('/app/home', { user, width: 1670 - width }));
    await expect(elsewhere.titles).toHaveText([second, first]);
    await expect(elsewhere.name()).toHaveValue('Thursday, under 14');

    await elsewhere.moveDown(second);
    await expect.poll(() => stored(server).drills).toEqual([one, two]);
    // The first page still shows the old order here. The event imitates a return to its tab, after
    // which it must take over the newer order even though a handle has just been tapped.
    await clipboard.tapHandle(second);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await expect(clipboard.titles).toHaveText([first, second]);
    // This is checked once, without polling: the first page must not have written its older order
    // back to the server.
    expect(stored(server).drills).toEqual([one, two]);

    await elsewhere.startNew();
    await expect(elsewhere.titles).toHaveText([]);
    await expect.poll(() => stored(server).drills).toEqual([]);
    // An empty list would satisfy the next check even before the page had loaded anything, so the
    // reload first waits for the network to go quiet.
    await page.reload({ waitUntil: 'networkidle' });
    await expect(clipboard.titles).toHaveText([]);
  });
}

for (const width of [390, 1280]) {
  test(`a coach adds a drill to the clipboard from its menu at ${width} px`, async ({
    openApp,
    server,
  }) => {
    const drill = await DrillPage.open(openApp, { width });
    await drill.use('Add to Clipboard');
    const clipboard = new ClipboardPage(drill.page);
    await expect(clipboard.titles).toHaveText([first]);
    // The owner is named because `stored` otherwise reads the clipboard of `user`. Waiting for the
    // store also keeps the reload below from cutting off the save.
    await expect.poll(() => stored(server, 'coach@kestrova.test').drills).toHaveLength(1);
    await drill.page.reload();
    await expect(clipboard.titles).toHaveText([first]);
  });
}

test('a related drill added in its window leaves the clipboard behind the window closed', async ({
  openApp,
}) => {
  const { page } = await DrillPage.open(openApp);
  await page.locator('app-drills-related').getByText(second).first().click();
  const related = page.locator('#relatedModal');
  await related.getByRole('button', { name: 'Use this drill' }).click();
  await new DrillPage(page).menuEntry('Add to Clipboard').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await related.getByRole('button', { name: 'Close' }).click();
  // A count of zero passes at once if nothing has been drawn yet, so the test first waits for a
  // button of the page that must be usable again.
  await expect(page.getByRole('button', { name: 'Menu', exact: true })).toBeVisible();
  await expect(new ClipboardPage(page).titles).toHaveCount(0);
});

// `as const` keeps `by` as the literals 'finger' and 'mouse'; otherwise its type would widen to
// string.
for (const { by, width } of [
  { by: 'finger', width: 390 },
  { by: 'mouse', width: 1280 },
] as const) {
  test(`a coach reorders the clipboard by ${by}`, async ({ openApp, server }) => {
    const [one, two, three] = stored(server).drills;
    const page = await openApp('/app/home', { user, width });
    const clipboard = new ClipboardPage(page);
    await expect(clipboard.titles).toHaveText([first, second, third]);
    await clipboard.drag(third, first, by);
    await expect(clipboard.titles).toHaveText([third, first, second]);
    // The last drill was dropped on the first, so the ids 1, 2, 3 become 3, 1, 2. The reload waits
    // for this to be stored.
    await expect.poll(() => stored(server).drills).toEqual([three, one, two]);
    await page.reload();
    await expect(clipboard.titles).toHaveText([third, first, second]);
  });
}

test('a finger swipes the clipboard away and back, with all its drills, or gives up halfway', async ({
  openApp,
}) => {
  // Ionic's own swipe for Back works only in the phone app.
  const page = await openApp('/app/home', { user, phone: true });
  await page.getByRole('button', { name: 'Continue' }).click();
  const clipboard = new ClipboardPage(page);
  await expect(clipboard.titles).toHaveText([first, second, third]);
  await expect(page.locator('app-right-menu .open')).toBeVisible();
  // Menus can't be swiped while a dialog is open.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  const isOpen = page.locator('html.clipboardOpen');
  // This swipe covers 118 px and must leave the clipboard open; the next one covers 298 px and
  // must close it. On the way back, 115 px is too little and 335 px is enough.
  await clipboard.dragFrom([32, 600], [150, 600], 'finger', true);
  await expect(isOpen).toBeAttached();
  await clipboard.dragFrom([32, 600], [330, 600], 'finger');
  await expect(clipboard.titles.first()).toBeHidden();
  // The page can't be used while the clipboard counts as open.
  await clipboard.dragFrom([385, 600], [270, 600], 'finger', true);
  await expect(isOpen).not.toBeAttached();
  await clipboard.dragFrom([385, 600], [50, 600], 'finger');
  await expect(clipboard.titles.first()).toBeInViewport();
  await expect(clipboard.titles).toHaveText([first, second, third]);
});

test('a mouse that is dragged over the page leaves the clipboard beside it open', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user, width: 1400 });
  const clipboard = new ClipboardPage(page);
  await expect(page.locator('app-right-menu .open')).toBeVisible();
  // The mouse travels 400 px, further than the finger swipe that closes the clipboard in the phone
  // app. The reordering that follows can succeed only if the panel is still open.
  await clipboard.dragFrom([500, 270], [900, 270], 'mouse');
  // A second drag can't begin before the panel has stopped moving.
  await clipboard.drag(third, first, 'mouse');
  await expect(clipboard.titles).toHaveText([third, first, second]);
});

test('a coach reorders the clipboard with buttons, without dragging or arrow keys', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user });
  const clipboard = new ClipboardPage(page);
  await expect(clipboard.titles).toHaveText([first, second, third]);
  const handle = clipboard.button(`Move ${first}`);
  // Playwright's `tap` sends touch events and throws in a browser context without touch support.
  await handle.tap();
  const menu = page.locator('ion-popover.moving');
  // The menu stays open between the clicks, which take the drill from place 1 to 2 and then to 3.
  await menu.getByRole('button', { name: 'Down' }).click();
  await menu.getByRole('button', { name: 'Down' }).click();
  await expect(menu.getByText('3 of 3')).toBeVisible();
  await menu.getByRole('button', { name: 'Done' }).click();
  await expect(clipboard.titles).toHaveText([second, third, first]);
  // The handle is located by the drill's title and not by its position, so the same locator finds
  // it in its new place.
  await expect(handle).toBeFocused();
});

test('the first drill added after a sign-in through the form stays open', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  await new EntryPage(page).logIn('coach@kestrova.test', 'practice');
  await new FramePage(page).choose('Drills');
  const drills = new DrillsPage(page);
  await drills.category('Passing & Receiving').click();
  await drills.drill(first).click();
  await new DrillPage(page).use('Add to Clipboard');
  const clipboard = new ClipboardPage(page);
  await expect(clipboard.titles).toHaveText([first]);
  await expect.poll(() => stored(server, 'coach@kestrova.test').drills).toHaveLength(1);
  // The open drill is checked last, once the save is over, so it must have stayed open throughout.
  await expect(clipboard.savingSign()).toHaveCount(0);
  await expect(drills.openDrill()).toHaveText(first);
});

test('the options of a drill stay open while the clipboard is saved', async ({
  openApp,
  control,
}) => {
  const drill = await DrillPage.open(openApp, { width: 1280 });
  // The delay is set after the drill has opened and before the drill is added, so it applies to
  // this save. It leaves 1.5 seconds in which to open the options while saving is still under way.
  await control('next', { action: 'drills/Planner/Save.do', delayMs: 1500 });
  await drill.use('Add to Clipboard');
  const clipboard = new ClipboardPage(drill.page);
  const options = clipboard.button(`Options for ${first}`);
  await expect(options).toHaveAttribute('aria-expanded', 'false');
  await clipboard.openOptions(first);
  await expect(clipboard.savingSign()).toHaveCount(0);
  await expect(options).toHaveAttribute('aria-expanded', 'true');
  await clipboard.removeButton(first).click();
  await expect(clipboard.titles).toHaveText([]);
});

test('a drill added offline is still on the clipboard after a restart, and is saved later', async ({
  openApp,
  expectedErrors,
}) => {
  const drill = await DrillPage.open(openApp, { width: 1280 });
  const { page } = drill;
  const clipboard = new ClipboardPage(page);
  // The app's own files are stored on the phone, so only requests to the server fail.
  const isAsked = ({ pathname }: URL) => /^\/+(drills|ltad|Login)/.test(pathname);
  // Paths such as /drills/Planner/Save.do are cut off, while /app/home still loads. `unroute`
  // needs this same function object to lift the block.
  await page.route(isAsked, (route) => route.abort('internetdisconnected'));
  await drill.use('Add to Clipboard');
  await expect(clipboard.titles).toHaveText([first]);
  await expect(page.getByText('Your other drills did not load')).toBeVisible();
  // The server can't be reached during this reload, so the drill must come from what the app has
  // kept on the device.
  await page.reload();
  await expect(clipboard.titles).toHaveText([first]);
  // If the reload interrupted a save, the app waits 30 seconds before it saves again.
  const saved = page.waitForResponse(/Save\.do/, { timeout: 60_000 });
  await page.unroute(isAsked);
  await page.reload();
  await saved;
  const elsewhere = new ClipboardPage(await openApp('/app/home'));
  await expect(elsewhere.titles).toHaveText([first]);
  expectedErrors();
});

test('the clipboard can be printed, shared and edited as a plan', async ({ control, openApp }) => {
  await sendEmptyReplies(control, 'ClearClipboard');
  const page = await openApp('/app/folders', { user, width: 1280 });
  const clipboard = new ClipboardPage(page);
  await expect(clipboard.titles).toHaveText([first, second, third]);
  // The wait must start before the click and be awaited after it: awaiting it here would block the
  // click that causes the download.
  const download = page.waitForEvent('download');
  await clipboard.use('Print / PDF');
  expect((await download).suggestedFilename()).toMatch(/\.pdf$/);
  await clipboard.use('Share Plan');
  await page.locator('.share-session-modal').getByRole('button', { name: 'Close' }).click();
  await clipboard.use('Edit as Plan');
  // The match is case-sensitive, and the planner has the title in capitals.
  await expect(page.locator('lib-planner')).toContainText(first.toUpperCase());
});

test("users who have never opened the clipboard's options are shown them once", async ({
  openApp,
  server,
}) => {
  // Removing the record before the page opens makes this user one who has never used the options.
  delete accountOf(server.store, user)?.actions['usedClipboardOptionsButton'];
  const page = await openApp('/app/home', { user, width: 1280, clock: true });
  const clipboard = new ClipboardPage(page);
  const choice = page.getByRole('button', { name: 'Edit as Plan' });
  const reading = page.getByRole('button', { name: 'Change sport' });
  // The focus is placed before the options appear, to show that their opening doesn't move it.
  await reading.focus();
  await expect(choice).toBeVisible();
  expect(await reported(page)).toContain('opened_clipboard_options');
  await expect(reading).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(choice).toHaveCount(0);
  const isRecorded = () => !!accountOf(server.store, user)?.actions['usedClipboardOptionsButton'];
  await expect.poll(isRecorded).toBe(true);
  // The listener must be in place before the reload, because the event is raised only when a
  // socket opens. The promise resolves once a frame from the server mentions the recorded action;
  // the template string turns text and Buffer payloads alike into text.
  const known = new Promise<void>((resolve) => {
    const look = ({ payload }: { payload: string | Buffer }) =>
      void (`${payload}`.includes('usedClipboardOptionsButton') && resolve());
    page.on('websocket', (socket) => socket.on('framereceived', look));
  });
  await page.reload();
  await expect(clipboard.titles).toHaveCount(3);
  // Moving the clock on by 5 seconds gives a delayed opening its chance, so that the missing event
  // below means something.
  await page.clock.fastForward(5000);
  await known;
  expect(await reported(page)).not.toContain('opened_clipboard_options');
});

test('the clipboard opens by itself without taking the focus from the search box', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user, width: 1280 });
  // An init script runs only on later page loads, before the page's own scripts, which is why the
  // page is reloaded afterwards.
  await page.addInitScript(() => {
    const search = () => document.querySelector<HTMLElement>('app-search-box input')?.focus();
    addEventListener('ionWillOpen', search);
    // The timeout sets the mark only after the other handlers of this event have run, so a focus
    // change made in them has already happened when the test goes on.
    addEventListener('ionDidOpen', () => setTimeout(() => (document.body.dataset['open'] = '')));
  });
  await page.reload();
  await page.locator('body[data-open]').waitFor();
  await expect(new ClipboardPage(page).titles).toHaveCount(3);
  await expect(page.locator('app-search-box').getByRole('searchbox')).toBeFocused({
    timeout: 2000,
  });
});
