import type { Page } from '@playwright/test';
import { sketches } from '../../local-server/sketches/sketch.ts';
import { type Bench, COACH, inMs, median, newPhone, open, slowDown } from './phone.ts';

const LONG_LIST = '/app/drills/Agility/warm-up-bank';
/** Numbers of items in a folder. Whatever doesn't depend on them takes equally long in both. */
const FILED = [30, 1000];
const FOLDER = 12;
/** Speed of a quick flick, in px per frame. */
const FLICK = 60;
/** Duration of a frame at 60 frames per second, in ms. */
const FRAME = 1000 / 60;

export async function timeScrolling(bench: Bench): Promise<void> {
  const page = await newPhone(bench, COACH);
  await showPhotographs(page);
  await open(page, bench.server.origin + LONG_LIST);
  await slowDown(page);
  console.log(`Scrolling 300 drills: ${await flick(page, 'app-category-page .rows', 600)}`);
  await page.context().close();
  for (const count of FILED) await timeFolder(bench, count);
}

/** Measures opening, searching and scrolling a folder with this many items. */
async function timeFolder(bench: Bench, count: number): Promise<void> {
  const all = sketches(bench.server.store);
  const filed = Array.from({ length: count }, (_, index) => ({
    ...all[0],
    customPracticeId: 700_000 + index,
    title: `Sheet ${index}`,
    sessionFolderId: FOLDER,
  }));
  all.push(...filed);
  const page = await newPhone(bench, COACH);
  await open(page, `${bench.server.origin}/app/folders`);
  await slowDown(page);
  const shown = page.locator('app-folders-home:not(.under)');
  const cards = shown.locator('app-folder-card');
  const start = performance.now();
  await cards.getByRole('button', { name: 'Drills', exact: true }).first().press('Enter');
  await cards.filter({ hasText: 'Sheet' }).first().waitFor();
  const opened = performance.now();
  await shown.getByLabel('Search this folder').fill('sheet 17');
  await cards.filter({ hasText: 'Sheet 17' }).first().waitFor();
  await cards.filter({ hasText: 'Sheet 2' }).first().waitFor({ state: 'detached' });
  const found = performance.now();
  await shown.getByLabel('Search this folder').fill('');
  await cards.nth(5).waitFor();
  console.log(
    `A folder of ${count} items: opened after ${inMs(opened - start)}, searched in ${inMs(found - opened)}`,
  );
  const area = 'app-folders-home:not(.under) .rows';
  console.log(`Scrolling them: ${await flick(page, area, 600)}`);
  await page.context().close();
  all.splice(all.indexOf(filed[0]), count);
}

/**
 * Replaces the sample pictures by a photograph. The samples are SVG drawings, which take longer to
 * render than real drills' pictures.
 */
export async function showPhotographs(page: Page): Promise<void> {
  const photograph = { path: 'src/assets/gfx/availableToWork.png' };
  await page.route(/\/(thumbs|thumbnail|sketches)\//, (route) => route.fulfill(photograph));
}

/** Returns frame times while scrolling a list down and up again. */
export async function flick(page: Page, list: string, count: number): Promise<string> {
  const frames = await page.locator(list).first().evaluate(scroll, { step: FLICK, count });
  const dropped = frames.filter((time) => time > FRAME * 1.5).length;
  const sorted = frames.toSorted((a, b) => a - b);
  const slow = sorted[Math.floor(count * 0.95)].toFixed(1);
  return `${median(frames).toFixed(1)} ms a frame, a twentieth over ${slow} ms, ${dropped} of ${count} late`;
}

async function scroll(
  list: Element,
  { step, count }: { step: number; count: number },
): Promise<number[]> {
  const inside = (list as { getScrollElement?: () => Promise<HTMLElement> }).getScrollElement;
  const area = inside ? await inside.call(list) : list;
  const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve));
  const times: number[] = [];
  let way = step;
  area.scrollTop = 0;
  for (let last = await nextFrame(); times.length < count;) {
    const before = area.scrollTop;
    area.scrollTop += way;
    if (area.scrollTop === before) way = -way;
    const now = await nextFrame();
    times.push(now - last);
    last = now;
  }
  return times;
}
