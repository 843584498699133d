/*
 * Draws on the chalkboard as a user would and checks that drawings survive saving, failures,
 * reloads, other tabs and changes of user. Most tests begin a drawing, wait until the board is
 * ready, draw, and let go of the selection so that its handles don't get into the picture. The
 * picture taken then is the reference for later ones, since two equal pictures mean an unchanged
 * drawing. Pictures are often polled after undoing or reopening, because the sheet is repainted a
 * little later. Some tests also look into the server's store to see how many drawings were made
 * and for whom.
 */
import type { Page } from '@playwright/test';
import { sketches } from '../local-server/sketches/sketch.ts';
import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { boxOf } from './support/box.ts';
import { expect, dropReplies, test } from './support/test.ts';

test('a coach draws a drill on a phone, and it looks the same when it is opened again', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { menu: true });
  const board = new ChalkboardPage(page);
  // Called before the editor opens; the function it returns is used after drawing, to empty the
  // canvases.
  const emptyCanvases = await board.findCanvases();
  // The keyboard is still open from typing the name when the sheet appears.
  await page.setViewportSize({ width: 390, height: 500 });
  await board.begin('Overlap on the wing', 'Full Pitch');
  await board.ready();
  await page.setViewportSize({ width: 390, height: 844 });
  const sheet = page.locator('canvas.lower-canvas');
  // The window was 500 px high when the sheet appeared, so a sheet of more than 500 px must have
  // grown with the window. The box can be missing for a moment, which the poll bridges.
  await expect.poll(async () => (await sheet.boundingBox())?.height).toBeGreaterThan(500);

  await board.press('Equipment', 'Arrow Players', 'Red Arrow Player');
  // A single point is a tap, and each tap places one more player until "Done" ends the tool.
  for (const x of [60, 110, 160, 210]) await board.draw([x, 300]);
  await board.press('Done', 'Equipment', 'Arrow Players', 'Blue Arrow Player');
  for (const x of [70, 120, 170, 220]) await board.draw([x, 200]);
  // "Curved Lines" appears almost where "Lines/Shapes" was pressed.
  await board.press('Done', 'Lines/Shapes', 'Curved Lines');
  await expect(page.getByRole('button', { name: 'Curved Line', exact: true })).toBeVisible();
  await board.press('Straight Lines');
  // The first three lines link the spots where the red players were tapped, x = 60, 110, 160 and
  // 210. The constant assertion keeps each point a pair of numbers instead of a list of any
  // length.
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
    // The next line can start right beside the end of this one, at 124 after 120. If this one
    // stayed selected, the new stroke might move it instead of drawing.
    await board.letGo();
  }
  await board.press('Areas', 'Rectangle Area');
  await board.draw([240, 260], [310, 330]);
  // Press the next button right after drawing, as quick users do.
  await board.press('Done', 'Text');
  await page.getByPlaceholder('Type your text').fill('Overlap');
  await board.press('Confirm the text');
  await board.letGo();

  const drawn = await board.picture();
  await emptyCanvases();
  // With the canvases emptied, the picture has to come from the objects of the drawing and not
  // from pixels left on a canvas.
  expect(await board.picture()).toBe(drawn);
  await board.leave('Save & Exit');
  await board.edit();
  await expect(board.title).toHaveText('Overlap on the wing');
  await expect.poll(() => board.picture()).toBe(drawn);
});

