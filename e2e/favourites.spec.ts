/*
 * Drives the favourites page in a browser against a local server and checks what stays on screen
 * as lists, viewer and session change. The tests open the app through a fixture, wrap the returned
 * page in page objects and then wait on locators, which look the elements up again at each use.
 * Two inputs steer the server: its store, which the third test edits directly, and prepared
 * replies, which have to be in place before the request they concern. The expected counts and
 * titles come from the server's sample data, so a change there can break these tests.
 */
import { threads } from '../local-server/answers/answers.ts';
import { drills } from '../local-server/drills/library.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FavouritesPage } from './pages/favourites.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { expect, dropReplies, test } from './support/test.ts';

// Registers the test once per width. The width is part of the title because two tests in a file
// may not share one.
for (const width of [390, 1280]) {
  test(`a user finds a favourite among all of its kind at ${width} px, and opens it`, async ({
    expectedErrors,
    openApp,
  }) => {
    const favourites = new FavouritesPage(await openApp('/app/favourites', { width }));
    const { page, viewer } = favourites;
    // The part shows eight drills although there are more: the viewer counts ten further down. So
    // the card looked for below may be reachable only through View All.
    await expect(favourites.cards('Favourites', 'DRILLS')).toHaveCount(8);
    await expect(favourites.cards('Rated', 'SESSIONS')).toHaveCount(3);
    await page.getByRole('button', { name: 'View All: DRILLS' }).first().click();
    await expect(favourites.part('Rated')).toHaveCount(0);
    // This is a description of the card, not the card itself. It is looked up again after the
    // viewer has closed, which is why the same constant serves both for the click and for the
    // check after going back.
    const last = favourites.grid().filter({ hasText: 'Around the Clock' });
    await favourites.scrollGrid();
    await last.click();
    await expect(favourites.shown).toContainText('Around the Clock');
    // The position is counted over the full list of ten, not over the eight cards of the short
    // view.
    await expect(viewer).toContainText('10 / 10');
    await page.goBack();
    await expect(viewer).toHaveCount(0);
    // The list was scrolled down to reach this card. Going back has to restore that position,
    // since a list that starts again at its top would leave the last card out of view.
    await expect(last).toBeInViewport();
    await page.getByRole('button', { name: 'View Less' }).click();
    await expect(favourites.part('Rated')).toBeVisible();
    // Some drills have no prebuilt list of related items, and requesting it fails.
    expectedErrors();
  });
}

test("a user opens a watched question and stops watching it, even if the server's reply is lost", async ({
  openApp,
  expectedErrors,
}) => {
  const favourites = new FavouritesPage(await openApp('/app/favourites', { width: 1280 }));
  await expect(favourites.filter('Favourites', 'Watched Answers')).toContainText('(5)');
  const cards = favourites.cards('Favourites', 'Watched Answers');
  await cards.nth(1).click();
  // Set up after the question is open, so that the pattern is in place for the one request under
  // test, and before the click that sends it.
  await dropReplies(favourites.page, '**/StopWatching.do*');
  await favourites.shown.getByRole('button', { name: 'Watching this question' }).click();
  // One less than the five at the start. The count has to drop although the page gets no answer to
  // its request.
  await expect(favourites.filter('Favourites', 'Watched Answers')).toContainText('(4)');
  expectedErrors();
});

test('the lists show changes made elsewhere, and each sport has its own', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/favourites', { width: 1280 });
  const favourites = new FavouritesPage(page);
  const frame = new FramePage(page);
  const cards = favourites.cards('Favourites', 'DRILLS');
  await expect(cards.first()).toContainText('Slip Left');
  await frame.choose('Folders');
  // Waits until the favourites page has been left. The store changes after that, so the new titles
  // can show up only if the page asks the server again on return.
  await page.locator('app-folders-home').waitFor();
  // Edits the server's data without the app taking part, as another device would. If the sample
  // title is missing, find returns undefined and the test stops here with an error.
  drills(server.store).find(({ title }) => title === 'Slip Left')!.title = 'Slip Right';
  threads(server.store).find(({ threadId }) => threadId === 52_002)!.title = 'A new title';
  await page.goBack();
  await expect(cards.first()).toContainText('Slip Right');
  // Stored as 'A new title' but expected as 'A New Title': the comparison respects case, so this
  // also checks that the page capitalises the words of a question.
  await expect(favourites.part('Favourites')).toContainText('A New Title');

  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Netball' }).click();
  await expect(favourites.part('Favourites')).toContainText('Store drills to find them quicker');
  await expect(favourites.filter('Favourites', 'Drills')).toBeDisabled();
});

test('the next user of the same device sees no favourites of the previous one', async ({
  expectedErrors,
  openApp,
}) => {
  const page = await openApp('/app/favourites', { width: 1280 });
  const favourites = new FavouritesPage(page);
  const frame = new FramePage(page);
  await favourites.cards('Favourites', 'DRILLS').first().click();
  await expect(favourites.shown).toContainText('Slip Left');
  await frame.openSideMenu();
  await frame.logOut();
  await page.getByRole('link', { name: 'Log in' }).click();
  // The second user arrives by clicks in the same browser page, not through another openApp, so
  // anything the first visit left behind could still show up.
  await new EntryPage(page).logIn('editor@kestrova.test', 'practice');
  await frame.openSideMenu();
  await frame.sideMenu().getByRole('link', { name: 'Favourites' }).click();
  await expect(favourites.part('Favourites')).toContainText('Store drills to find them quicker');
  await expect(favourites.filter('Favourites', 'Watched Answers')).toContainText('(0)');
  // The first user logged out while a drill was open, so the viewer has to be gone as well as the
  // lists.
  await expect(favourites.viewer).toHaveCount(0);
  expectedErrors();
});

test('favourites that did not load can be loaded again', async ({
  control,
  expectedErrors,
  openApp,
}) => {
  // Has to come before the app opens, because the page loads its favourites at once. With times at
  // 1, the first request fails and the one sent by 'Try again' succeeds.
  await control('next', { action: 'drills/UsersFavourites.do', status: 500, times: 1 });
  const page = await openApp('/app/favourites');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(new FavouritesPage(page).cards('Favourites', 'DRILLS').first()).toBeVisible();
  expectedErrors();
});
