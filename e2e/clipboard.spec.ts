import { expect, it } from 'vitest';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { DrillPage } from './pages/drill.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { control, expectedErrors, openApp } from './support/browser.ts';

const user = 'colleague@kestrova.test';
const [first, second, third] = [
  'Give and Go into the Circle',
  'Four-Corner Push Passing',
  'Third Player Run',
];

it.each([390, 1280])('what is arranged at %i px is the same on another device', async (width) => {
  const page = await openApp('/app/drills/Hockey', { user, width });
  const clipboard = new ClipboardPage(page);
  await expect.poll(() => clipboard.titles()).toEqual([first, second, third]);
  await clipboard.moveDown(first);
  await expect.poll(() => clipboard.titles()).toEqual([second, first, third]);
  await clipboard.moveOn('ArrowUp');
  await expect.poll(() => clipboard.titles()).toEqual([first, second, third]);
  await clipboard.moveOn('ArrowDown');
  await clipboard.name().fill('Thursday, under 14');
  await clipboard.remove(third);
  await expect.poll(() => clipboard.titles()).toEqual([second, first]);
  await page.waitForLoadState('networkidle');

  const elsewhere = new ClipboardPage(await openApp('/app/home', { user, width: 1670 - width }));
  await expect.poll(() => elsewhere.titles()).toEqual([second, first]);
  expect(await elsewhere.name().inputValue()).toBe('Thursday, under 14');

  await elsewhere.startNew();
  await expect.poll(() => elsewhere.titles()).toEqual([]);
  await page.reload({ waitUntil: 'networkidle' });
  expect(await clipboard.titles()).toEqual([]);
});

it.each([390, 1280])('takes a drill by one tap on its page at %i px', async (width) => {
  const drill = await DrillPage.open({ width });
  await drill.button('Add to Clipboard').click();
  const clipboard = new ClipboardPage(drill.page);
  await expect.poll(() => clipboard.titles()).toEqual([first]);
  await drill.page.waitForLoadState('networkidle');
  await drill.page.reload();
  await expect.poll(() => clipboard.titles()).toEqual([first]);
});

it.each([
  { by: 'finger', width: 390 },
  { by: 'mouse', width: 1280 },
] as const)('is arranged by $by', async ({ by, width }) => {
  const page = await openApp('/app/home', { user, width });
  const clipboard = new ClipboardPage(page);
  await expect.poll(() => clipboard.titles()).toEqual([first, second, third]);
  await clipboard.drag(third, first, by);
  await expect.poll(() => clipboard.titles()).toEqual([third, first, second]);
  await page.waitForLoadState('networkidle');
  await page.reload();
  await expect.poll(() => clipboard.titles()).toEqual([third, first, second]);
});

it('keeps a row open that is being saved', async () => {
  const drill = await DrillPage.open({ width: 1280 });
  await control('next', { action: 'drills/Planner/Save.do', delayMs: 1500 });
  await drill.button('Add to Clipboard').click();
  const clipboard = new ClipboardPage(drill.page);
  await clipboard.openOptions(first);
  await clipboard.savingSign().waitFor({ state: 'detached' });
  await clipboard.removeButton(first).click();
  await expect.poll(() => clipboard.titles()).toEqual([]);
});

it('keeps a drill that was picked without a network, also over a new start', async () => {
  const drill = await DrillPage.open({ width: 1280 });
  const { page } = drill;
  const clipboard = new ClipboardPage(page);
  // The app's own files are on the phone.
  const isAsked = ({ pathname }: URL) => /^\/+(drills|ltad|Login)/.test(pathname);
  await page.route(isAsked, (route) => route.abort('internetdisconnected'));
  await drill.button('Add to Clipboard').click();
  await expect.poll(() => clipboard.titles()).toEqual([first]);
  await page.reload();
  await new FramePage(page).pressClipboard();
  await expect.poll(() => clipboard.titles()).toEqual([first]);
  await page.unroute(isAsked);
  const saved = page.waitForResponse(/Save\.do/);
  await page.reload();
  await saved;
  const elsewhere = new ClipboardPage(await openApp('/app/home'));
  await expect.poll(() => elsewhere.titles()).toEqual([first]);
  expectedErrors();
});
