/*
 * Follows users through the drills: from a sport to a category, to a drill, and back again by
 * buttons, browser history, tabs and keyboard. Most tests start at an address through open and
 * then compare what DrillsPage reports: the drill shown, the marked row and the path. These change
 * at different moments, so they are mostly polled, and a step usually waits for the path before
 * the next one begins. Later tests cover failed loading, unknown addresses and the row of top
 * rated cards.
 */
import type { Page } from '@playwright/test';
import { drillByCode } from '../local-server/drills/library.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { leaveIntroduction } from './pages/introduction.page.ts';
import { expect, type OpenApp, test } from './support/test.ts';

const PASSING = '/app/drills/Hockey/passing-and-receiving';
/**
 * Serves both as an address to start from and as the path expected after the drill was chosen in
 * the list.
 */
const GATES = `${PASSING}/gates-race-H21004.jsp`;

/**
 * Returns two views of the same browser tab: the helper for drills, and the plain page for
 * whatever the helper doesn't cover.
 */
async function open(
  openApp: OpenApp,
  path: string,
  width: number,
  clock = false,
): Promise<[DrillsPage, Page]> {
  const page = await openApp(path, { width, clock });
  return [new DrillsPage(page), page];
}

test.describe('a user opens a drill from its category', () => {
  // The third value is the name of the locator method to call. "as const" keeps it as the literal
  // "tap" or "click", which TypeScript needs to accept it in [press]().
  for (const [by, width, press] of [
    ['touch', 390, 'tap'],
    ['mouse', 1280, 'click'],
  ] as const) {
    test(`by ${by}`, async ({ openApp }) => {
      const [drills] = await open(openApp, '/app/drills', width);
      await drills.category('Passing & Receiving')[press]();
      await drills.drill('Gates Race')[press]();
      await expect(drills.openDrill()).toHaveText('Gates Race');
      await expect.poll(() => drills.path()).toBe(GATES);
      await expect.poll(() => drills.marked()).toBe('Gates Race');
    });
  }

  test('by keyboard, even the last of three hundred', async ({ openApp, expectedErrors }) => {
    const [drills, page] = await open(openApp, '/app/drills/Agility', 1280);
    await drills.category('Warm-up Bank').press('Enter');
    const rows = page.locator('app-category-page .row');
    // The list is rendered again once its height is known, so the first key press may be lost.
    const moveDown = async () => {
      // A retry starts at the first row again, so repeated presses can't run past the second row.
      await rows.first().press('ArrowDown');
      return rows.nth(1).evaluate((row) => row === document.activeElement);
    };
    await expect.poll(moveDown).toBe(true);
    // Few rows are in the document at a time although the list is long, so the last one doesn't
    // exist until the list is scrolled.
    expect(await rows.count()).toBeLessThan(30);
    const list = page.locator('app-category-page .rows');
    await list.evaluate((element) => element.scrollTo(0, element.scrollHeight));
    // The lower edge of the last row must settle at 800 pixels. The locator is resolved anew on
    // each poll, because rows are replaced while scrolling. boundingBox gives null for a row
    // without a box, and polling then goes on.
    await expect
      .poll(() =>
        rows
          .last()
          .boundingBox()
          .then((box) => box && box.y + box.height),
      )
      .toBe(800);
    const last = await rows.last().locator('b').innerText();
    // Find it by title, because more rows may be rendered around it meanwhile.
    await drills.drill(last).press('Enter');
    await expect(drills.openDrill()).toHaveText(last);
    await expect.poll(() => drills.marked()).toBe(last);
    // Some drills have no prebuilt list of related items, and requesting it fails.
    expectedErrors();
  });
});

// The second round opens /kv/app/drills and so on. The paths expected below are the same in both
// rounds, without the base.
for (const base of ['', '/kv']) {
  test(`a shared address below "${base}/" opens the drill in its category`, async ({ openApp }) => {
    const [drills, page] = await open(openApp, base + GATES, 1280);
    await expect(drills.openDrill()).toHaveText('Gates Race');
    await expect.poll(() => drills.marked()).toBe('Gates Race');

    // A reload opens the drill that was shown last.
    await drills.button('Next').last().click();
    // The mark in the list must follow the viewer, although no row was pressed.
    await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
    await new FramePage(page).choose('Plans');
    await expect.poll(() => drills.path()).toBe('/app/plans');
    // Back must lead to the drill reached with "Next", not to the one in the address that was
    // opened first.
    await page.goBack();
    await expect(drills.openDrill()).toHaveText('Open Side, Reverse Side');
    await page.reload();
    await expect(drills.openDrill()).toHaveText('Open Side, Reverse Side');
    await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');

    // The row of the first drill still works.
    await drills.drill('Gates Race').click();
    await expect(drills.openDrill()).toHaveText('Gates Race');
    // The click on the row added a step to the history: Back returns to the second drill, and
    // Forward to "Gates Race" again.
    await page.goBack();
    await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
    await page.goForward();
    await expect.poll(() => drills.marked()).toBe('Gates Race');
  });
}

