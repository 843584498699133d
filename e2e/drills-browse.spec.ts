import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { DrillsPage } from './pages/drills.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { control, expectedErrors, openApp } from './support/browser.ts';

const PASSING = '/app/drills/Hockey/passing-and-receiving';
const GATES = `${PASSING}/gates-race-H21004.jsp`;

async function open(path: string, width: number): Promise<[DrillsPage, Page]> {
  const page = await openApp(path, { width });
  return [new DrillsPage(page), page];
}

describe('any drill is a category and a row away', () => {
  it.each([
    ['touch', 390, 'tap'],
    ['mouse', 1280, 'click'],
  ] as const)('by %s', async (_, width, press) => {
    const [drills] = await open('/app/drills', width);
    await drills.category('Passing & Receiving')[press]();
    await drills.drill('Gates Race')[press]();
    await expect.poll(() => drills.openDrill().innerText()).toBe('Gates Race');
    expect(drills.place()).toBe(GATES);
    expect(await drills.marked()).toBe('Gates Race');
  });

  it('by keyboard, also the last of three hundred', async () => {
    const [drills, page] = await open('/app/drills/Agility', 1280);
    await drills.category('Warm-up Bank').press('Enter');
    const rows = page.locator('app-category-page .row');
    // The list is drawn once more when it knows its height.
    const moveDown = async () => {
      await rows.first().press('ArrowDown');
      return rows.nth(1).evaluate((row) => row === document.activeElement);
    };
    await expect.poll(moveDown).toBe(true);
    expect(await rows.count()).toBeLessThan(30);
    const list = page.locator('app-category-page .rows');
    await list.evaluate((element) => element.scrollTo(0, element.scrollHeight));
    await expect
      .poll(() =>
        rows
          .last()
          .boundingBox()
          .then((box) => box && box.y + box.height),
      )
      .toBe(800);
    const last = await rows.last().locator('b').innerText();
    await rows.last().press('Enter');
    await expect.poll(() => drills.openDrill().innerText()).toBe(last);
    await expect.poll(() => drills.marked()).toBe(last);
    // Not every drill has a prebuilt list of what goes with it.
    expectedErrors();
  });
});

it.each(['', '/kv'])(
  'a shared address below "%s/" opens the drill in its category',
  async (base) => {
    const [drills, page] = await open(base + GATES, 1280);
    await expect.poll(() => drills.openDrill().innerText()).toBe('Gates Race');
    await expect.poll(() => drills.marked()).toBe('Gates Race');

    // What is shown after a few slides is what a reload brings back.
    await drills.button('Next').last().click();
    await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
    await new FramePage(page).choose('Plans');
    await expect.poll(() => drills.place()).toBe('/app/plans');
    await page.goBack();
    await expect.poll(() => drills.openDrill().innerText()).toBe('Open Side, Reverse Side');
    await page.reload();
    await expect.poll(() => drills.openDrill().innerText()).toBe('Open Side, Reverse Side');
    await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');

    // The row of the drill that the page began with is no dead one.
    await drills.drill('Gates Race').click();
    await expect.poll(() => drills.openDrill().innerText()).toBe('Gates Race');
    await page.goBack();
    await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
    await page.goForward();
    await expect.poll(() => drills.marked()).toBe('Gates Race');
  },
);

it('a category stays as it was while another tab is in front', async () => {
  const [drills, page] = await open('/app/drills/Agility/warm-up-bank', 1280);
  const frame = new FramePage(page);
  const list = page.locator('app-category-page .rows');
  await list.evaluate((element) => element.scrollTo(0, 8000));
  await frame.choose('Plans');
  await expect.poll(() => frame.place()).toBe('/app/plans');
  await frame.choose('Drills');
  await expect.poll(() => drills.place()).toBe('/app/drills/Agility/warm-up-bank');
  expect(await list.evaluate((element) => element.scrollTop)).toBe(8000);
});

it('a drill reached by turning slides is open again after a look at another tab', async () => {
  const [drills, page] = await open(GATES, 1280);
  const frame = new FramePage(page);
  await expect.poll(() => drills.marked()).toBe('Gates Race');
  await drills.button('Next').last().click();
  await expect.poll(() => drills.marked()).toBe('Open Side, Reverse Side');
  await frame.choose('Plans');
  await expect.poll(() => drills.place()).toBe('/app/plans');
  await frame.choose('Drills');
  await expect.poll(() => drills.place()).toContain('/open-side-reverse-side-');
  expect(await drills.openDrill().innerText()).toBe('Open Side, Reverse Side');
});

