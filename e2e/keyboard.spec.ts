import type { Locator, Page } from '@playwright/test';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { expect, test } from './support/test.ts';

/** More than any page has on the way to what is wanted. */
const STOPS = 120;

/** Goes on by Tab until the focus is there, which must be seen then. */
async function reach(target: Locator, key = 'Tab'): Promise<void> {
  await expect(target).toBeVisible();
  const page = target.page();
  const hasFocus = () => target.evaluate((element) => element.contains(document.activeElement));
  for (let stop = 0; !(await hasFocus()); stop++) {
    expect(stop, `stops on the way to ${target}`).toBeLessThan(STOPS);
    await page.keyboard.press(key);
  }
  await expect.poll(() => target.evaluate(isUncovered), `${target} is seen`).toBe(true);
}

function isUncovered(element: Element): boolean {
  const { left, top, width, height } = element.getBoundingClientRect();
  const onTop = document.elementFromPoint(left + width / 2, top + height / 2);
  return !!onTop && (element.contains(onTop) || onTop.contains(element));
}

async function press(target: Locator, key = 'Tab'): Promise<void> {
  await reach(target, key);
  await target.page().keyboard.press('Enter');
}

async function type(target: Locator, text: string): Promise<void> {
  await reach(target);
  await target.page().keyboard.type(text);
}

/** The next key would begin at the top of the page otherwise. */
const keepsFocus = (page: Page) =>
  expect.poll(() => page.evaluate(() => document.activeElement !== document.body)).toBe(true);

test('a coach signs in, collects a drill, and writes and saves a plan by keyboard', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const user = 'jonas@kestrova.test';
  // What the app asks coaches now and then would lie over the page.
  for (const name of ['seenInteractionToolTip', 'seenUserFeedback'])
    await control('deed', { user, name });
  const page = await openApp('/welcome/login', { user: null, width: 1280 });
  await type(page.getByRole('textbox', { name: 'EMAIL' }), user);
  await type(page.getByRole('textbox', { name: 'PASSWORD' }), 'practice');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/\/app\/home/);
  await expect(page).toHaveTitle('Home – Kestrova');
  await keepsFocus(page);

  await press(page.getByRole('button', { name: 'Out from the Defensive Free Hit' }));
  await expect(page).toHaveTitle(/^Out From the Defensive/);
  await expect(page.locator('h1:focus, h2:focus, h3:focus')).toHaveCount(1);
  await press(page.getByRole('button', { name: 'Add to Clipboard' }), 'Shift+Tab');
  await expect(new ClipboardPage(page).titles).toHaveCount(1);
  // The first time, what can be done with it opens by itself.
  await expect(page.getByRole('button', { name: 'Edit as Plan' })).toBeVisible();
  await page.keyboard.press('Escape');
  await keepsFocus(page);

  const planner = new PlannerPage(page);
  await press(page.getByRole('button', { name: 'Plan', exact: true }));
  const templates = page.locator('app-choose-planner-template');
  await type(templates.getByLabel('Title'), 'Thursday by keys');
  await press(templates.getByRole('button', { name: 'Simple' }));
  await press(planner.button('Edit Practice Title').first());
  await expect(page.locator('input:focus, textarea:focus, [contenteditable]:focus')).toHaveCount(1);
  await page.keyboard.type('Rondo');
  await page.keyboard.press('Escape');
  await press(planner.button('Save'));
  await expect(planner.button('Save')).toHaveCount(0);
  await keepsFocus(page);
  await press(planner.button('Close'));
  await expect(planner.editor()).toHaveCount(0);
  await keepsFocus(page);
  // The keys have passed the feed's end, which asks for a file that the server may not have.
  expectedErrors();
});

test('a coach asks a question by keyboard', async ({ openApp }) => {
  const user = 'jonas@kestrova.test';
  const { ask, page } = new WritingPage(await openApp('/app/answers', { user }));
  await press(page.getByRole('button', { name: 'ASK A QUESTION' }).first());
  await type(ask.getByRole('textbox', { name: 'Heading' }), 'Who calls the press?');
  await type(ask.getByRole('textbox', { name: 'Question', exact: true }), 'We are five in front.');
  await press(page.getByRole('button', { name: 'ASK QUESTION' }));
  await expect(page.getByText('Your question has beed posted!')).toBeVisible();
  await expect(ask).toHaveCount(0);
  await keepsFocus(page);
});
