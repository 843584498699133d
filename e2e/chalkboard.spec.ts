import type { Page } from '@playwright/test';
import { sketches } from '../local-server/sketches/sketch.ts';
import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { expect, loseAnswers, test } from './support/test.ts';

test('a coach draws a drill on a phone, and it looks the same when it is opened again', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { menu: true });
  const board = new ChalkboardPage(page);
  await board.begin('Overlap on the wing', 'Full Pitch');
  await board.ready();

  await board.press('Equipment', 'Arrow Players', 'Red Arrow Player');
  for (const x of [60, 110, 160, 210]) await board.draw([x, 300]);
  await board.press('Done', 'Equipment', 'Arrow Players', 'Blue Arrow Player');
  for (const x of [70, 120, 170, 220]) await board.draw([x, 200]);
  // The second button comes up almost where the first one was pressed.
  await board.press('Done', 'Lines/Shapes', 'Curved Lines');
  await expect(page.getByRole('button', { name: 'Curved Line', exact: true })).toBeVisible();
  await board.press('Straight Lines');
  const lines = [
    ['Straight Line', [72, 310], [120, 310]],
    ['Straight Line', [124, 312], [170, 312]],
    ['Straight Line', [174, 310], [220, 310]],
    ['Dribble Line', [72, 300], [90, 150]],
    ['Shot Line', [222, 300], [190, 80]],
  ] as const;
  for (const [tool, from, to] of lines) {
    await board.press(tool);
    await board.draw(from, to);
    await board.letGo();
  }
  await board.press('Areas', 'Rectangle Area');
  await board.draw([240, 260], [310, 330]);
  // Quick fingers go from the stroke to the next button at once.
  await board.press('Done', 'Text');
  await page.getByPlaceholder('Type your text').fill('Overlap');
  await board.press('Confirm the text');
  await board.letGo();

  const drawn = await board.picture();
  await board.leave('Save & Exit');
  await board.edit();
  await expect(board.title).toHaveText('Overlap on the wing');
  await expect.poll(() => board.picture()).toBe(drawn);
});

test('nothing drawn is lost by a failed save, the way back or a reload', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Press', 'Full Pitch');
  await board.ready();
  await board.press('Lines/Shapes');
  await board.draw([100, 200], [300, 260]);
  await board.letGo();
  const drawn = await board.picture();

  await control('next', { action: 'drills/SaveCustomPractice.do', status: 500, times: 1 });
  await board.leave('Save & Exit');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(await board.picture()).toBe(drawn);
  expectedErrors();

  await page.goBack();
  await expect(page.getByRole('alertdialog')).toContainText('You have unsaved changes');
  await page.keyboard.press('Escape');
  expect(await board.picture()).toBe(drawn);

  // The browser asks first; this coach leaves all the same.
  page.on('dialog', (dialog) => dialog.accept());
  await page.reload();
  await board.begin('Another', 'Full Pitch');
  await page.getByRole('button', { name: 'Carry on' }).click();
  await board.ready();
  await expect(board.title).toHaveText('Press');
  await expect.poll(() => board.picture()).toBe(drawn);
});

async function drawLine(board: ChalkboardPage, y: number): Promise<void> {
  await board.press('Lines/Shapes');
  await board.draw([100, y], [300, y + 60]);
  await board.letGo();
}

