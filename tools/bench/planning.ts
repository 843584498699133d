import type { Page } from '@playwright/test';
import { PlannerPage } from '../../e2e/pages/planner.page.ts';
import { readFrames, watchFrames } from './frames.ts';
import { type Bench, inMs, median, signIn } from './phone.ts';

/** Sample plan for a whole season. */
const LONG_PLAN = 100_177;
const OPENINGS = 5;
const CHANGES = 10;
const KEYS = 60;
const STEPS = 120;

/**
 * Measures the plan editor with 40 practices and 60 diagrams: opening, typing and dragging. Runs on
 * a desktop page, without slowing down the processor.
 */
export async function timePlanning(bench: Bench): Promise<void> {
  const page = await newDesk(bench);
  const planner = new PlannerPage(page);
  const openings = await openRepeatedly(page, planner);
  await planner.edit();
  // Ionic's menu takes the focus from all fields until it has closed.
  await page.locator('ion-popover:visible').waitFor({ state: 'detached' });
  const changes = await changeTitles(page, planner);
  console.log(
    `Laying out 40 practices with 60 diagrams: the page is ready after ${inMs(median(openings))}, and after a change in ${inMs(median(changes))}`,
  );
  const keys = (await typeText(page, planner)).sort((a, b) => a - b);
  console.log(
    `Typing in them: ${inMs(median(keys))} a key, the slowest twentieth over ${late(keys)}`,
  );
  const frames = (await dragPractice(page, planner)).sort((a, b) => a - b);
  console.log(
    `Dragging one of them: ${median(frames).toFixed(1)} ms a frame, the slowest twentieth over ${late(frames)}`,
  );
  await page.context().close();
}

const late = (sorted: number[]): string =>
  `${sorted[Math.floor(sorted.length * 0.95)].toFixed(1)} ms`;

interface Watched {
  /** Time in ms from the opening of the dialog to the end of the frame with the first practices. */
  opened: number;
  /** Time in ms from each press of "Done" to the end of the frame with the new page. */
  changes: number[];
  /** Processor time in ms for each key, without the wait for the next frame. */
  keys: number[];
}

async function newDesk({ server, browser }: Bench): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
  await keepCopy(server.origin, await signIn(context, server.origin));
  await context.addInitScript(watchFrames);
  await context.addInitScript(watch);
  const page = await context.newPage();
  await page.goto(`${server.origin}/app/home`);
  return page;
}

/** Saves a copy of the plan for the coach, so that it appears among the recent plans. */
async function keepCopy(origin: string, session: string): Promise<void> {
  const address = (action: string) => `${origin}/drills/Planner/${action};jsessionid=${session}`;
  const opened = await fetch(`${address('Open.do')}?dec=none&seId=${LONG_PLAN}`);
  const planner = JSON.stringify({ ...(await opened.json()), sessionEntityId: -1 });
  const body = new URLSearchParams({ dec: 'none', planner });
  await fetch(address('Save.do'), { method: 'POST', body });
}

function watch(): void {
  const watched: Watched = { opened: 0, changes: [], keys: [] };
  Object.assign(window, { watched });
  const shown = (then: () => void) => requestAnimationFrame(() => setTimeout(then));

  let pressed = 0;
  addEventListener('keydown', () => (pressed = performance.now()), true);
  addEventListener('input', () => {
    const handled = performance.now() - pressed;
    requestAnimationFrame(() => {
      const began = performance.now();
      setTimeout(() => watched.keys.push(handled + performance.now() - began));
    });
  });

  const press = ({ target }: Event) => {
    if (!(target as Element).closest('planner-edit-inline .done')) return;
    const began = performance.now();
    shown(() => watched.changes.push(performance.now() - began));
  };
  addEventListener('click', press, true);

  let opened = 0;
  let isOpen = false;
  new MutationObserver(() => {
    if (!document.querySelector('ion-modal')) opened = 0;
    else opened ||= performance.now();
    const wasOpen = isOpen;
    isOpen = !!document.querySelector('lib-planner-practice-row');
    if (isOpen && !wasOpen) shown(() => (watched.opened = performance.now() - opened));
  }).observe(document, { childList: true, subtree: true });
}

const watched = (page: Page): Promise<Watched> =>
  page.evaluate(() => (window as unknown as { watched: Watched }).watched);

async function openRepeatedly(page: Page, planner: PlannerPage): Promise<number[]> {
  const times: number[] = [];
  for (let opening = 0; opening <= OPENINGS; opening++) {
    if (opening) await planner.close();
    await page.getByRole('button', { name: 'Recents' }).click();
    await planner.recentPlan('A whole season').click();
    await planner.practices().nth(39).waitFor();
    await page.waitForTimeout(500);
    times.push((await watched(page)).opened);
  }
  // The first opening also loaded the editor's code, so it doesn't count.
  return times.slice(1);
}

async function changeTitles(page: Page, planner: PlannerPage): Promise<number[]> {
  for (let change = 0; change < CHANGES; change++) {
    await planner.practices().nth(1).getByRole('button', { name: 'Edit Practice Title' }).click();
    await page.keyboard.type(`Practice ${change}`);
    await planner.button('Done').click();
    await page.waitForTimeout(200);
  }
  return (await watched(page)).changes;
}

async function typeText(page: Page, planner: PlannerPage): Promise<number[]> {
  await planner.practices().nth(1).getByRole('button', { name: 'Edit Text' }).first().click();
  await page.waitForTimeout(500);
  const before = (await watched(page)).keys.length;
  for (let key = 0; key < KEYS; key++) {
    await page.keyboard.press('coaching '[key % 9]);
    await page.waitForTimeout(50);
  }
  await planner.button('Done').click();
  return (await watched(page)).keys.slice(before);
}

async function dragPractice(page: Page, planner: PlannerPage): Promise<number[]> {
  const practice = planner.practices().nth(1);
  await practice.hover();
  const handle = await practice.getByRole('button', { name: 'Move practice' }).boundingBox();
  const [x, y] = [(handle?.x ?? 0) + 8, (handle?.y ?? 0) + 8];
  await page.mouse.move(x, y);
  await page.mouse.down();
  for (let step = 1; step <= STEPS; step++) await page.mouse.move(x, y + 2 * step);
  const frames = await page.evaluate(readFrames);
  await page.mouse.up();
  return frames;
}
