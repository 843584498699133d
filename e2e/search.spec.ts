/*
 * Tests the search from end to end: results of many kinds, failures, new items, order of arrival,
 * change of user and use by keyboard. SearchPage drives the search in all tests, while other page
 * objects log in, draw or open menus. Where timing matters, control delays or fails chosen replies
 * before the search that triggers them. Checks that something is hidden mostly follow a check that
 * newer content is visible, since they would otherwise pass too early.
 */
import type { Page } from '@playwright/test';
import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { SearchPage } from './pages/search.page.ts';
import { SketchPage } from './pages/sketch.page.ts';
import { expect, test } from './support/test.ts';

// Runs the same journey at a phone's width and a desktop's, as the layout changes between them.
for (const width of [390, 1280]) {
  test(`one search finds every kind of item at ${width} px, and opens it beside the list`, async ({
    openApp,
  }) => {
    const page = await openApp('/logged-out/login', { user: null, width });
    await new EntryPage(page).logIn('coach@kestrova.test', 'practice');
    const search = new SearchPage(page);
    await search.find('passing');
    // Two digits are required, so 25 results would fit, but 7 or 120 would not.
    await expect(search.summary).toHaveText(/We found \d\d results for your search: passing/);
    for (const name of ['Drill Categories', 'Drills', 'My Plans', 'Sessions', 'Answers', 'Web']) {
      await expect(search.group(name)).toBeVisible();
    }

    await search.card('Gates Race').click();
    await expect(search.open.getByText('Eight gates of two cones').first()).toBeVisible();
    // Taken while the result is open, and compared after Back to prove that the list hasn't
    // jumped.
    const position = await search.scrolled();
    await page.goBack();
    await expect(search.open).toBeHidden();
    expect(await search.scrolled()).toBe(position);

    await search.viewAll('WEB VIDEOS').click();
    // The list form demands exactly one heading, so the other groups must be gone.
    await expect(search.headings).toHaveText(['WEB VIDEOS']);
    if (width < 768) {
      const field = page.getByRole('searchbox', { name: 'Search again' });
      await field.click();
      // The on-screen keyboard takes half of the window.
      await page.setViewportSize({ width, height: 400 });
      // Types into whatever has the focus. The field reads "passing!" only if it kept the focus
      // when the window shrank.
      await page.keyboard.type('!');
      await expect(field).toHaveValue('passing!');
      // Gives back the full height, so the steps below don't run in half a window.
      await page.setViewportSize({ width, height: 844 });
    }
    await search.card('Passing for beginners').click();
    await expect(search.open.getByText('The first Hockey lesson').first()).toBeVisible();
    await page.goBack();
    await search.button('View Less').click();

    await search.card('Passing & Receiving').click();
    // A category leads to a page of its own instead of opening beside the list. The path changes
    // some time after the click, so it is polled.
    await expect.poll(() => new FramePage(page).path()).toContain('/passing-and-receiving');
    await page.goBack();
    await search.card('Gates Race').click();
    await expect(search.open).toBeVisible();
    await search.openBox();
    // Repeating the same search has to close the open result, even though the term is unchanged.
    await search.recent('passing').click();
    await expect(search.open).toBeHidden();
    await expect(search.card('Gates Race')).toBeVisible();
  });
}

test('a search that failed can be repeated, and a recent one shows its results without a request', async ({
  openApp,
  control,
  requests,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const search = new SearchPage(page);
  // Must be set before the search, so that the drill request fails and the other places can still
  // answer.
  await control('next', { action: 'drills/SearchDrills.do', status: 503 });
  await search.find('shooting');
  await expect(page.getByText('Some places did not answer')).toBeVisible();
  await search.button('Try again').click();
  await expect(search.group('Drills')).toBeVisible();
  await expect(page.getByText('Some places did not answer')).toBeHidden();
  expectedErrors();

  await search.find('corner');
  // The number must start with 1 to 9, so "0 results" doesn't pass.
  await expect(search.summary).toHaveText(/[1-9]\d* results for your search: corner/);
  await expect(search.group('Web')).toBeVisible();
  // Counts the drill requests so far, reading the list anew at each call.
  const asked = async () =>
    (await requests()).filter(({ address }) => address.includes('SearchDrills')).length;
  // Counted only after the search for "corner" has shown its results, so its own request is
  // already included.
  const before = await asked();
  await search.openBox();
  await search.recent('shooting').click();
  await expect(search.summary).toHaveText(/your search: shooting/);
  await expect(search.group('Drills')).toBeVisible();
  // An equal count proves that the results for "shooting" came from what was kept.
  expect(await asked()).toBe(before);
});

test('a new drawing is found by a search that had no results before, and so is its new title', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280 });
  const search = new SearchPage(page);
  await search.find('zebra');
  // This empty result is the point of the test: if it were kept and reused, the drawing made below
  // would not be found.
  await expect(search.summary).toContainText('0 results');
  await page.goBack();
  const board = new ChalkboardPage(page);
  await board.begin('Zebra press', 'Full Pitch');
  await board.ready();
  await board.press('Lines/Shapes');
  await board.draw([100, 200], [200, 260]);
  await board.leave('Save & Exit');
  // Saving has finished with the editor only when it has left the page. Searching sooner could
  // miss the drawing.
  await expect(page.locator('lib-chalk-board')).toHaveCount(0);
  await search.find('zebra');
  await search.card('Zebra press').click();
  const sketch = new SketchPage(page);
  await sketch.editTexts();
  await sketch.titleField().fill('Zebra trap');
  await sketch.button('Close').last().click();
  // Waits for the new title on the item itself before going back to the list.
  await expect(sketch.title()).toHaveText('Zebra trap');
  await page.goBack();
  // The card must carry the new title in the list that was loaded under the old one.
  await search.card('Zebra trap').click();
  await expect(sketch.title()).toHaveText('Zebra trap');
});

