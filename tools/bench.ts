/*
 * Measures how soon pages can be used on a slow phone: what each loads, and the time until nothing
 * on the screen is waiting any more; then how evenly a long list scrolls, how soon a long plan is
 * printed, and how a full chalkboard follows the pointer. Measures what is built:
 * npm run build
 */
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { PrintPage } from '../e2e/pages/print.page.ts';
import { findChromium } from '../e2e/support/chromium.ts';
import { startLocalServer } from '../local-server/server.ts';
import { dragAmongMany } from './bench-chalkboard.ts';

/** A phone's processor against this machine's. */
const SLOWNESS = 4;
const RUNS = 3;

const LONG_LIST = '/app/drills/Agility/warm-up-bank';
/** The sample plan of a whole season. */
const LONG_PLAN = 100_177;
/** A quick flick, in px a frame. */
const FLICK = 60;

const PAGES = [
  { name: 'Welcome', path: '/welcome' },
  { name: 'Home', path: '/app/home', user: 'coach@kestrova.test' },
  { name: 'Drills', path: '/app/drills/Hockey', user: 'coach@kestrova.test' },
  {
    name: '29 drills',
    path: '/app/drills/Hockey/passing-and-receiving',
    user: 'coach@kestrova.test',
  },
  { name: '300 drills', path: LONG_LIST, user: 'coach@kestrova.test' },
];

interface Visit {
  ms: number;
  scripts: number;
  other: number;
}

const app = join(import.meta.dirname, '../dist/kestrova/browser');
const server = await startLocalServer({ app });
const browser = await chromium.launch({ executablePath: findChromium() });
console.log(`${'Page'.padEnd(12)}first visit   again     scripts, styles   pictures, fonts, data`);
for (const { name, path, user } of PAGES) {
  const visits: Visit[][] = [];
  for (let run = 0; run < RUNS; run++) visits.push(await visitTwice(browser, path, user));
  console.log(name.padEnd(12) + (visits[0].length ? describe(visits) : 'is not there yet'));
}
console.log(`Scrolling 300 drills: ${await scrollList(browser)}`);
console.log(`Printing 40 practices with 60 diagrams: ${await printSeason(browser)}`);
console.log(`Dragging one of 500 objects: ${await dragAmongMany(browser, server.origin)}`);
await browser.close();
await server.close();

async function newPhone(chrome: Browser, user?: string): Promise<Page> {
  const context = await chrome.newContext({ viewport: { width: 390, height: 844 } });
  if (user) {
    const order = { method: 'POST', body: JSON.stringify({ user, do: 'open' }) };
    const { kvJSession } = await (await fetch(`${server.origin}/local/session`, order)).json();
    await context.addCookies([{ name: 'JSESSIONID', value: kvJSession, url: server.origin }]);
  }
  return context.newPage();
}

/** The first visit of a new device, and the next one; nothing for a section still to come. */
async function visitTwice(chrome: Browser, path: string, user?: string): Promise<Visit[]> {
  const page = await newPhone(chrome, user);
  const context = page.context();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
  const visits = [await visit(page, path), await visit(page, path)];
  const isMissing = await page.getByText('is still to come').count();
  await context.close();
  return isMissing ? [] : visits;
}

async function visit(page: Page, path: string): Promise<Visit> {
  await page.goto(server.origin + path, { waitUntil: 'commit' });
  const usable = await page.waitForFunction(usableSince, undefined, { polling: 'raf' });
  const ms = Number(await usable.jsonValue());
  const sizes = await page.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).map(
      ({ name, transferSize }) => ({ isCode: /\.(js|css)$/.test(name), transferSize }),
    ),
  );
  const sum = (isCode: boolean) =>
    sizes.reduce((all, entry) => all + (entry.isCode === isCode ? entry.transferSize : 0), 0);
  return { ms, scripts: sum(true), other: sum(false) };
}

/** The time at which a page stands in the window with nothing in it still loading; else 0. */
function usableSince(): number {
  const isSeen = (element: Element): boolean => {
    const { top, bottom, height } = element.getBoundingClientRect();
    return height > 0 && bottom > 0 && top < innerHeight && element.checkVisibility();
  };
  const seen = (selector: string) => [...document.querySelectorAll(selector)].some(isSeen);
  const isReady =
    seen('ion-router-outlet ion-content') && !seen('.shape, ion-spinner, .start-cover');
  return isReady ? performance.now() : 0;
}

/** How long frames take while a finger flicks through the long list. */
async function scrollList(chrome: Browser): Promise<string> {
  const page = await newPhone(chrome, 'coach@kestrova.test');
  await page.goto(server.origin + LONG_LIST);
  await page.waitForFunction(usableSince, undefined, { polling: 'raf' });
  const frames = await page.evaluate(async (step) => {
    const list = document.querySelector('app-category-page .rows') as HTMLElement;
    const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve));
    const times: number[] = [];
    for (let last = await nextFrame(); times.length < 200;) {
      list.scrollTop += step;
      const now = await nextFrame();
      times.push(now - last);
      last = now;
    }
    return times.sort((a, b) => a - b);
  }, FLICK);
  await page.context().close();
  return `${frames[100].toFixed(1)} ms a frame, the slowest twentieth over ${frames[190].toFixed(1)} ms`;
}

/** At this machine's own speed, with the writer and its fonts still to load. */
async function printSeason(chrome: Browser): Promise<string> {
  const page = await newPhone(chrome, 'coach@kestrova.test');
  await page.goto(`${server.origin}/welcome`);
  const { ms, bytes, pages } = await new PrintPage(page).print(LONG_PLAN);
  await page.context().close();
  return `${ms} ms, ${pages.length} pages, ${Math.round(bytes / 1000)} kB`;
}

function describe(visits: Visit[][]): string {
  const median = (pick: (visit: Visit[]) => number) =>
    visits.map(pick).sort((a, b) => a - b)[Math.floor(RUNS / 2)];
  const ms = (which: number) => `${Math.round(median((pair) => pair[which].ms))} ms`;
  const kB = (pick: (visit: Visit) => number) =>
    `${Math.round(median(([first]) => pick(first)) / 1000)} kB`;
  return (
    ms(0).padEnd(14) +
    ms(1).padEnd(10) +
    kB(({ scripts }) => scripts).padEnd(18) +
    kB(({ other }) => other)
  );
}
