import { PlannerPage } from './pages/planner.page.ts';
import { PlansPage } from './pages/plans.page.ts';
import { PrintPage } from './pages/print.page.ts';
import { expect, test } from './support/test.ts';

/**
 * Sample plans: one with 40 rows and 60 diagrams, and one whose template is only used for printing.
 */
const SEASON = 100_177;
const FOUR_COLUMNS = 100_180;

test('a whole season is printed with all its diagrams and a code that leads to it', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/app/drills');
  const { fileName, title, pages, pictures } = await new PrintPage(page).print(SEASON);
  expect(fileName).toBe('Kestrova-Standard-A4-Landscape-UKCC-Compliant.pdf');
  expect(title).toBe('A whole season');
  expect(pictures).toBe(60);
  expect(pages[0]).toContain('PRACTICE 1');
  expect(pages.at(-1)).toContain('PRACTICE 40');
  expect(pages.at(-1)).toContain(`${pages.length} of ${pages.length}`);
  expect(pages[0]).toContain('scan the QR code');
  await expect(page.getByText('PDF Ready')).toBeVisible();
  const asked = (await requests()).filter(({ address }) => address.includes('imgProxy.jsp'));
  expect(asked.length).toBeGreaterThan(20);
});

test('a plan with an older template is printed without pictures and link if their servers fail', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const page = await openApp('/app/drills');
  expectedErrors();
  const failing = { status: 500, times: 100 };
  await control('next', { action: 'corvane/proxy/imgProxy.jsp', ...failing });
  await control('next', { action: 'drills/PublishSession.do', ...failing });
  const { pages, pictures } = await new PrintPage(page).print(FOUR_COLUMNS);
  expect(pictures).toBe(0);
  expect(pages[0]).toContain('PRACTICE/EXERCISE');
  expect(pages[0]).toContain('Join for free at');
  expect(pages[0]).toContain(`1 of ${pages.length}: Beginners`);
});

test('a plan that did not load is printed at the next try, with the badge of the coach’s club', async ({
  openApp,
  control,
  expectedErrors,
  requests,
}) => {
  const page = await openApp('/app/drills', { width: 390 });
  expectedErrors();
  await control('next', { action: 'drills/Planner/Open.do', status: 500 });
  await new PrintPage(page).open(FOUR_COLUMNS);
  await expect(page.getByText('This plan could not be loaded')).toBeVisible();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Try again' }).click();
  expect((await download).suggestedFilename()).toMatch(/\.pdf$/);
  expect((await requests()).map(({ address }) => address).join()).toContain('/groupIcons/');
});

test('the print preview of a plan names its diagrams, and buttons zoom it', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const planner = new PlannerPage(page);
  // The preview doesn't wait for a font that can't be loaded.
  await page.route('**/*.woff2', (route) => route.abort());
  await page.reload();
  await page.getByRole('button', { name: 'Recents' }).click();
  await planner.recentPlan('Monday: U12 girls').click();
  await planner.button('Plan menu').click();
  await page.getByRole('button', { name: 'Print Preview' }).click();
  const sheet = page.getByRole('region', { name: 'Page 1' });
  const width = async () => (await sheet.boundingBox())?.width ?? 0;
  await expect(sheet.getByRole('img', { name: 'Gates Race' })).toBeVisible();
  const before = await width();
  const preview = page.locator('app-session-overview');
  await preview.getByRole('button', { name: 'Zoom in' }).click();
  await expect.poll(width).toBeGreaterThan(before + 10);
  await preview.getByRole('button', { name: 'Zoom out' }).click();
  await expect.poll(width).toBeCloseTo(before, 0);
});

test('staff print a plan from its preview', async ({ openApp }) => {
  const page = await openApp('/app/plans', { user: 'staff@kestrova.test', width: 1280 });
  const plans = new PlansPage(page);
  await plans.open('Treasure for Under-Tens');
  await plans.button('Staff tools').click();
  await page.getByRole('button', { name: 'A4 Preview' }).click();
  const paper = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Print/PDF' }).click();
  await paper;
});

test('closing a preview that was opened by its address leads to the home page', async ({
  openApp,
}) => {
  const page = await openApp('/sessionOverview');
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/app\/home$/);
});