test('a category keeps its scroll position while the user is on another tab', async ({
  openApp,
}) => {
  const [drills, page] = await open(openApp, '/app/drills/Agility/warm-up-bank', 1280);
  const frame = new FramePage(page);
  const list = page.locator('app-category-page .rows');
  await list.evaluate((element) => element.scrollTo(0, 8000));
  await frame.choose('Plans');
  // Without this wait, the next choice could come before the tab has changed, and the list would
  // never have been left.
  await expect.poll(() => frame.path()).toBe('/app/plans');
  await frame.choose('Drills');
  await expect.poll(() => drills.path()).toBe('/app/drills/Agility/warm-up-bank');
  // Read once, without polling: the position must already be right when the path is back.
  expect(await list.evaluate((element) => element.scrollTop)).toBe(8000);
});

test('after Next, a tap in the list leads back, and the drill is open again after a visit to another tab', async ({
  openApp,
  server,
}) => {
  // Changed in the store before the app opens, so that the page loads the new title. The accent
  // makes the title differ from the plain letters in the drill's address.
  drillByCode(server.store, 'H21004')!.title = 'Gâtes Race';
  const [drills, page] = await open(openApp, PASSING, 1280);
  const frame = new FramePage(page);
  await drills.drill('Gâtes Race').click();
  await expect.poll(() => drills.marked()).toBe('Gâtes Race');
  await drills.button('Next').last().click();
  await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
  // The pair of steps is done twice, because the second "Next" starts from a drill chosen in the
  // list and not from the first one opened.
  await drills.drill('Gâtes Race').click();
  await expect.poll(() => drills.marked()).toBe('Gâtes Race');
  await drills.button('Next').last().click();
  await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
  await frame.choose('Plans');
  await expect.poll(() => drills.path()).toBe('/app/plans');
  await frame.choose('Drills');
  // Just the part made from the title is compared; the hyphen at its end leads over to the rest of
  // the file name.
  await expect.poll(() => drills.path()).toContain('/open-side-reverse-side-');
  await expect(drills.openDrill()).toHaveText('Open Side, Reverse Side');
});

test('Back opens the last drill, even if another sport was chosen on another tab', async ({
  openApp,
}) => {
  const [drills, page] = await open(openApp, GATES, 1280);
  await expect(drills.openDrill()).toHaveText('Gates Race');
  await new FramePage(page).choose('Plans');
  await expect.poll(() => drills.path()).toBe('/app/plans');
  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Netball' }).click();
  // Back is pressed after the chooser has gone, so that it acts on the page and not on an open
  // dialog.
  await expect(page.locator('app-change-sport')).toHaveCount(0);
  await page.goBack();
  await expect(drills.openDrill()).toHaveText('Gates Race');
});