test('a hand that rests on the sheet and a finger that the phone takes away change nothing', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { menu: true });
  const board = new ChalkboardPage(page);
  await board.begin('Overlap on the wing', 'Full Pitch');
  await board.ready();
  const empty = await board.picture();
  await board.press('Lines/Shapes', 'Straight Lines', 'Straight Line');
  const [from, to, palm] = [
    [72, 310],
    [190, 200],
    [210, 330],
  ] as const;
  await board.draw(from, to);
  await board.letGo();
  const drawn = await board.picture();
  // Makes sure that the line is visible in pictures at all. Otherwise the comparisons below would
  // hold even if nothing were ever drawn.
  expect(drawn).not.toBe(empty);
  await board.press('Undo');
  await expect.poll(() => board.picture()).toBe(empty);
  await board.press('Straight Line');
  // The pen draws the same line as the finger did while the palm touches a third point, so the
  // result must equal the finger's picture exactly.
  await board.drawByPen(from, to, palm);
  await board.letGo();
  await expect.poll(() => board.picture()).toBe(drawn);

  // A line drawn inwards from the edge counts as the phone's Back gesture.
  await board.press('Dashed Line');
  await board.draw([10, 400], [150, 400], 'touchCancel');
  await page.goBack();
  // The pen's line is the one step left to undo. Had the cancelled stroke been recorded, this Undo
  // would remove that stroke instead, and the pen's line would remain. That "Done" can be pressed
  // also shows that the editor is still open.
  await board.press('Done', 'Undo');
  await expect.poll(() => board.picture()).toBe(empty);
});

test('on a sharp screen, a moved player leaves no copy behind, and Undo stays under the finger', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { menu: true });
  const board = new ChalkboardPage(page);
  await board.begin('Sharp', 'Full Pitch');
  await board.ready();
  // The window moves to a screen with two pixels for each pixel of the page.
  const screen = await page.context().newCDPSession(page);
  const size = { width: 390, height: 844, deviceScaleFactor: 2, mobile: false };
  await screen.send('Emulation.setDeviceMetricsOverride', size);
  await board.letGo();
  const sheet = page.locator('canvas.lower-canvas');
  // Pixels of the canvas for each pixel of the page: a canvas 780 pixels wide that is shown 390
  // wide gives 2. The check below allows a deviation of less than 0.05.
  const sharpness = () =>
    sheet.evaluate((canvas: HTMLCanvasElement) => canvas.width / canvas.clientWidth);
  await expect.poll(sharpness).toBeCloseTo(2, 1);

  // Taken after the change of density, because pictures from before and after it can't be
  // compared.
  const empty = await board.picture();
  // A player is placed beside the finger.
  const [finger, from, to] = [
    [250, 420],
    [262, 430],
    [150, 270],
  ] as const;
  // The colours of the bare pitch where the player will stand. They must return exactly once the
  // player has been dragged away.
  const free = await board.coloursAround(from);
  await board.press('Equipment', 'Arrow Players', 'Red Arrow Player');
  await board.draw(finger);
  await expect.poll(() => board.coloursAround(from)).not.toBe(free);
  await board.press('Done');
  await board.draw(from, to);
  await expect.poll(() => board.coloursAround(to)).not.toBe(free);
  // No polling is needed here: the line above has waited until the player shows at its new place,
  // so a copy left at the old one would be visible by now.
  expect(await board.coloursAround(from)).toBe(free);

  const undo = await boxOf(page.getByRole('button', { name: 'Undo' }));
  // Both taps use the position measured before the first. If Undo moved or vanished after one
  // step, the second tap would miss it. The words name the steps taken back: the move, then the
  // placing.
  for (const _ of ['move', 'player']) await page.touchscreen.tap(undo.x + 20, undo.y + 20);
  await expect.poll(() => board.picture()).toBe(empty);

  // An empty title changes nothing, and there is nothing to save yet.
  await board.press('Sharp');
  await board.question().getByRole('textbox').fill('');
  await board.question().getByRole('button', { name: 'Ok' }).click();
  // Both steps were undone and the empty title was ignored, so the drawing is as it was at the
  // start.
  await board.leave('Save & Exit');
  await expect(page.getByText('Nothing to save')).toBeVisible();
  await expect(board.title).toHaveText('Sharp');

  // Undo and Redo are hidden while the user chooses which part of the drawing to export.
  const steps = page.locator('lib-chalk-board .steps');
  await expect(steps).toBeVisible();
  await board.press('Menu');
  await page.getByRole('button', { name: 'Export/Print Mask' }).click();
  await expect(steps).toBeHidden();
});

