/*
 * Measures the app on a slow phone: how soon pages can be used, how soon a tap shows its result, how
 * soon a search does, how evenly long lists scroll, and how a full chalkboard follows the pointer; then how a long plan is
 * laid out, written, moved about and printed. Measures what is built:
 * npm run build
 *
 * Name parts to measure only those: npm run bench taps scrolling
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