/** Starts to record, at each frame, where the first drill card is. */
const watchCard = (page: Page) =>
  page.evaluate(() => {
    // A set keeps each position once: a card that stays at 180 leaves one entry, and a move to 240
    // adds a second.
    const places = new Set<number>();
    const look = () => {
      const card = document.querySelector('app-search app-drill-card');
      // Rounding keeps fractions of a pixel from counting as a move.
      if (card) places.add(Math.round(card.getBoundingClientRect().top));
      // Looks again at the next frame and never stops by itself; the loop ends with the page.
      requestAnimationFrame(look);
    };
    look();
    // This code runs in the browser, so the set is put on window for a later evaluate to read. A
    // full reload would lose it.
    Object.assign(window, { places });
  });

test("results don't move when later ones arrive, and two searches never mix", async ({
  openApp,
  control,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const search = new SearchPage(page);
  const slow = ['Threads/Search.do', 'SearchShopSessions.do', 'YouTubeSearch.do'];
  // Holds back three of the sources by half a second, so that their results arrive after the first
  // ones are shown.
  for (const action of slow) await control('next', { action: `drills/${action}`, delayMs: 500 });
  // Has to start before the search, or the card's first position could be missed.
  await watchCard(page);
  await search.find('passing');
  await expect(search.group('My Media')).toBeVisible();
  // Exactly 1 also proves that a card was seen at all, since none would give 0.
  expect(
    await page.evaluate(() => (window as unknown as { places: Set<number> }).places.size),
  ).toBe(1);

  await control('next', { action: 'drills/SearchDrills.do', delayMs: 1500 });
  // This reply arrives while the next search is already running.
  const isLate = page.waitForResponse(/SearchDrills.*tackle/);
  await search.find('tackle');
  await expect(search.summary).toContainText('tackle');
  await search.find('goalkeeper');
  await expect(search.group('Web')).toBeVisible();
  // Only from here on could the late reply for "tackle" have spoiled the list, so the checks for
  // mixing follow it.
  await isLate;
  await expect(search.summary).toHaveText(/your search: goalkeeper/);
  await expect(search.card('Is goalkeeper overrated')).toBeVisible();
  await expect(search.card('Is tackle overrated')).toBeHidden();
});

test('the next coach on the same device sees no searches or results of the previous one', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const search = new SearchPage(page);
  await search.find('passing');
  await expect(search.group('My Plans')).toBeVisible();
  const frame = new FramePage(page);
  await frame.openSideMenu();
  // The change of user goes through the app's own controls without a fresh load by the test, so
  // anything left in memory would show up.
  await frame.logOut();
  await page.getByRole('link', { name: 'Log in' }).click();
  await new EntryPage(page).logIn('colleague@kestrova.test', 'practice');
  await search.openBox();
  await expect(page.getByText('Popular searches')).toBeVisible();
  // Checked after the box is known to be open, because a closed box would hide the term as well.
  await expect(search.recent('passing')).toBeHidden();
  await search.find('passing');
  await expect(search.group('Drills')).toBeVisible();
  await expect(search.group('Web')).toBeVisible();
  // This account has no media of its own for the term. The groups above must be there first, or a
  // list still loading would pass.
  await expect(search.group('My Media')).toBeHidden();
});

test('a user opens search results by keyboard, and Back returns the focus to them', async ({
  openApp,
}) => {
  const page = await openApp('/app/search/passing', { width: 1280 });
  const search = new SearchPage(page);
  await expect(search.group('My Media')).toBeVisible();
  await search.group('Drills').focus();
  await page.keyboard.press('Enter');
  await expect(search.headings).toHaveText(['DRILLS']);
  // This also works if the user goes back before the drill has loaded.
  for (const ms of [50, 200, 500]) {
    // Each round must start on the card, as Enter acts on whatever has the focus.
    await search.card('Gates Race').focus();
    await page.keyboard.press('Enter');
    // The three pauses, from 50 to 500 ms, let Back come at different stages of opening the drill.
    await page.waitForTimeout(ms);
    await page.goBack();
    // The focus has to return to the same card, not to the top of the page, or the user would lose
    // their place.
    await expect(search.card('Gates Race')).toBeFocused();
    await expect(search.headings).toHaveText(['DRILLS']);
  }
  await search.find('tackle');
  await expect(search.summary).toHaveText(/your search: tackle/);
  // After a new search, the focus moves on to the first heading of the new results.
  await expect(search.headings.first()).toBeFocused();
});
