/*
 * Checks that what was typed into a drawing survives a second window with an older copy, a lost
 * connection and a sign-out. The changes are made in the page, but the outcome is read from the
 * server's store, so a pass means that they were saved and not just shown. Failed saves come from
 * routes that abort requests, and these must be removed before a later visit can save.
 */
import { sketchById } from '../local-server/sketches/sketch.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { HOME, SketchPage } from './pages/sketch.page.ts';
import { expect, test } from './support/test.ts';

const DRAWING = 600_001;

test('a text written on the phone is not replaced by the older one at the desk', async ({
  openApp,
  server,
}) => {
  const desk = await SketchPage.open(openApp, DRAWING, { width: 1280 });
  const phone = await SketchPage.open(openApp, DRAWING, { width: 1280 });
  // Looks the drawing up anew at each call, so that polling sees the latest state.
  const stored = () => sketchById(server.store, DRAWING)!.description;

  await phone.editTexts();
  await phone.text('Description').fill('Written on the phone');
  await expect.poll(stored).toContain('Written on the phone');

  // The desk was loaded before the phone wrote, so starting to edit has to bring in the newer
  // text.
  await desk.editTexts();
  await expect(desk.text('Description')).toHaveText('Written on the phone');
  await phone.text('Description').fill('Written again on the phone');
  await expect.poll(stored).toContain('Written again on the phone');
  // The phone has saved again since the desk began to edit, so the desk's text rests on an older
  // one and has to give way, on its screen and in the store.
  await desk.text('Description').fill('Written at the desk');
  await expect(desk.shown().getByText('Written again on the phone')).toBeVisible();
  expect(stored()).toContain('Written again on the phone');
});

test('what was emptied or chosen without a connection is saved at the next visit', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const sketch = await SketchPage.open(openApp, DRAWING, { width: 1280 });
  const stored = sketchById(server.store, DRAWING)!;
  // Both values are set in the store and then loaded, so that emptying the text and clearing the
  // checkbox are real changes.
  stored.privateContent = false;
  stored.description = 'To be deleted';
  await sketch.page.reload();
  await sketch.editTexts();
  await expect(sketch.text('Description')).toHaveText('To be deleted');
  await sketch.page.route('**/drills/**', (route) => route.abort());
  await sketch.text('Description').fill('');
  await sketch.shown().getByRole('checkbox', { name: 'Available to public' }).uncheck();
  // Waits until the app has noticed the failure. If the connection came back earlier, the save
  // might simply succeed.
  await expect(sketch.shown().getByText(/could not confirm|Not saved yet/)).toBeVisible();
  await sketch.page.unroute('**/drills/**');
  // From here on the drawing's data comes 3 s late, so the unsent changes have to outlast that
  // wait.
  await sketch.page.route('**/CustomPractice.do*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 3000));
    await route.continue();
  });
  sketch.page.on('dialog', (dialog) => dialog.accept());
  await sketch.page.reload();
  // Clearing "Available to public" is stored as `privateContent: true`.
  await expect.poll(() => [stored.description, stored.privateContent]).toEqual(['', true]);
  expectedErrors();
});

test('a text that was not sent outlasts a sign-out', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  const entry = new EntryPage(page);
  await entry.logIn('coach@kestrova.test', 'practice');
  await expect(new FramePage(page).searchBox()).toBeVisible();
  const address = new URL(`${HOME}/${DRAWING}`, page.url()).href;
  await page.goto(address);
  const sketch = new SketchPage(page);
  await sketch.editTexts();
  // Aborts just the saving, so that signing out, signing in and loading go on working.
  await page.route('**/SaveCustomPractice.do*', (route) => route.abort());
  await sketch.titleField().fill('Typed without a line');
  await expect(sketch.shown().getByText(/could not confirm|Not saved yet/)).toBeVisible();
  page.on('dialog', (dialog) => dialog.accept());
  await page.goto(new URL('/app/home', page.url()).href);
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await frame.logOut();
  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('coach@kestrova.test', 'practice');
  await expect(frame.searchBox()).toBeVisible();
  // The block stayed through the sign-out and the second login, so the title cannot have been
  // saved before this last visit.
  await page.unroute('**/SaveCustomPractice.do*');
  await page.goto(address);
  await expect.poll(() => sketchById(server.store, DRAWING)?.title).toBe('Typed without a line');
  expectedErrors();
});