it('newcomers begin with the best drills of their sport', async () => {
  const page = await openApp('/app/drills', { user: 'newcomer@kestrova.test', width: 1280 });
  await page.getByRole('button', { name: 'Add Rugby' }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  const recent = new DrillsPage(page).recent();
  await expect.poll(() => recent.count()).toBe(2);
  await recent.first().click();
  await expect.poll(() => page.url()).toMatch(/drills\/Rugby\/.+\.jsp$/);
});

it('phones find back from the drill to its category and to all of them', async () => {
  const [drills, page] = await open(GATES, 390);
  await expect.poll(() => drills.openDrill().innerText()).toBe('Gates Race');
  await drills.button('Back').first().tap();
  await expect.poll(() => drills.place()).toBe(PASSING);
  await page.getByRole('link', { name: 'All categories' }).tap();
  await expect.poll(() => drills.place()).toBe('/app/drills/Hockey');
  // The drill just seen has come to the front of the list.
  await expect.poll(() => drills.recent().first().innerText()).toContain('Gates Race');
});

it("the phone's own back button leads out of the drill, then out of its category", async () => {
  const page = await openApp(GATES, { phone: true });
  const drills = new DrillsPage(page);
  const press = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await drills.button('CONTINUE').click();
  await drills.openDrill().waitFor();
  await press();
  await expect.poll(() => drills.place()).toBe(PASSING);
  await press();
  await expect.poll(() => drills.place()).toBe('/app/drills/Hockey');
});

it('phones find back from the address of a drill that is gone', async () => {
  const [drills] = await open(`${PASSING}/gone-H1.jsp`, 390);
  await drills.heading('This drill is not here any more').waitFor();
  await drills.button('Back').tap();
  await drills.drill('Gates Race').waitFor();
  expect(drills.place()).toBe(PASSING);
});

it('begins with the last sport, also outside the tabs', async () => {
  const [drills] = await open('/drill', 1280);
  await drills.category('Passing & Receiving').waitFor();
});

it('another sport begins at its own categories', async () => {
  const [drills, page] = await open(GATES, 1280);
  await expect.poll(() => drills.openDrill().innerText()).toBe('Gates Race');
  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Netball' }).click();
  await drills.heading(/Netball\s*DRILLS/).waitFor();
  await drills.category('Shooting & Circle Play').waitFor();
  await expect.poll(() => drills.place()).toBe('/app/drills/Netball');
});

it('an address leads into its sport, whose folder may not be spelled like its name', async () => {
  const [drills] = await open('/app/drills/iceHockey', 1280);
  await drills.heading(/^Ice Hockey\s*DRILLS/).waitFor();
});

describe('the categories', () => {
  it('come out over an open one, and go with Escape or a choice', async () => {
    const [drills, page] = await open('/app/drills/Hockey/dribbling', 1280);
    await drills.button('Categories').click();
    await drills.category('Shooting').waitFor();
    await page.keyboard.press('Escape');
    await drills.category('Shooting').waitFor({ state: 'hidden' });
    await drills.button('Categories').press('Enter');
    await drills.category('Shooting').click();
    await drills.drill('Rebound Alley').waitFor();
    await drills.category('Shooting').waitFor({ state: 'hidden' });
  });

  it('and their drills can be asked for again when they did not come', async () => {
    await control('next', { action: 'drills/JustViewed.do', status: 503, times: 1 });
    await control('next', { action: 'drills/Hockey/catJSON.js', status: 503, times: 1 });
    const [drills] = await open('/app/drills/Hockey', 390);
    await drills.heading('The categories did not load').waitFor();
    await control('next', {
      action: 'drills/Hockey/dribbling/jsonIndex.jsp',
      status: 503,
      times: 1,
    });
    await drills.button('Try again').last().tap();
    await drills.category('Dribbling').waitFor();
    await drills.button('Try again').tap();
    await drills.recent().first().waitFor();
    await drills.category('Dribbling').tap();
    await drills.heading('The drills did not load').waitFor();
    await drills.button('Try again').tap();
    await drills.drill('Left, Right, Gone').waitFor();
    expectedErrors();
  });

  it.each([
    ['indoor-hockey', 'No drills here yet'],
    ['curling', 'Hockey has no such category'],
  ])('say what "%s" lacks and lead on', async (folder, heading) => {
    const [drills] = await open(`/app/drills/Hockey/${folder}`, 390);
    await drills.heading(heading).waitFor();
    await drills.button('All categories').tap();
    await drills.category('Dribbling').waitFor();
  });
});

it('rows of cards move one card on, and need no arrows when all fit', async () => {
  const [drills, page] = await open(PASSING, 1280);
  const cards = page.locator('app-top-rated-page app-card-slider');
  await cards.getByRole('button', { name: 'Next' }).click();
  await expect.poll(() => cards.locator('ul').evaluate((row) => row.scrollLeft)).toBe(268);
  await cards.getByRole('button', { name: 'Previous' }).click();
  await expect.poll(() => cards.locator('ul').evaluate((row) => row.scrollLeft)).toBe(0);
  await page.setViewportSize({ width: 2400, height: 800 });
  await cards.getByRole('button', { name: 'Next' }).waitFor({ state: 'hidden' });
  await drills.heading('TOP RATED DRILLS').waitFor();
});