test('a failed save, the Back button or a reload loses nothing of a drawing', async ({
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
  // The save failed once with status 500; the drawing must still be on the sheet after the message
  // is closed.
  expect(await board.picture()).toBe(drawn);
  expectedErrors();

  await page.goBack();
  await expect(board.question()).toContainText('You have unsaved changes');
  // Escape answers the question without leaving, so the drawing has to stay open and unchanged.
  await page.keyboard.press('Escape');
  expect(await board.picture()).toBe(drawn);

  // Leave the page when the browser asks.
  page.on('dialog', (dialog) => dialog.accept());
  // The browser asks while the page is being left, so the listener must exist before the reload
  // begins.
  await page.reload();
  // Beginning another drawing is what makes the editor offer the unsaved one.
  const carryOn = async () => {
    await board.begin('Another', 'Full Pitch');
    await page.getByRole('button', { name: 'Carry on' }).click();
  };
  // A drawing that is left while it is still loading isn't lost either.
  await page.route('**/chalkBoard/**/*.svg', () => undefined);
  // The route above never answers, so the pictures of the drawing stay pending and the editor
  // can't finish loading. That is why ready() is not awaited this time.
  await carryOn();
  await expect(board.title).toHaveText('Press');
  await expect(page.getByRole('button', { name: 'Press', exact: true })).toBeDisabled();
  await board.leave();
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  // Requests caught by the silent route are still open, and errors from them are ignored. With the
  // route gone, the next attempt can load the pictures.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await carryOn();
  await board.ready();
  await expect(board.title).toHaveText('Press');
  await expect.poll(() => board.picture()).toBe(drawn);
});

/**
 * Draws one line that falls by 60 px, so y = 200 gives a line from (100, 200) to (300, 260). It
 * presses no tool and relies on the one that is active when the group opens. Different heights
 * keep several lines apart.
 */
async function drawLine(board: ChalkboardPage, y: number): Promise<void> {
  await board.press('Lines/Shapes');
  await board.draw([100, y], [300, y + 60]);
  await board.letGo();
}

test('each tab keeps its own unsaved drawing, and the next user sees none of them', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  // Being in the same browser context, the second tab shares the sign-in and the local storage of
  // the first. That is what could mix up their drawings.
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
  // This tab leaves its drawing unsaved through the reload, while the first tab still has its own
  // open.
  await other.reload();

  const frame = new FramePage(other);
  const signInAs = async (user: string) => {
    await frame.openSideMenu();
    await frame.logOut();
    await other.waitForURL(/welcome/);
    // The tab with the open drawing is signed out, too.
    await expect(page.locator('lib-chalk-board')).toHaveCount(0);
    await other.goto(new URL('/logged-out/login', other.url()).href);
    await new EntryPage(other).logIn(user, 'practice');
    await expect(frame.searchBox()).toBeVisible();
  };
  await signInAs('colleague@kestrova.test');
  const theirs = await begin(other, 'Free hit');
  // The board can become ready only if no question about the coach's two drawings stands in the
  // way.
  await theirs.ready();
  await theirs.leave();

  await signInAs('coach@kestrova.test');
  const mine = await begin(other, 'Another');
  const question = other.getByRole('alertdialog');
  // The order in which the two drawings are offered isn't fixed, so the test reads which one comes
  // first. It discards that one and expects the other: after "Corner" comes "Press", and the
  // reverse.
  const first = await question.innerText();
  await question.getByRole('button', { name: 'Discard it' }).click();
  const next = first.includes('Corner') ? 'Press' : 'Corner';
  // The filter waits for the question that names the second drawing. Without it, the button could
  // be looked for in the first question while that is closing.
  await question.filter({ hasText: next }).getByRole('button', { name: 'Carry on' }).click();
  await mine.ready();
  await expect(mine.title).toHaveText(next);
});