test('new users first see the best drills of their sport', async ({ openApp }) => {
  const page = await openApp('/app/drills', { user: 'newcomer@kestrova.test', width: 1280 });
  await page.getByRole('button', { name: 'Add Rugby', exact: true }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  await leaveIntroduction(page);
  const recent = new DrillsPage(page).recent();
  await expect(recent).toHaveCount(2);
  // The number of cards must not depend on the width, so it is checked at 1280 and again at 600
  // pixels.
  await page.setViewportSize({ width: 600, height: 800 });
  await expect(recent).toHaveCount(2);
  await recent.first().click();
  // It doesn't matter which drill comes first, as long as it belongs to Rugby.
  await expect.poll(() => page.url()).toMatch(/drills\/Rugby\/.+\.jsp$/);
});

test('on a phone, the user goes back from a drill to its category and to all categories', async ({
  openApp,
}) => {
  const [drills, page] = await open(openApp, GATES, 390);
  await expect(drills.openDrill()).toHaveText('Gates Race');
  await drills.button('Back').first().tap();
  await expect.poll(() => drills.path()).toBe(PASSING);
  await page.getByRole('link', { name: 'All categories' }).tap();
  await expect.poll(() => drills.path()).toBe('/app/drills/Hockey');
  // The drill just viewed is now the first of the recent ones.
  await expect.poll(() => drills.recent().first().innerText()).toContain('Gates Race');
});

test('Back right after a tap on a drill keeps the address of its category', async ({ openApp }) => {
  // The last argument turns on the controlled clock, with which the test can later move the page's
  // timers on by a second.
  const [drills, page] = await open(openApp, PASSING, 390, true);
  // Runs inside the page, because calls from the test would take too long between the tap and
  // Back. It looks at the address every millisecond until the drill's has been set, waits 100 ms
  // more, and goes back.
  await drills.drill('Gates Race').evaluate(async (row: HTMLElement) => {
    const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
    row.click();
    while (!location.pathname.endsWith('.jsp')) await sleep(1);
    await sleep(100);
    history.back();
  });
  await expect.poll(() => drills.path()).toBe(PASSING);
  // By now, the viewer could have set the address of its drill again.
  await page.clock.runFor(1000);
  // A single check, because polling would already be content with one right moment.
  expect(drills.path()).toBe(PASSING);
});

test("the phone's back button closes the drill, then its category", async ({ openApp }) => {
  const page = await openApp(GATES, { phone: true });
  const drills = new DrillsPage(page);
  // The button is imitated by the event "backbutton" on the document. It isn't the browser's own
  // Back, so the app itself has to change the path.
  const press = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await drills.button('CONTINUE').click();
  await expect(drills.openDrill()).toBeVisible();
  await press();
  // The path is awaited between the presses, so that the second one meets the category and not a
  // drill that is still closing.
  await expect.poll(() => drills.path()).toBe(PASSING);
  await press();
  await expect.poll(() => drills.path()).toBe('/app/drills/Hockey');
});

test('on a phone, Back leads from a drill that no longer exists to its category', async ({
  openApp,
}) => {
  // No drill has this address, but the category in it is real, so Back still has somewhere to
  // lead.
  const [drills] = await open(openApp, `${PASSING}/gone-H1.jsp`, 390);
  await expect(drills.heading('This drill is not here any more')).toBeVisible();
  await drills.button('Back').tap();
  await expect(drills.drill('Gates Race')).toBeVisible();
  await expect.poll(() => drills.path()).toBe(PASSING);
});

test('drills open in the last used sport, even outside the tabs', async ({ openApp }) => {
  // This address names neither a sport nor a category. That a Hockey category appears shows that
  // the sport came from the user's last visit.
  const [drills] = await open(openApp, '/drill', 1280);
  await expect(drills.category('Passing & Receiving')).toBeVisible();
});

test('choosing another sport opens its categories', async ({ openApp }) => {
  const [drills, page] = await open(openApp, GATES, 1280);
  await expect(drills.openDrill()).toHaveText('Gates Race');
  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Netball' }).click();
  // \s* allows for a line break or no space at all between the name of the sport and the word
  // below it.
  await expect(drills.heading(/Netball\s*DRILLS/)).toBeVisible();
  await expect(drills.category('Shooting & Circle Play')).toBeVisible();
  await expect.poll(() => drills.path()).toBe('/app/drills/Netball');
});

test("the focus moves to an opened category, and returns to a drill's row when the drill closes", async ({
  openApp,
}) => {
  const [drills, page] = await open(openApp, '/app/drills/Hockey', 390);
  // The locator is looked up again at each check, so it finds the category's heading first and the
  // drill's row later.
  const focused = page.locator(':focus');
  await drills.category('Passing & Receiving').press('Enter');
  await expect(focused).toHaveText('Passing & Receiving');
  await drills.drill('Gates Race').press('Enter');
  await expect(drills.openDrill()).toHaveText('Gates Race');
  await drills.button('Back').first().press('Enter');
  await expect(focused).toContainText('Gates Race');
});

test('an address opens its sport, even if the folder is spelled differently from the name', async ({
  openApp,
}) => {
  const [drills] = await open(openApp, '/app/drills/iceHockey', 1280);
  await expect(drills.heading(/^Ice Hockey\s*DRILLS/)).toBeVisible();
});

test.describe('the categories', () => {
  test('open over a category, and close with Escape or a choice', async ({ openApp }) => {
    const [drills, page] = await open(openApp, '/app/drills/Hockey/dribbling', 1280);
    await drills.button('Categories').click();
    await expect(drills.category('Shooting')).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(drills.category('Shooting')).toBeHidden();
    // Escape also works just as they open and the button disappears.
    await drills.button('Categories').evaluate(async (button: HTMLElement) => {
      button.focus();
      button.click();
      // Waits until the button has left the document and sends Escape at once. Removing a focused
      // element leaves the focus on the body unless something else takes it, so the key press
      // bubbles up from whatever is active at that moment.
      while (button.isConnected) await new Promise((next) => setTimeout(next));
      const escape = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true });
      document.activeElement?.dispatchEvent(escape);
    });
    await expect(drills.category('Shooting')).toBeHidden();
    await drills.button('Categories').press('Enter');
    await drills.category('Shooting').click();
    await expect(drills.drill('Rebound Alley')).toBeVisible();
    await expect(drills.category('Shooting')).toBeHidden();
  });

  test('and their drills can be loaded again after an error', async ({
    openApp,
    control,
    expectedErrors,
  }) => {
    // Both errors must be set up before the app opens, because the page asks for the recent drills
    // and the categories straight away. With times at 1, the next request for the same action gets
    // through.
    await control('next', { action: 'drills/JustViewed.do', status: 503, times: 1 });
    await control('next', { action: 'drills/Hockey/catJSON.js', status: 503, times: 1 });
    const [drills, page] = await open(openApp, '/app/drills/Hockey', 390);
    // Wait until the round menu has closed: a tap soon after that, in the same place, counts as a
    // double tap.
    await expect(page.locator('app-circular-menu:not(.active)')).toHaveCount(1);
    await expect(drills.heading('The categories did not load')).toBeVisible();
    await control('next', {
      action: 'drills/Hockey/dribbling/jsonIndex.jsp',
      status: 503,
      times: 1,
    });
    // The recent drills are above the categories, and move them down when they load.
    await expect(drills.button('Try again')).toHaveCount(2);
    // The lower of the two buttons belongs to the categories. Once they have loaded, one button is
    // left, so the next tap needs no last().
    await drills.button('Try again').last().tap();
    await expect(drills.category('Dribbling')).toBeVisible();
    await drills.button('Try again').tap();
    await expect(drills.recent().first()).toBeVisible();
    await drills.category('Dribbling').tap();
    await expect(drills.heading('The drills did not load')).toBeVisible();
    // A tap soon after another in the same place counts as a double tap and is ignored, so try
    // again.
    await expect(async () => {
      const again = drills.button('Try again');
      // If an earlier tap worked after all, the button is gone, and tapping it would use up the
      // whole timeout. The check goes straight to the drill instead.
      if (await again.isVisible()) await again.tap({ timeout: 5000 });
      await expect(drills.drill('Left, Right, Gone')).toBeVisible({ timeout: 5000 });
    }).toPass();
    expectedErrors();
  });

  // The first folder is a category without drills, the second is none of the sport's categories.
  // The two must be told apart by their headings.
  for (const [folder, heading] of [
    ['indoor-hockey', 'No drills here yet'],
    ['curling', 'Hockey has no such category'],
  ]) {
    test(`say what is wrong with "${folder}", and lead back to all categories`, async ({
      openApp,
    }) => {
      const [drills] = await open(openApp, `/app/drills/Hockey/${folder}`, 390);
      await expect(drills.heading(heading)).toBeVisible();
      await drills.button('All categories').tap();
      await expect(drills.category('Dribbling')).toBeVisible();
    });
  }
});

test('arrows move a row of cards by one card, and disappear when all cards fit', async ({
  openApp,
}) => {
  const [drills, page] = await open(openApp, PASSING, 1280);
  const cards = page.locator('app-top-rated-page app-card-slider');
  await cards.getByRole('button', { name: 'Next' }).click();
  // One press moves the row by 268 pixels. The value is polled, because scrolling may take a
  // moment.
  await expect.poll(() => cards.locator('ul').evaluate((row) => row.scrollLeft)).toBe(268);
  await cards.getByRole('button', { name: 'Previous' }).click();
  await expect.poll(() => cards.locator('ul').evaluate((row) => row.scrollLeft)).toBe(0);
  await page.setViewportSize({ width: 2400, height: 800 });
  // toBeHidden also passes when the button has been removed altogether. The heading checked next
  // shows that the row itself is still there.
  await expect(cards.getByRole('button', { name: 'Next' })).toBeHidden();
  await expect(drills.heading('TOP RATED DRILLS')).toBeVisible();
});
