/*
 * Checks signing in and what surrounds it: reaching the page that was asked for, keeping work that
 * was just typed, and coping with storage that is busy, blocked or slow and with a lost
 * connection. Several tests replace browser functions inside the page, and the timing of this
 * matters: some changes are made in the loaded page, others by a script that runs before the app
 * starts. Results are read from the page, from the server's store or from its request log.
 */
import { threads } from '../local-server/answers/answers.ts';
import { plans } from '../local-server/planner/plan-store.ts';
import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { DrillPage, FIRST_DRILL } from './pages/drill.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { isStored } from './support/device-store.ts';
import { untilQuiet } from './support/quiet.ts';
import { expect, test } from './support/test.ts';

const user = 'coach@kestrova.test';

for (const width of [390, 1280]) {
  test(`after a sign-in through the form at ${width} px, a drill stays open while the clipboard is saved`, async ({
    openApp,
    control,
    server,
  }) => {
    const page = await openApp('/logged-out/login', { user: null, width });
    await new EntryPage(page).logIn(user, 'practice');
    await expect(page).toHaveURL(/app\/home/);
    // The sign-in pages are removed, with the password that was typed there.
    await expect(page.locator('app-login, app-logged-out')).toHaveCount(0);
    // Moves to the drill without loading the page, so that the app goes on with the state it has
    // from the sign-in form. A real load would start it afresh and miss what is tested.
    await page.evaluate((address) => {
      // With another state, this might look like a step back, which would only close the phone's
      // round menu.
      history.pushState(history.state, '', address);
      dispatchEvent(new PopStateEvent('popstate'));
    }, FIRST_DRILL);
    const drill = new DrillPage(page);
    // A first drill on the clipboard and a renewed session both publish the user's record again.
    await drill.use('Add to Clipboard');
    const clipboard = new ClipboardPage(page);
    await expect(clipboard.titles).toHaveText(['Give and Go into the Circle']);
    // The first save has to be over, so that the session is lost before the change of name and not
    // in the middle of the save.
    await expect(clipboard.savingSign()).toHaveCount(0);
    await control('session', { user, do: 'drop' });
    await clipboard.name().fill('Thursday');
    // Reads the titles from the server's store, because the page would show the new name even if
    // it had not been saved.
    const titles = () => plans(server.store).map(({ title }) => title);
    await expect.poll(titles).toContain('Thursday');
    await expect(page).toHaveURL(new RegExp(FIRST_DRILL));
  });
}

// Each row holds a description for the test's name, the address to open and a text that only has
// to appear after the sign-in.
for (const [what, address, text] of [
  ['a mailed folder', '/app/index.jsp#folders/990101', 'Autumn, week 1'],
  ['a question', '/app/answers/open/52002', 'Shooting Practice With One Goalkeeper'],
]) {
  test(`a visitor who opens ${what} gets there by signing in`, async ({ openApp }) => {
    const page = await openApp(address, { user: null });
    const entry = new EntryPage(page);
    await page.getByText('Log in', { exact: true }).click();
    await entry.logIn(user, 'practice');
    await expect(page.getByText(text).first()).toBeVisible();
  });
}

test("a picture in a question can't sign out its readers", async ({
  openApp,
  requests,
  server,
}) => {
  for (const { question } of threads(server.store)) {
    // The bold text is a sign that the message has been put into the page. Without it, an empty
    // list of sign-outs could mean that the picture was never there.
    question.message += '<img src="/drills/LogoutAction.do"><b>Read me</b>';
  }
  const { page } = await DrillPage.open(openApp, { width: 1280 });
  await expect(page.getByText('Read me').first()).toBeAttached();
  // Gives a request for the picture time to reach the log before that is searched.
  await page.waitForLoadState('networkidle');
  const asked = (await requests()).map(({ address }) => address);
  expect(asked.filter((address) => address.includes('Logout'))).toEqual([]);
});

test('a title typed just before a reload is kept, even if the device’s storage is busy', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user: 'colleague@kestrova.test', width: 1280 });
  const clipboard = new ClipboardPage(page);
  await expect(clipboard.titles).toHaveCount(3);
  // The function is sent to the page as text, so it can use only what the browser offers and
  // nothing from this module.
  await page.evaluate(keepStoreBusy);
  await clipboard.name().fill('Under 14, Monday');
  // Follows the typing without any wait, so the title has to survive although a write to the
  // database can't get through.
  await page.reload();
  await expect(clipboard.name()).toHaveValue('Under 14, Monday');
});

/** Keeps others from writing to the storage until the page ends. */
function keepStoreBusy(): Promise<void> {
  return new Promise((resolve) => {
    const opening = indexedDB.open('kestrova');
    opening.onsuccess = () => {
      // Transactions that write to the same store run one after another, so others wait as long as
      // this one lives. The store has to exist already, because a transaction on a missing one
      // throws.
      const items = opening.result.transaction('items', 'readwrite').objectStore('items');
      // A transaction ends when it has no more requests. Each count therefore starts the next one,
      // which keeps it open. The first call resolves the promise, so the test goes on only when
      // the store is held; later calls change nothing.
      const goOn = () => {
        resolve();
        items.count().onsuccess = goOn;
      };
      items.count().onsuccess = goOn;
    };
  });
}

