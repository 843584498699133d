/*
 * Browser tests of what Back and links do to the open page. They cover an unsaved plan, a fresh
 * sign-in, a link that reaches the phone app in the middle of an edit, and a published plan. Each
 * test opens a page with openApp, builds up a history by moving through the app, and then checks
 * the address together with what is still on screen.
 */
import { EntryPage } from './pages/entry.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { emit } from './support/phone.ts';
import { expect, test } from './support/test.ts';

test('two presses of Back at once keep an unsaved plan open, and the pages before it in the history', async ({
  expectedErrors,
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('link', { name: 'Folders' }).click();
  await expect(page).toHaveURL(/\/folders$/);
  const planner = new PlannerPage(page);
  await planner.begin('Corners', 'Simple');
  await planner.write('Venue', 'Pitch 9');
  // Both calls run in one evaluate, so the second is made before the page can react to the first.
  // Two separate evaluates would give it time in between.
  await page.evaluate(() => {
    history.back();
    history.back();
  });
  await page.getByRole('button', { name: 'Save & Exit' }).last().click();
  await expect(planner.editor()).toHaveCount(0);
  await expect(page).toHaveURL(/\/folders$/);
  // Neither of the two presses may have used up the entry below the folders. If one had, this step
  // would not lead to home.
  await page.evaluate(() => history.back());
  await expect(page).toHaveURL(/\/home$/);
  // The folders page also has a heading "Home", and may still be visible while it slides away.
  await expect(page.locator('app-newsfeed').getByRole('heading', { name: 'Home' })).toBeVisible();
  // This sport has no prebuilt list of activity, and requesting it fails.
  expectedErrors();
});

test('after a sign-in through the form, Back leaves the app', async ({ openApp }) => {
  const page = await openApp('/app/home', { user: null, width: 1280 });
  await page.getByRole('link', { name: 'Log in' }).click();
  await new EntryPage(page).logIn('coach@kestrova.test', 'practice');
  await expect(page).toHaveURL(/\/home$/);
  // The pages for visitors lead home again. On a slow machine, one more of them is in the history.
  for (let steps = 0; steps < 3 && page.url() !== 'about:blank'; steps++) {
    // With one extra visitors' page, the addresses are home, then about:blank, and the loop ends
    // early.
    await page.goBack();
    await expect(page).toHaveURL(/\/home$|^about:blank$/);
  }
  // The loop also ends after three steps, so this is the check that fails if the app holds the
  // user in.
  expect(page.url()).toBe('about:blank');
});

test('in the phone app, a link opens its page while the user types in a plan, once that is saved', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', { phone: true, width: 1280 });
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  const planner = new PlannerPage(page);
  await planner.begin('Corners', 'Simple');
  await planner.button('Edit Venue').click();
  // Typing key by key leaves the focus in the box, so the link arrives during the edit.
  await planner.editor().getByRole('textbox', { name: 'Venue' }).pressSequentially('Pitch 9');
  await emit(page, 'App.appUrlOpen', { url: `${server.origin}/app/drills/Hockey/shooting` });
  await page.getByRole('button', { name: 'Save & Exit' }).click();
  await expect(page).toHaveURL(/\/shooting$/);
  await expect(planner.editor()).toHaveCount(0);
});

test('Back closes a public plan, and then leaves its page', async ({ openApp, server }) => {
  const coach = new SharingPage(await openApp('/app/folders'));
  await coach.open('Monday: U12 girls');
  const link = await coach.publish('');
  const page = await openApp('/logged-out/login', { width: 1280, user: null });
  // Loading the login page first provides an entry to go back to. Only the path of the link is
  // used, so the plan comes from the test server whatever host the link names.
  await page.goto(server.origin + new URL(link).pathname);
  await page.locator('lib-planner').click();
  await page.evaluate(() => history.back());
  await expect(page.getByText('You have closed this plan')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(/\/login$/);
});