test('a drawing is not saved to the account of another user who has signed in meanwhile', async ({
  openApp,
  control,
  server,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Ours, not theirs', 'Full Pitch');
  await board.ready();
  await drawLine(board, 200);
  // Returns the author of each stored drawing with this title, so an empty list means that nothing
  // was saved, and the length shows how many drawings exist.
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
    // Replaces the session cookie under the open page, which isn't reloaded. The editor therefore
    // still holds the first user's drawing while its requests are sent as somebody else.
    await page.context().addCookies([{ name: 'JSESSIONID', value: kvJSession, url }]);
    return userAccountId;
  };
  await signIn('colleague@kestrova.test');
  await board.leave('Save & Exit');
  await expect(board.question()).toContainText('Somebody else is signed in now');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(made()).toEqual([]);
  const coach = await signIn('coach@kestrova.test');
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  // Exactly one entry: the refused attempt left nothing behind, and the retry was saved for the
  // right user.
  expect(made()).toEqual([coach]);
});

test('the editor asks before it replaces a drawing that another device has changed or deleted', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Press', 'Full Pitch');
  await board.ready();
  await drawLine(board, 100);
  await board.leave('Save & Exit');
  // The second number in the address belongs to the saved drawing. Waiting for it makes sure that
  // the other page opens this drawing and not just the folder.
  await page.waitForURL(/folders\/\d+\/\d+$/);
  const other = await openApp(new URL(page.url()).pathname, { width: 1280, height: 1000 });
  const otherBoard = new ChalkboardPage(other);
  // Both editors open before either saves, so both start from the same version. The first save
  // then makes the second editor's version outdated.
  await board.edit();
  await otherBoard.edit();
  await drawLine(board, 200);
  await drawLine(otherBoard, 300);
  // Named from the view of the other device: this is the version that gets saved first and that
  // the second editor must not overwrite.
  const theirs = await board.picture();
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);

  const mine = await otherBoard.picture();
  await otherBoard.leave('Save & Exit');
  await other.getByRole('button', { name: 'Save as a new drawing' }).click();
  await expect(other.locator('lib-chalk-board')).toHaveCount(0);
  // The page shows the new drawing, which comes before the older one.
  const newest = new FoldersPage(other).card('Press');
  await expect(newest).toHaveAttribute('aria-current');
  // Different addresses show that the second save made a drawing of its own. The two pictures
  // compared next show that both versions survived.
  expect(new URL(other.url()).pathname).not.toBe(new URL(page.url()).pathname);
  await otherBoard.edit();
  await expect.poll(() => otherBoard.picture()).toBe(mine);
  await board.edit();
  await expect.poll(() => board.picture()).toBe(theirs);

  // A new line gives the editor something to save; the drawing is then deleted behind its back.
  await drawLine(board, 400);
  const id = page.url().split('/').at(-1);
  const address = new URL(`/drills/DeleteCustomPractice.do?cpId=${id}`, page.url()).href;
  // Requests made through the page use its cookies, so the server takes this one as coming from
  // the signed-in user.
  await page.request.get(address, { headers: { referer: page.url() } });
  await board.leave('Save & Exit');
  await expect(board.question()).toContainText('was deleted');
  await page.getByRole('button', { name: 'Save as a new drawing' }).click();
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
});

test("a save whose reply is lost creates no second drawing, and isn't taken for a change by another device", async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Lost on the way', 'Full Pitch');
  await board.ready();
  // The server carries out the save, but its reply never reaches the page, so the editor can't
  // know that the drawing already exists.
  await dropReplies(page, '**/SaveCustomPractice.do*');
  // Two rounds, because the lost replies differ in effect: the first save creates the drawing, and
  // the second must change that same one instead of adding another.
  for (const y of [100, 200]) {
    await drawLine(board, y);
    await board.press('Back');
    await board.leave('Save & Exit');
    await page.getByRole('button', { name: 'OK' }).click();
  }
  const drawn = await board.picture();
  await page.unroute('**/SaveCustomPractice.do*');

  // Answers the browser's question after half a second, as a person would, and not at once.
  page.on('dialog', (dialog) => setTimeout(() => void dialog.accept(), 500));
  await page.reload();
  await board.begin('Another', 'Full Pitch');
  await page.getByRole('button', { name: 'Carry on' }).click();
  await board.ready();
  // The server's copy is newer than the last one the editor had confirmed, but it came from this
  // very editor. The save must go through without a question about another device.
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  await board.edit();
  await expect.poll(() => board.picture()).toBe(drawn);
  const made = sketches(server.store).filter(({ title }) => title === 'Lost on the way');
  expect(made).toHaveLength(1);
  expectedErrors();
});

