import type { Page } from '@playwright/test';
import { type Bench, COACH, inMs, median, newPhone, open, slowDown } from './phone.ts';

const RUNS = 5;
/** Time in ms after which every search has finished. */
const SEARCH_TIME_MS = 6000;

interface Times {
  /** Time from the first reply to the first group of results, for a new search term. */
  fresh: number;
  /** Time from the tap on a recent search to the first groups of results, and to the last one. */
  known: number;
  whole: number;
}

/** Measures how quickly search results appear. */
export async function timeSearching(bench: Bench): Promise<void> {
  const times: Times[] = [];
  for (let run = 0; run < RUNS; run++) times.push(await time(bench));
  const fresh = median(times.map((each) => each.fresh));
  const known = median(times.map((each) => each.known));
  const whole = median(times.map((each) => each.whole));
  console.log(`The first results after the first reply: ${inMs(fresh)}`);
  console.log(`A known search after the tap: ${inMs(known)}, with all below it ${inMs(whole)}`);
}

async function time(bench: Bench): Promise<Times> {
  const page = await newPhone(bench, COACH);
  await open(page, `${bench.server.origin}/app/search/shooting`);
  await page.waitForTimeout(3000);
  await slowDown(page);
  const fresh = await watch(page, 'passing', async () => {
    await page.locator('app-search input').fill('passing');
    await page.locator('app-search input').press('Enter');
  });
  const known = await watch(page, 'shooting', async () => {
    const panel = page.locator('app-search-modal');
    // Dispatch the click directly, because the round menu may cover the button.
    const opener = page.locator('app-header-toolbar').getByRole('button', { name: 'Search' });
    await opener.last().dispatchEvent('click');
    await page.waitForTimeout(1500);
    await panel.getByRole('button', { name: /^shooting/ }).dispatchEvent('click');
  });
  await page.context().close();
  return {
    fresh: fresh.first - fresh.reply,
    known: known.first - known.tap,
    whole: known.last - known.tap,
  };
}

/**
 * Returns the times in ms of the last tap, the first reply, and the first and last group of
 * results.
 */
async function watch(page: Page, term: string, search: () => Promise<void>) {
  await page.evaluate((wanted) => {
    const seen = { tap: 0, reply: 0, first: 0, last: 0, groups: 0 };
    Object.assign(window, { seen });
    addEventListener('click', () => (seen.tap = performance.now()), true);
    new PerformanceObserver((list) => {
      const reply = list.getEntries().find(({ name }) => name.includes('gSearch'));
      if (reply) seen.reply = (reply as PerformanceResourceTiming).responseEnd;
    }).observe({ type: 'resource' });
    const look = (): void => {
      const page = document.querySelector('app-search');
      const isNew = page?.querySelector('.count b')?.textContent === wanted;
      const groups = page?.querySelectorAll('app-result-section').length ?? 0;
      if (isNew && groups > 0 && !page?.querySelector('.former') && groups !== seen.groups) {
        seen.first ||= performance.now();
        seen.last = performance.now();
        seen.groups = groups;
      }
      requestAnimationFrame(look);
    };
    look();
  }, term);
  await search();
  await page.waitForTimeout(SEARCH_TIME_MS);
  return page.evaluate(
    () => (window as unknown as { seen: Record<'tap' | 'reply' | 'first' | 'last', number> }).seen,
  );
}
