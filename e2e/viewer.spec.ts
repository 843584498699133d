import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { DrillsPage } from './pages/drills.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import { expectedErrors, openApp, type OpenOptions } from './support/browser.ts';

const pages: Page[] = [];

async function openDrill(name: string, options?: OpenOptions): Promise<Page> {
  const page = await openApp(`/app/drills/Swimming/front-crawl/${name}.jsp`, options);
  pages.push(page);
  await new ViewerPage(page).shown().waitFor();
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
    await viewer.swipe(300, 90);
    await expect.poll(() => viewer.counter()).toBe(`${index + 1} / 10`);
    await expect.poll(() => drills.place()).toBe(`/app/${list[index].linkHref}`);
    const title = list[index].pracTitle.replace(/^\d+ /, '');
    await expect.poll(() => drills.openDrill().innerText()).toBe(title);
    expect(await viewer.slides().count()).toBeLessThanOrEqual(3);
  }
  await viewer.swipe(300, 90);
  expect(await viewer.counter()).toBe('10 / 10');
  await viewer.swipe(90, 300);
  await expect.poll(() => viewer.counter()).toBe('9 / 10');
});

it('takes each of several quick swipes, and moves on from where it is', async () => {
  const page = await openDrill('push-and-glide-S28001');
  await page.emulateMedia({ reducedMotion: 'no-preference' });
  const viewer = new ViewerPage(page);
  const leaps = await viewer.watchLeaps();
  await viewer.swipe(250, 190, 3);
  await expect.poll(() => viewer.counter()).toBe('4 / 10');
  expect(await leaps()).toEqual([]);
  await viewer.swipe(190, 250, 4);
  await expect.poll(() => viewer.counter()).toBe('1 / 10');
});

it('keeps the list in step on a wide screen', async () => {
  const page = await openDrill('push-and-glide-S28001', { width: 1280 });
  const drills = new DrillsPage(page);
  const viewer = new ViewerPage(page);
  const next = viewer.next();
  for (const title of ['Kick on the Side', 'Catch-Up', 'Fingertip Drag']) {
    await next.click();
    await expect.poll(() => drills.marked()).toBe(title);
  }
  await drills.drill('One Arm').click();
  await expect.poll(() => drills.openDrill().innerText()).toBe('One Arm');
  for (const width of [1400, 1024, 768]) {
    await page.setViewportSize({ width, height: 768 });
    const slide = await viewer.shown().boundingBox();
    const arrow = await next.boundingBox();
    // Beside the slide's texts, wherever they have scrolled to.
    expect(arrow?.y).toBeGreaterThanOrEqual((slide?.y ?? 0) + (slide?.height ?? Infinity));
  }
});