test('a drawing that was opened but not changed is not offered as unsaved', async ({ openApp }) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const board = new ChalkboardPage(page);
  // The second round would run into an offer of unsaved work if the first had left any behind.
  for (const _ of ['first', 'again']) {
    await new SharingPage(page).open('Autosave 12');
    await board.edit();
    // "Move" switches the tool and scrolls the sheet but leaves the drawing as it is, so it must
    // not count as a change.
    await board.press('Move');
    page.once('dialog', (question) => void question.accept());
    await page.goto(new URL('/app/folders', page.url()).href);
  }
});

test('"Move" scrolls an enlarged sheet, and what is drawn then is selected after reopening', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 700 });
  const board = new ChalkboardPage(page);
  await board.begin('Press', 'Full Pitch');
  await board.ready();
  for (let presses = 0; presses < 5; presses++) await board.press('Zoom in');
  await board.press('Move');
  const sheet = page.locator('canvas.upper-canvas');
  const before = await boxOf(sheet);
  await board.draw([200, 400], [200, 350]);
  const after = await boxOf(sheet);
  // The finger went from y = 400 to 350, so the sheet must have moved up by the same 50 px.
  expect(after.y).toBe(before.y - 50);
  await board.press('Create', 'Lines/Shapes', 'Areas', 'Rectangle Area');
  await board.draw([200, 400], [300, 500]);
  await board.leave('Save & Exit');
  await board.edit();
  // The enlarged sheet opens as a whole.
  const { width, height } = await boxOf(sheet);
  expect(height).toBeLessThan(600);
  // The rectangle lies between (200, 400) and (300, 500) on the enlarged sheet, so its centre is
  // (250, 450). The point is scaled to the smaller sheet: at half the width, 250 becomes 125.
  await board.draw([(250 / after.width) * width, (450 / after.height) * height]);
  // The slider appears for a selected area, which proves that the tap hit the rectangle where it
  // is now shown.
  await expect(page.getByRole('slider', { name: 'Opacity' })).toBeVisible();
  // A larger window has room for the zoom that was saved.
  await page.setViewportSize({ width: 1280, height: 1400 });
  await expect.poll(async () => (await boxOf(sheet)).height).toBeCloseTo(after.height, 0);
});

test('a typed text is on the drawing, no matter how the user leaves the text field', async ({
  openApp,
}) => {
  const options = { width: 1280, height: 1000, likeSafari: true };
  const page = await openApp('/app/folders/104101', options);
  const board = new ChalkboardPage(page);
  await board.begin('Words', 'Full Pitch');
  await board.ready();
  const shown = [await board.picture()];
  // Adds the current picture and checks that it differs from those before it. A Set drops
  // duplicates, so three pictures of which two are equal give 2 instead of 3, and the result is
  // false. Each call lengthens the list.
  const isNew = async () => {
    shown.push(await board.picture());
    return new Set(shown).size === shown.length;
  };
  // A free place on the sheet; its corner lies under the toolbar.
  const beside: [number, number] = [8, 200];
  await board.press('Text');
  await expect(page.getByPlaceholder('Type your text')).toBeFocused();
  await page.keyboard.type('Press high');
  // Touching the sheet beside the text ends the typing, and the text must stay.
  await board.draw(beside);
  await expect(page.getByPlaceholder('Type your text')).toHaveCount(0);
  expect(await isNew()).toBe(true);

  // The second click on a text places the cursor in it.
  await board.draw([243, 355]);
  await board.draw([243, 355]);
  await page.keyboard.press('End');
  await page.keyboard.type('er');
  await board.draw(beside);
  expect(await isNew()).toBe(true);
  await board.press('Undo');
  // Index 0 is the empty sheet, 1 shows "Press high" and 2 "Press higher". One Undo must take back
  // the whole edit and not a single letter.
  await expect.poll(async () => (await board.picture()) === shown[1]).toBe(true);

  await board.press('Text');
  // In replies of the server, the text "true" usually stands for a boolean.
  await page.getByPlaceholder('Type your text').fill('true');
  // Saves while the text field is still open, which is the third way to leave it.
  await board.leave('Save & Exit');
  await board.edit();
  expect(await isNew()).toBe(true);
});

