import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { DrillsPage } from './pages/drills.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import {
  control,
  expectedErrors,
  localServer,
  openApp,
  type OpenOptions,
} from './support/browser.ts';

const samples = join(import.meta.dirname, '../local-server/samples/animations');

const pages: Page[] = [];

async function openDrill(name: string, options?: OpenOptions): Promise<Page> {
  const page = await openApp(`/app/drills/Swimming/front-crawl/${name}.jsp`, options);
  pages.push(page);
  await new ViewerPage(page).player().waitFor();
  return page;
}

afterEach(async () => {
  for (const page of pages.splice(0)) await page.close();
  // Not every drill has a prebuilt list of what goes with it.
  const others = expectedErrors().filter((line) => !/jsonImport|returned ?code ?500/.test(line));
  expect(others).toEqual([]);
});

interface ListedDrill {
  linkHref: string;
  pracTitle: string;
}

async function listOf(page: Page): Promise<ListedDrill[]> {
  const address = new URL('/drills/Swimming/front-crawl/jsonIndex.jsp?dec=none', page.url());
  const reply = await page.request.get(address.href);
  return ((await reply.json()) as { practices: ListedDrill[] }).practices;
}

it('swipes a category from end to end with address and counter in step', async () => {
  const page = await openDrill('push-and-glide-S28001');
  const viewer = new ViewerPage(page);
  const drills = new DrillsPage(page);
  const list = await listOf(page);
  await expect.poll(() => viewer.counter()).toBe('1 / 10');
  for (let index = 1; index < list.length; index++) {
    await viewer.swipe(330, 120);
    await expect.poll(() => viewer.counter()).toBe(`${index + 1} / 10`);
    await expect.poll(() => drills.place()).toBe(`/app/${list[index].linkHref}`);
    const title = list[index].pracTitle.replace(/^\d+ /, '');
    await expect.poll(() => drills.openDrill().innerText()).toBe(title);
    expect(await viewer.slides().count()).toBeLessThanOrEqual(3);
  }
  await viewer.swipe(330, 120);
  expect(await viewer.counter()).toBe('10 / 10');
  await viewer.swipe(120, 330);
  await expect.poll(() => viewer.counter()).toBe('9 / 10');
});

it('keeps the list in step on a wide screen', async () => {
  const page = await openDrill('push-and-glide-S28001', { width: 1280 });
  const drills = new DrillsPage(page);
  const next = drills.button('Next');
  for (const title of ['Kick on the Side', 'Catch-Up', 'Fingertip Drag']) {
    await next.click();
    await expect.poll(() => drills.marked()).toBe(title);
  }
  await drills.drill('One Arm').click();
  await expect.poll(() => drills.openDrill().innerText()).toBe('One Arm');
});

it.each([
  ['a drawing', 'push-and-glide-S28001', 'app-drill-thumb img.shown'],
  ['an older animation', 'closed-fists-S28008', 'app-converted-animation svg image'],
  ['one in place of a film', 'scull-in-front-S28006', 'app-converted-animation svg image'],
  ['the still of a broken one', 'descending-fifties-S28009', 'app-drill-thumb img.shown'],
])('shows %s', async (_name, drill, picture) => {
  const viewer = new ViewerPage(await openDrill(drill));
  await viewer.player().locator(picture).first().waitFor();
});

it('moves the players of an animation, and puts them back', async () => {
  const page = await openDrill('three-five-seven-S28007');
  const viewer = new ViewerPage(page);
  const x = () => viewer.player().locator('#i1').getAttribute('x');
  await expect.poll(x).toBeTruthy();
  const start = await x();
  await viewer.play();
  await expect.poll(x).not.toBe(start);
  await viewer.player().getByRole('button', { name: 'Stop' }).click();
  await expect.poll(x).toBe(start);
});

/** Has the server give another file for an animation, however often the page asks. */
async function openInPlace(sample: string): Promise<ViewerPage> {
  const body = readFileSync(join(samples, `${sample}.svg`), 'utf8');
  await control('next', { action: 'drills/animations/S28007.svg', body, times: 5 });
  return new ViewerPage(await openDrill('three-five-seven-S28007'));
}

it('lets a hostile animation draw and do nothing else', async () => {
  const viewer = await openInPlace('hostile');
  await viewer.player().getByText('Free drills').click();
  expect(await viewer.player().locator('#svgRaw use[href]').count()).toBe(1);
  expect(await viewer.player().locator('iframe, a, form, script, style').count()).toBe(0);
  expect(await pages[0].evaluate(() => 'harmed' in window)).toBe(false);
});

it('shows the still of an animation that is none', async () => {
  const viewer = await openInPlace('broken');
  await viewer.player().locator('app-drill-thumb img.shown').waitFor();
});

it('plays a film until its slide leaves, also when its address has run out', async () => {
  const page = await openDrill('catch-up-S28003');
  const viewer = new ViewerPage(page);
  await viewer.player().getByText('00:00/00:11').waitFor();
  // As after a long talk at the pool.
  const { store } = localServer();
  const passes = store.list<{ until: number }>('filmPasses', () => []);
  await expect.poll(() => passes.length).toBeGreaterThan(0);
  passes.forEach((pass) => (pass.until = 0));
  await viewer.play();
  await viewer.filmRuns();

  const film = await viewer.film().elementHandle();
  await viewer.swipe(330, 120);
  await expect.poll(() => film?.evaluate((video) => (video as HTMLVideoElement).paused)).toBe(true);
});

it('plays the plain film while the server lends none', async () => {
  await control('next', { action: 'drills/Sketch/GetEmbedableTempUrl.do', status: 500, times: 5 });
  const viewer = new ViewerPage(await openDrill('catch-up-S28003', { width: 1280 }));
  await viewer.play();
  await viewer.filmRuns();
  expect(await viewer.filmSource()).toBe('/uploads/films/swimming-catch-up/film.mp4');
});
