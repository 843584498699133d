import type { Page } from '@playwright/test';
import { type Bench, COACH, COLLEAGUE, inMs, median, newPhone, open, slowDown } from './phone.ts';
import { showPhotographs } from './scrolling.ts';

const RUNS = 5;
/** After this time without a request, in ms, preloading has finished. */
const ALL_THERE = 3500;

interface Tap {
  name: string;
  at: string;
  user?: string;
  /** Selector of an element to open first. */
  by?: string;
  /** Selector of the element to tap, and of the element that then appears. */
  on: string;
  shows: string;
}

/** Time in ms from the tap to the first visible change, and to the expected result. */
interface Answer {
  first: number;
  result: number;
}

const HEADER = 'ion-router-outlet app-header-toolbar';

const TAPS: Tap[] = [
  {
    name: 'a category',
    at: '/app/drills/Hockey',
    on: 'app-sport-categories cdk-virtual-scroll-viewport a[href*="passing"]',
    shows: 'app-category-page .row b',
  },
  {
    name: 'a drill',
    at: '/app/drills/Hockey/passing-and-receiving',
    on: 'app-category-page a.row',
    shows: 'app-drills app-drills-description',
  },
  {
    name: 'the clipboard',
    at: '/app/drills/Hockey',
    user: COLLEAGUE,
    on: `${HEADER} .clipboard`,
    shows: 'app-clipboard h1',
  },
  {
    name: 'the side menu',
    at: '/app/drills/Hockey',
    on: `${HEADER} app-profile-menu-button button`,
    shows: 'app-side-menu .name',
  },
  {
    name: 'a card of home',
    at: '/app/home',
    on: 'app-trending button.open',
    shows: 'app-drills app-drills-description',
  },
  {
    name: 'the search',
    at: '/app/drills/Hockey',
    on: `${HEADER} [aria-label="Search"]`,
    shows: 'app-search-modal app-search-suggestions',
  },
  {
    name: 'a plan',
    at: '/app/folders/990101',
    by: 'app-folder-card button.card:has-text("Autumn, week 1")',
    on: 'app-session-summary button:has-text("View")',
    shows: 'app-session-mob h1',
  },
];

/** Measures how quickly the app reacts to taps. */
export async function timeTaps(bench: Bench): Promise<void> {
  for (const tap of TAPS) {
    const answers: Answer[] = [];
    for (let run = 0; run < RUNS; run++) answers.push(await time(bench, tap));
    const first = inMs(median(answers.map((answer) => answer.first)));
    const result = inMs(median(answers.map((answer) => answer.result)));
    console.log(`A tap on ${tap.name}: answered after ${first}, done after ${result}`);
  }
}

async function time(bench: Bench, { at, user = COACH, by, on, shows }: Tap): Promise<Answer> {
  const page = await newPhone(bench, user);
  await showPhotographs(page);
  await open(page, bench.server.origin + at);
  // The round menu opens by itself at the start, and would cover the page.
  await isQuiet(page);
  await page.evaluate(() =>
    document.querySelector<HTMLElement>('app-circular-menu.active .main')?.click(),
  );
  // For this user, the clipboard opens by itself at the start.
  const close = page.locator('app-clipboard').getByRole('button', { name: 'Close' });
  if (user === COLLEAGUE) await close.click();
  if (by) {
    await page
      .locator(by)
      .first()
      .evaluate((element: HTMLElement) => element.click());
    await isQuiet(page);
  }
  await page.waitForTimeout(500);
  await slowDown(page);
  const target = page.locator(on).first();
  const answer = await target.evaluate(tapAndWait, shows);
  await page.context().close();
  return answer;
}

async function isQuiet(page: Page): Promise<void> {
  let isBusy = true;
  while (isBusy) {
    const request = page.waitForEvent('request', { timeout: ALL_THERE });
    isBusy = await request.then(
      () => true,
      () => false,
    );
  }
}

/** Taps the element and checks for the result after each rendered frame. Runs in the page. */
async function tapAndWait(target: Element, shows: string): Promise<Answer> {
  const frameDrawn = () =>
    new Promise((resolve) =>
      requestAnimationFrame(() => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = resolve;
        port2.postMessage(0);
      }),
    );
  const isShown = () =>
    [...document.querySelectorAll(shows)].some((element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect();
      const isInView = right > 0 && left < innerWidth && bottom > 0 && top < innerHeight;
      return (
        bottom > top &&
        isInView &&
        element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
      );
    });
  let hasChanged = false;
  const changes = new MutationObserver(() => (hasChanged = true));
  await frameDrawn();
  changes.observe(document.body, { subtree: true, childList: true, attributes: true });
  const start = performance.now();
  (target as HTMLElement).click();
  let first = 0;
  for (;;) {
    await frameDrawn();
    const time = performance.now() - start;
    if (hasChanged) first ||= time;
    if (isShown()) return { first, result: time };
  }
}