test('a drawing made offline is kept, and the toolbar shows no broken pictures', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280, height: 1000 });
  const board = new ChalkboardPage(page);
  await board.begin('Offline', 'Full Pitch');
  await board.ready();
  await drawLine(board, 100);
  // Wait for the code of the dialogs, which loads after the first page.
  const dialogs = ['ion-alert', 'ion-popover', 'ion-toast', 'ion-loading'];
  // customElements.get returns nothing until a component has been defined. Once the browser is
  // offline its code can't be fetched, and no question or message could appear.
  await page.waitForFunction((names) => names.every((name) => customElements.get(name)), dialogs);
  await page.context().setOffline(true);
  await board.press('Back', 'Equipment', 'Arrow Players');
  const player = page.getByRole('button', { name: 'Red Arrow Player' }).locator('img');
  // The pattern matches any text that isn't empty, so the image may have no source or an empty
  // one, but not an address that failed to load.
  await expect(player).not.toHaveAttribute('src', /./);
  await board.press('Back');
  await board.leave('Save & Exit');
  // The first question may still be closing.
  await expect(board.question()).toContainText('Your drawing is kept on this device');
  await page.getByRole('button', { name: 'OK' }).click();
  await page.context().setOffline(false);
  // The same save is tried again once the connection is back, and this time it must close the
  // editor.
  await board.leave('Save & Exit');
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  expectedErrors();
});

test('equipment can be placed, moved and removed by keyboard or screen reader, which says what happens', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const board = new ChalkboardPage(page);
  await board.begin('By keys', 'Full Pitch');
  await board.ready();
  await board.press('Equipment', 'Arrow Players', 'Red Arrow Player');
  // Expects exactly one status message with this text, so an announcement that is made twice fails
  // too. The patterns run from start to end, which rules out extra words.
  const said = (text: RegExp) =>
    expect(page.getByRole('status').filter({ hasText: text })).toHaveCount(1);
  await page.getByRole('application').press('Enter');
  await said(/^Red Arrow Player, 1 of 1: 50 % from the left, 50 % from the top$/);
  // Runs three times, once for each letter of "far". Together the steps must move the player from
  // 50 % to between 55 % and 59 %.
  for (const _ of 'far') await page.keyboard.press('Shift+ArrowRight');
  await said(/^5[5-9] % from the left, 50 % from the top$/);
  // Screen readers send clicks without a position.
  await page.getByRole('application').evaluate((sheet: HTMLElement) => sheet.click());
  // A click without a position places the second player in the middle as Enter did, although the
  // first has moved away.
  await said(/^Red Arrow Player, 2 of 2: 50 % from the left, 50 % from the top$/);
  await page.keyboard.press('Delete');
  await said(/^Deleted: Red Arrow Player, 2 of 2$/);
  await page.keyboard.press('Control+z');
  // Deleting left one object, and undoing that brings the number back to two.
  await expect(page.getByText('Undone: 2 objects on the sheet')).toHaveCount(1);
  await board.leave('Save & Exit');
  // After the editor has closed, the focus must land on the drawing's heading, so that keyboard
  // and screen reader users carry on there.
  await expect(page.getByRole('heading', { name: 'By keys' })).toBeFocused();
});
