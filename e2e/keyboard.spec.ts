import type { Locator, Page } from '@playwright/test';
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
