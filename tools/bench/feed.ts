import { setTimeout as sleep } from 'node:timers/promises';
import { interactions } from '../../local-server/core/interactions.ts';
import { drills, sportOf } from '../../local-server/drills/library.ts';
import { sketches } from '../../local-server/sketches/sketch.ts';
import { BarePage } from './bare-page.ts';
import {
  type Bench,
  COACH,
  inMs,
  median,
  newPhone,
  newSession,
  open,
  SLOWNESS,
  slowDown,
} from './phone.ts';
import { flick, showPhotographs } from './scrolling.ts';

const CARDS = 500;
/** The sport that the coach used last. */
const HOCKEY = 1001;
/** Number of starts until the browser has cached everything, and number of starts to measure. */
const WARM_UP = 3;
const STARTS = 9;
/** Time in ms after which the feed has been drawn completely. */
const SETTLED = 4000;

/** Measures a feed with many cards: the start of the app, then scrolling to its end. */
export async function timeFeed(bench: Bench): Promise<void> {
  fillFeed(bench);
  const starts = await startRepeatedly(bench);
  console.log(`First of ${CARDS} cards at a warm start: ${inMs(median(starts))}`);
  const page = await newPhone(bench, COACH);
  await showPhotographs(page);
  await open(page, `${bench.server.origin}/app/home`);
  await page.waitForTimeout(SETTLED);
  const feed = 'app-trending ion-content';
  console.log(`Scrolling them at this machine's own speed: ${await flick(page, feed, 1200)}`);
  await slowDown(page);
  const devtools = await page.context().newCDPSession(page);
  const memoryInUse = async () => {
    await devtools.send('HeapProfiler.collectGarbage');
    return (await devtools.send('Runtime.getHeapUsage')).usedSize;
  };
  const before = await memoryInUse();
  console.log(`On a phone: ${await flick(page, feed, 1200)}`);
  const growth = ((await memoryInUse()) - before) / 1e6;
  console.log(`Memory that this takes: ${growth.toFixed(1)} MB`);
  await page.context().close();
}

/**
 * Adds likes for drills of the library and for drawings, because liked items appear in the feed.
 */
function fillFeed({ server: { store } }: Bench): void {
  const liked = (contentType: string, contentId: number) =>
    interactions(store).push({ sportCodeId: HOCKEY, contentType, contentId });
  const library = drills(store).filter((drill) => sportOf(store, drill)?.SportCodeId === HOCKEY);
  const [sample] = sketches(store).filter((one) => !one.privateContent);
  for (let index = 0; index < CARDS; index++) {
    const drill = index % 2 ? library[(index - 1) / 2] : undefined;
    if (drill) {
      liked('DRILL', drill.practiceVariantId);
      continue;
    }
    const customPracticeId = 800_000 + index;
    sketches(store).push({ ...sample, customPracticeId, sportCodeId: HOCKEY });
    liked('COMMUNITY_DRILL', customPracticeId);
  }
}

async function startRepeatedly({ server: { origin } }: Bench): Promise<number[]> {
  const page = await BarePage.open();
  const cookie = { name: 'JSESSIONID', value: await newSession(origin), url: origin };
  await page.order('Network.setCookie', cookie);
  const phone = { width: 390, height: 844, deviceScaleFactor: 1, mobile: false };
  await page.order('Emulation.setDeviceMetricsOverride', phone);
  await page.order('Page.enable');
  await page.order('Page.addScriptToEvaluateOnNewDocument', { source: `(${watchForCard})()` });
  const starts: number[] = [];
  for (let run = 0; run < WARM_UP + STARTS; run++) {
    if (run === WARM_UP) await page.order('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
    await page.order('Page.navigate', { url: `${origin}/app/home` });
    await sleep(SETTLED);
    starts.push(Number(await page.read('cardStands')));
  }
  await page.close();
  return starts.slice(WARM_UP);
}

/** Runs in the page. */
function watchForCard(): void {
  const look = () => {
    const card = document.querySelector('app-trending .item');
    if (card?.getBoundingClientRect().height) {
      Object.assign(window, { cardStands: performance.now() });
    } else {
      requestAnimationFrame(look);
    }
  };
  requestAnimationFrame(look);
}
