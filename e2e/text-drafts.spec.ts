/*
 * Checks that texts typed into drawings and profiles survive a second window, a lost connection, a
 * reload or a change of user before they are saved. The tests type through page objects in the
 * browser, then look directly into the local server's store. Saving follows some time after
 * typing, so the stored values are polled. Each test cuts a connection or blocks requests on
 * purpose, so it ends with expectedErrors(), without which the failed requests would count as page
 * errors.
 */
import { findAccount } from '../local-server/samples/accounts.ts';
import { sketchById } from '../local-server/sketches/sketch.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { ProfilePage } from './pages/profile.page.ts';
import { SketchPage } from './pages/sketch.page.ts';
import { expect, test } from './support/test.ts';

const DRAWING = 600_001;

test('a text from the phone is replaced by one from the desktop only if the user agrees', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  // Each call opens a browser context of its own for the same account, so the two windows share no
  // cookies or device storage and meet only at the server.
  const desk = await SketchPage.open(openApp, DRAWING, { width: 1280 });
  const phone = await SketchPage.open(openApp, DRAWING, { width: 1280 });
  const stored = () => sketchById(server.store, DRAWING)!.description;

  await phone.editTexts();
  await phone.text('Description').fill('Written on the phone');
  await expect.poll(stored).toContain('Written on the phone');

  // The desk opens its editor between the phone's two texts. It therefore starts from the first
  // one and is out of date when it gets its own text, which is what brings up the choice.
  await desk.editTexts();
  await expect(desk.text('Description')).toHaveText('Written on the phone');
  await phone.text('Description').fill('Written again on the phone');
  await expect.poll(stored).toContain('Written again on the phone');
  await desk.text('Description').fill('Written at the desk');
  await expect(desk.shown().getByText('Written again on the phone')).toBeInViewport();
  await expect(desk.shown().getByText('Please choose below')).toBeVisible();
  // Read once, without polling: while the choice is still open, the desk's text must not have
  // reached the store.
  expect(stored()).toContain('Written again on the phone');
  await desk.button('Save mine').click();
  await expect.poll(stored).toContain('Written at the desk');

  // Going offline affects the whole context, so the desk loses its connection while the phone
  // keeps its own.
  const line = desk.page.context();
  await line.setOffline(true);
  await desk.text('Description').fill('Written without a connection');
  await expect(desk.shown().getByText('Not saved yet')).toBeVisible();
  await line.setOffline(false);
  await expect.poll(stored).toContain('Written without a connection');
  await desk.button('Close').last().click();
  await expect(desk.shown().getByText('Written without a connection')).toBeVisible();

  await desk.editTexts();
  await desk.text('Description').fill('Left without a connection');
  await line.setOffline(true);
  await desk.button('Close').last().click();
  await expect(desk.alert()).toContainText('They stay on this device');
  await desk.alert().getByRole('button', { name: 'Leave' }).click();
  // The editor has to be gone before the connection returns. The text that shows up next then
  // comes from the device and not from a field that was still open.
  await expect(desk.text('Description')).toHaveCount(0);
  await line.setOffline(false);
  await desk.editTexts();
  await expect(desk.text('Description')).toHaveText('Left without a connection');
  await expect.poll(stored).toContain('Left without a connection');
  expectedErrors();
});

test('a deleted text and an unticked box are saved at the next visit if the connection was lost', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const sketch = await SketchPage.open(openApp, DRAWING, { width: 1280 });
  // This is the store's own record. The test changes it directly and later polls the same object,
  // so the reload below is needed to bring the new values to the page.
  const stored = sketchById(server.store, DRAWING)!;
  stored.privateContent = false;
  stored.description = 'To be deleted';
  await sketch.page.reload();
  await sketch.editTexts();
  await expect(sketch.text('Description')).toHaveText('To be deleted');
  let isNextVisit = false;
  await sketch.page.route('**/drills/**', (route) =>
    isNextVisit ? route.continue() : route.abort(),
  );
  await sketch.text('Description').fill('');
  // The box shows the opposite of privateContent: false means ticked, so unticking it must store
  // true.
  await sketch.shown().getByRole('checkbox', { name: 'Available to public' }).uncheck();
  await expect(sketch.shown().getByText('Not saved yet')).toBeVisible();
  sketch.page.on('dialog', (dialog) => dialog.accept());
  // The switch flips when the new document takes over. Requests that the old page sends while it
  // is closing still fail, and only the next visit can save.
  sketch.page.once('framenavigated', () => (isNextVisit = true));
  await sketch.page.reload();
  await expect.poll(() => [stored.description, stored.privateContent]).toEqual(['', true]);
  expectedErrors();
});

test('an unsaved bio waits for its author while another user is signed in on the device', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  test.slow();
  // One page serves both users, so they share the device's storage, where the draft is waiting.
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  const [entry, frame, profile] = [new EntryPage(page), new FramePage(page), new ProfilePage(page)];
  const begin = async (user: string) => {
    await entry.logIn(`${user}@kestrova.test`, 'practice');
    await expect(frame.searchBox()).toBeVisible();
    await page.goto(new URL('/settings', page.url()).href);
  };
  const logOut = async () => {
    await page.goto(new URL('/app/home', page.url()).href);
    await frame.openSideMenu();
    await frame.logOut();
    await page.getByRole('link', { name: 'Log in' }).click();
  };
  page.on('dialog', (dialog) => dialog.accept());
  await begin('coach');
  await profile.button('Edit').click();
  // Only the bio's requests fail, so logging out still works. The block lasts until the coach has
  // logged out, or the draft could be saved too early.
  await page.route('**/ProfileStatus.do*', (route) => route.abort());
  await profile.bio().fill('Typed without a connection');
  await expect(profile.shown.getByText('could not confirm')).toBeVisible();
  await logOut();
  await page.unroute('**/ProfileStatus.do*');

  await begin('jonas');
  await profile.button('Edit').click();
  await expect(profile.bio()).not.toHaveText('Typed without a connection');
  await logOut();
  await begin('coach');
  await expect(profile.bio()).toHaveText('Typed without a connection');
  const about = (name: string) =>
    findAccount(server.store, `${name}@kestrova.test`)?.user.profileStatus?.kestrova;
  await expect.poll(() => about('coach')).toMatchObject({ about: 'Typed without a connection' });
  // Checked after the coach's bio has arrived, when the draft has already been sent.
  expect(about('jonas')).not.toMatchObject({ about: 'Typed without a connection' });
  expectedErrors();
});