test('a tab that blocks the device’s storage stops no other, and unsaved work is stored when it has closed', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/logged-out', { user: null, width: 1280 });
  const blocking = await page.context().newPage();
  // A page of the same origin shares the database, so it can block the app's storage from a
  // separate tab.
  await blocking.goto(`${server.origin}/local/`);
  await blocking.evaluate(keepStoreBusy);
  await page.goto(`${server.origin}/logged-out/login`);
  await new EntryPage(page).logIn(user, 'practice');
  const planner = new PlannerPage(page);
  await planner.begin('Monday', 'Simple');
  await planner.write('Venue', 'Pitch 4');
  await page.reload();
  await planner.waiting('Monday').click();
  await expect(planner.editor()).toContainText('Pitch 4');
  await planner.write('Equipment', 'Cones');

  // Closing the tab ends its endless transaction, and the writes that were waiting can go ahead.
  await blocking.close();
  // The reload must wait for this, so that the text read afterwards can come from the storage.
  await expect.poll(() => isStored(page, 'unsaved plan')).toBe(true);
  await page.reload();
  await planner.waiting('Monday').click();
  await expect(planner.editor()).toContainText('Cones');
});

test('without a connection, the login asks the user to check that, not the password', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/logged-out/login', { user: null });
  const entry = new EntryPage(page);
  await expect(entry.field('EMAIL')).toBeVisible();
  // Only now, because the form itself has to be loaded through the connection.
  await page.context().setOffline(true);
  await entry.logIn(user, 'practice');
  await expect(page.getByRole('alertdialog')).toContainText('Kestrova could not be reached');
  await page.context().setOffline(false);
  await page.getByRole('button', { name: 'OK' }).click();
  // The fields aren't filled in again, so this works only if they have kept their values.
  await entry.button('Log In').click();
  await expect.poll(() => entry.path()).toBe('/app/home');
  expectedErrors();
});

test('the app works in a browser that forbids storage', async ({ openApp }) => {
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  // An init script runs before the page's own scripts, but only from the next load on, hence the
  // reload.
  await page.addInitScript(forbidStorage);
  await page.reload();
  const entry = new EntryPage(page);
  await entry.logIn(user, 'wrong');
  await expect(page.getByRole('alertdialog')).toContainText('are your details correct?');
  await page.getByRole('alertdialog').getByRole('button').first().click();
  await entry.logIn(user, 'practice');
  await expect(page).toHaveURL(/app\/home/);
  const planner = new PlannerPage(page);
  await planner.begin('Monday', 'Simple');
  await planner.write('Venue', 'Pitch 4');
  await planner.save();
  await planner.close();
  const board = new ChalkboardPage(page);
  await board.begin('Press', 'Full Pitch');
  await board.ready();
  await board.leave();
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await frame.logOut();
  await expect(page).toHaveURL(/welcome/);
  await expect(page.getByText('Log in', { exact: true })).toBeVisible();
});

/**
 * Acts like a browser that blocks all cookies: any use of storage throws, and tabs can't share
 * anything.
 */
function forbidStorage(): void {
  const forbid = () => {
    throw new DOMException('Access is denied for this document.', 'SecurityError');
  };
  for (const name of ['localStorage', 'sessionStorage']) {
    // With a getter that throws, even reading window.localStorage fails, before any of its methods
    // is called.
    Object.defineProperty(window, name, { get: forbid });
  }
  Object.assign(IDBFactory.prototype, { open: forbid, deleteDatabase: forbid, databases: forbid });
  // These methods return promises, so the async function turns the exception into a rejection. The
  // database functions above throw at once instead.
  LockManager.prototype.request = async () => forbid();
  LockManager.prototype.query = async () => forbid();
}

test('the login can be sent as soon as the browser has filled in a saved password', async ({
  openApp,
}) => {
  const page = await openApp('/logged-out/login', { user: null });
  const send = new EntryPage(page).button('Log In');
  await expect(send).toBeDisabled();
  const tools = await page.context().newCDPSession(page);
  // The order matters, because the CSS domain can be enabled only after the DOM domain.
  for (const domain of ['DOM', 'CSS'] as const) await tools.send(`${domain}.enable`);
  const { root } = await tools.send('DOM.getDocument');
  const fields = { nodeId: root.nodeId, selector: 'app-login input' };
  // Marks the inputs as filled in by the browser without giving them a value or sending an event.
  // The button can thus become enabled only if the app notices the mark itself.
  for (const nodeId of (await tools.send('DOM.querySelectorAll', fields)).nodeIds)
    await tools.send('CSS.forcePseudoState', { nodeId, forcedPseudoClasses: ['autofill'] });
  await expect(send).toBeEnabled();
});

test('a page that the user opens right after signing in stays, even if the device is slow', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  // Holds back the page to restore until the test has opened another one.
  await page.evaluate(() => {
    const { get } = IDBObjectStore.prototype;
    // A function and not an arrow, because this has to be the store on which get was called.
    IDBObjectStore.prototype.get = function (key) {
      if (key !== 'lastPage') return get.call(this, key);
      // Stands in for a request that doesn't finish: it only takes the success handler and puts it
      // on the window, where the test calls it later.
      return {
        set onsuccess(report: () => void) {
          Object.assign(window, { report });
        },
      } as unknown as IDBRequest;
    };
  });
  await new EntryPage(page).logIn(user, 'practice');
  await new FramePage(page).choose('Plans');
  await expect(page).toHaveURL(/plans/);
  await page.evaluate(() => (window as unknown as { report: () => void }).report());
  // A late jump to the restored page would send requests, so the address is checked again when
  // these have ended.
  await untilQuiet(requests);
  await expect(page).toHaveURL(/plans/);
});