test('unsaved drawings stay apart by tab, and out of the next person’s sight', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const other = await page.context().newPage();
  await other.goto(page.url());
  const begin = async (tab: Page, name: string) => {
    await tab.bringToFront();
    const board = new ChalkboardPage(tab);
    await board.begin(name, 'Full Pitch');
    return board;
  };
  for (const tab of [page, other]) {
    tab.on('dialog', (dialog) => dialog.accept());
    const board = await begin(tab, tab === page ? 'Corner' : 'Press');
    await board.ready();
    await drawLine(board, 200);
  }
  await other.reload();

  const frame = new FramePage(other);
  const signInAs = async (user: string) => {
    await frame.openSideMenu();
    await frame.logOut();
    await other.waitForURL(/welcome/);
    // The tab that was still drawing leaves, too.
    await expect(page.locator('lib-chalk-board')).toHaveCount(0);
    await other.goto(new URL('/logged-out/login', other.url()).href);
    await new EntryPage(other).logIn(user, 'practice');
    await expect(frame.searchBox()).toBeVisible();
  };
  await signInAs('colleague@kestrova.test');
  const theirs = await begin(other, 'Free hit');
  await theirs.ready();
  await theirs.leave();

  await signInAs('coach@kestrova.test');
  const mine = await begin(other, 'Another');
  const question = other.getByRole('alertdialog');
  const first = await question.innerText();
  await question.getByRole('button', { name: 'Discard it' }).click();
  const next = first.includes('Corner') ? 'Press' : 'Corner';
  await question.filter({ hasText: next }).getByRole('button', { name: 'Carry on' }).click();
  await mine.ready();
  await expect(mine.title).toHaveText(next);
});

test('a drawing goes to nobody else who has signed in meanwhile, on the older site or here', async ({
  openApp,
  control,
  server,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Ours, not theirs', 'Full Pitch');
  await board.ready();
  await drawLine(board, 200);
  const made = () =>
    sketches(server.store)
      .filter(({ title }) => title === 'Ours, not theirs')
      .map(({ authorId }) => authorId);
  const signIn = async (user: string) => {
    const { kvJSession, userAccountId } = (await control('session', { user, do: 'open' })) as {
      kvJSession: string;
      userAccountId: number;
    };
    const url = server.origin;
    await page.context().addCookies([{ name: 'JSESSIONID', value: kvJSession, url }]);
    return userAccountId;
  };
  await signIn('colleague@kestrova.test');
  await board.leave('Save & Exit');
  await expect(page.getByRole('alertdialog')).toContainText('Somebody else is signed in now');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(made()).toEqual([]);
  const coach = await signIn('coach@kestrova.test');
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  expect(made()).toEqual([coach]);
});

test('a drawing that another device has saved or deleted is not replaced unasked', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Press', 'Full Pitch');
  await board.ready();
  await drawLine(board, 100);
  await board.leave('Save & Exit');
  await page.waitForURL(/folders\/\d+\/\d+$/);
  const other = await openApp(new URL(page.url()).pathname, { width: 1280, height: 1000 });
  const otherBoard = new ChalkboardPage(other);
  await board.edit();
  await otherBoard.edit();
  await drawLine(board, 200);
  await drawLine(otherBoard, 300);
  const theirs = await board.picture();
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);

  const mine = await otherBoard.picture();
  await otherBoard.leave('Save & Exit');
  await other.getByRole('button', { name: 'Save as a new drawing' }).click();
  await expect(other.locator('lib-chalk-board')).toHaveCount(0);
  await otherBoard.edit();
  await expect.poll(() => otherBoard.picture()).toBe(mine);
  await board.edit();
  await expect.poll(() => board.picture()).toBe(theirs);

  await drawLine(board, 400);
  const id = page.url().split('/').at(-1);
  const address = new URL(`/drills/DeleteCustomPractice.do?cpId=${id}`, page.url()).href;
  await page.request.get(address, { headers: { referer: page.url() } });
  await board.leave('Save & Exit');
  await expect(page.getByRole('alertdialog')).toContainText('was deleted');
  await page.getByRole('button', { name: 'Save as a new drawing' }).click();
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
});

test('a save whose reply is lost makes no second drawing, and no other device is blamed for it', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Lost on the way', 'Full Pitch');
  await board.ready();
  await loseAnswers(page, '**/SaveCustomPractice.do*');
  for (const y of [100, 200]) {
    await drawLine(board, y);
    await board.press('Back');
    await board.leave('Save & Exit');
    await page.getByRole('button', { name: 'OK' }).click();
  }
  const drawn = await board.picture();
  await page.unroute('**/SaveCustomPractice.do*');

  page.on('dialog', (dialog) => setTimeout(() => void dialog.accept(), 500));
  await page.reload();
  await board.begin('Another', 'Full Pitch');
  await page.getByRole('button', { name: 'Carry on' }).click();
  await board.ready();
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  await board.edit();
  await expect.poll(() => board.picture()).toBe(drawn);
  const made = sketches(server.store).filter(({ title }) => title === 'Lost on the way');
  expect(made).toHaveLength(1);
  expectedErrors();
});

