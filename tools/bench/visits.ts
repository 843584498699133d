import type { Page } from '@playwright/test';
import { type Bench, COACH, median, newPhone, open, slowDown } from './phone.ts';

const RUNS = 3;

/** A slow mobile network. */
const NETWORK = {
  offline: false,
  latency: 150,
  downloadThroughput: 205_000,
  uploadThroughput: 94_000,
};

const PAGES = [
  { name: 'Welcome', path: '/welcome' },
  { name: 'Home', path: '/app/home', user: COACH },
  { name: 'Drills', path: '/app/drills/Hockey', user: COACH },
  { name: '29 drills', path: '/app/drills/Hockey/passing-and-receiving', user: COACH },
  { name: '300 drills', path: '/app/drills/Agility/warm-up-bank', user: COACH },
];

interface Visit {
  /** Time until the page could be used, in ms. */
  usable: number;
  /** Time until its largest picture or text was shown, in ms. */
  largest: number;
  /** Total time in ms during which taps had to wait for the processor. */
  blocked: number;
  /** Size of the loaded scripts and styles, and of all other files, in bytes. */
  code: number;
  other: number;
}

const COLUMNS: [name: string, value: (first: Visit, again: Visit) => number, unit: string][] = [
  ['usable', (first) => first.usable, 'ms'],
  ['largest', (first) => first.largest, 'ms'],
  ['blocked', (first) => first.blocked, 'ms'],
  ['again', (_, again) => again.usable, 'ms'],
  ['scripts', (first) => first.code / 1000, 'kB'],
  ['rest', (first) => first.other / 1000, 'kB'],
];

/** Measures a first and a second visit of each page, over a slow network. */
export async function timeVisits(bench: Bench): Promise<void> {
  console.log(''.padEnd(12) + COLUMNS.map(([name]) => name.padStart(10)).join(''));
  for (const { name, path, user } of PAGES) {
    const visits: [Visit, Visit][] = [];
    for (let run = 0; run < RUNS; run++) visits.push(await visitTwice(bench, path, user));
    const cells = COLUMNS.map(([, value, unit]) => {
      const middle = median(visits.map(([first, again]) => value(first, again)));
      return `${Math.round(middle)} ${unit}`.padStart(10);
    });
    console.log(name.padEnd(12) + cells.join(''));
  }
}

async function visitTwice(bench: Bench, path: string, user?: string): Promise<[Visit, Visit]> {
  const page = await newPhone(bench, user);
  await slowDown(page);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Network.emulateNetworkConditions', NETWORK);
  const address = bench.server.origin + path;
  const visits: [Visit, Visit] = [await visit(page, address), await visit(page, address)];
  await page.context().close();
  return visits;
}

async function visit(page: Page, address: string): Promise<Visit> {
  const usable = await open(page, address);
  return { usable, ...(await page.evaluate(readTimes)) };
}

async function readTimes(): Promise<Omit<Visit, 'usable'>> {
  const read = (type: string) =>
    new Promise<PerformanceEntry[]>((resolve) => {
      new PerformanceObserver((list) => resolve(list.getEntries())).observe({
        type,
        buffered: true,
      });
      // The observer isn't called if there are no entries.
      setTimeout(() => resolve([]), 500);
    });
  const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  const sizeOf = (isCode: boolean) =>
    files
      .filter(({ name }) => /\.(js|css)$/.test(name) === isCode)
      .reduce((all, { transferSize }) => all + transferSize, 0);
  const pictures = await read('largest-contentful-paint');
  const tasks = await read('longtask');
  return {
    largest: pictures.at(-1)?.startTime ?? 0,
    blocked: tasks.reduce((all, { duration }) => all + duration - 50, 0),
    code: sizeOf(true),
    other: sizeOf(false),
  };
}
