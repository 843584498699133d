/*
 * Measures the speed of the built app, mostly on a slowed-down phone: loading, taps, searches,
 * scrolling, the chalkboard, the plan editor and printing. Run `npm run build` first.
 *
 * To measure only some parts, name them: npm run bench taps scrolling
 */
import { dragAmongMany } from './bench/chalkboard.ts';
import { timeFeed } from './bench/feed.ts';
import { type Bench, startBench } from './bench/phone.ts';
import { timePlanning } from './bench/planning.ts';
import { timePrinting } from './bench/printing.ts';
import { timeScrolling } from './bench/scrolling.ts';
import { timeSearching } from './bench/searching.ts';
import { timeTaps } from './bench/taps.ts';
import { timeVisits } from './bench/visits.ts';

async function timeDrawing({ browser, server }: Bench): Promise<void> {
  const times = await dragAmongMany(browser, server.origin);
  console.log(`Dragging one of 500 objects: ${times}`);
}

const parts = {
  visits: timeVisits,
  taps: timeTaps,
  searching: timeSearching,
  scrolling: timeScrolling,
  feed: timeFeed,
  drawing: timeDrawing,
  planning: timePlanning,
  printing: timePrinting,
};
const wanted = process.argv.slice(2);

const bench = await startBench();
for (const [name, time] of Object.entries(parts)) {
  if (!wanted.length || wanted.includes(name)) await time(bench);
}
await bench.browser.close();
await bench.server.close();