test('asks after no drawing that was only looked at', async ({ openApp }) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const board = new ChalkboardPage(page);
  for (const _ of ['first', 'again']) {
    await new SharingPage(page).open('Autosave 12');
    await board.edit();
    await board.press('Move');
    page.once('dialog', (question) => void question.accept());
    await page.goto(new URL('/app/folders', page.url()).href);
  }
});

test('a text is on the sheet as soon as it is typed, whichever way its coach leaves', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Words', 'Full Pitch');
  await board.ready();
  const shown = [await board.picture()];
  const isNew = async () => {
    shown.push(await board.picture());
    return new Set(shown).size === shown.length;
  };
  // The sheet's own corner lies under the bar.
  const beside: [number, number] = [8, 200];
  // Who presses "Text" types at once.
  await board.press('Text');
  await expect(page.getByPlaceholder('Type your text')).toBeFocused();
  await page.keyboard.type('Press high');
  await board.draw(beside);
  await expect(page.getByPlaceholder('Type your text')).toHaveCount(0);
  expect(await isNew()).toBe(true);

  // The second click on a text sets the cursor into it.
  await board.draw([316, 368]);
  await board.draw([316, 368]);
  await page.keyboard.press('End');
  await page.keyboard.type('er');
  await board.draw(beside);
  expect(await isNew()).toBe(true);
  await board.press('Undo');
  await expect.poll(async () => (await board.picture()) === shown[1]).toBe(true);

  await board.press('Text');
  // In a record of the server, this word would be a truth and no text.
  await page.getByPlaceholder('Type your text').fill('true');
  await board.leave('Save & Exit');
  await board.edit();
  expect(await isNew()).toBe(true);
});

test('without a line a drawing is kept, and no broken picture stands in the toolbar', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Offline', 'Full Pitch');
  await board.ready();
  await drawLine(board, 100);
  // The dialogs' code has come by the time that somebody has walked to the pitch.
  const dialogs = ['ion-alert', 'ion-popover', 'ion-toast', 'ion-loading'];
  await page.waitForFunction((names) => names.every((name) => customElements.get(name)), dialogs);
  await page.context().setOffline(true);
  await board.press('Back', 'Equipment', 'Arrow Players');
  const player = page.getByRole('button', { name: 'Red Arrow Player' }).locator('img');
  await expect(player).not.toHaveAttribute('src', /./);
  await board.press('Back');
  await board.leave('Save & Exit');
  await expect(page.getByRole('alertdialog')).not.toContainText('lose any unsaved work');
  await page.getByRole('button', { name: 'OK' }).click();
  await page.context().setOffline(false);
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  expectedErrors();
});

test('equipment is placed and moved by keys or with a screen reader, and one hears where it stands', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const board = new ChalkboardPage(page);
  await board.begin('By keys', 'Full Pitch');
  await board.ready();
  await board.press('Equipment', 'Arrow Players', 'Red Arrow Player');
  const said = (text: RegExp) =>
    expect(page.getByRole('status').filter({ hasText: text })).toHaveCount(1);
  await page.getByRole('application').press('Enter');
  await said(/^Red Arrow Player, 1 of 1: 50 % from the left, 50 % from the top$/);
  for (const _ of 'far') await page.keyboard.press('Shift+ArrowRight');
  await said(/^5[5-9] % from the left, 50 % from the top$/);
  // A press without a place.
  await page.getByRole('application').evaluate((sheet: HTMLElement) => sheet.click());
  await said(/^Red Arrow Player, 2 of 2: 50 % from the left, 50 % from the top$/);
});
