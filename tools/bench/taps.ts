import { type Bench, COACH, COLLEAGUE, inMs, median, newPhone, open, slowDown } from './phone.ts';

const RUNS = 5;

interface Tap {
  name: string;
  at: string;
  user?: string;
  /** What is tapped, and what then stands in the window. */
  on: string;
  shows: string;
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
];

/** How long after a tap its result is painted: the first time, and once the app knows the way. */
export async function timeTaps(bench: Bench): Promise<void> {
  for (const tap of TAPS) {
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) times.push(await time(bench, tap));
    console.log(`A tap on ${tap.name}: ${inMs(median(times))}`);
  }
}

async function time(bench: Bench, { at, user = COACH, on, shows }: Tap): Promise<number> {
  const page = await newPhone(bench, user);
  await open(page, bench.server.origin + at);
  // The phone's round menu folds, and what is loaded ahead arrives.
  await page.evaluate(() =>
    document.querySelector<HTMLElement>('app-circular-menu.active .main')?.click(),
  );
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(1000);
  // It opens by itself at the start.
  const close = page.locator('app-clipboard').getByRole('button', { name: 'Close' });
  if (user === COLLEAGUE) await close.click();
  await page.waitForTimeout(500);
  await slowDown(page);
  const target = page.locator(on).first();
  const ms = await target.evaluate(tapAndWait, shows);
  await page.context().close();
  return ms;
}

async function tapAndWait(target: Element, shows: string): Promise<number> {
  const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));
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
  await nextFrame();
  const start = performance.now();
  (target as HTMLElement).click();
  while (!isShown()) await nextFrame();
  // Painted when the next frame begins.
  await nextFrame();
  return performance.now() - start;
}
