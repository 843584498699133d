import type { Locator } from '@playwright/test';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { expect, test } from './support/test.ts';

/** More than lie between anything and what is wanted next. */
const STOPS = 40;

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

/** What opens takes the focus by itself; the next key would begin behind it otherwise. */
const holdsFocus = (layer: Locator) =>
  expect.poll(() => layer.evaluate((one) => one.contains(document.activeElement))).toBe(true);

const user = 'jonas@kestrova.test';

/** What the app asks or shows coaches now and then would lie over the page. */
test.beforeEach(async ({ control }) => {
  const done = ['seenInteractionToolTip', 'seenUserFeedback', 'usedClipboardOptionsButton'];
  for (const name of done) await control('deed', { user, name });
});

test('a coach signs in, collects a drill, and writes, saves and shares a plan by keyboard', async ({
  openApp,
}) => {
  test.slow();
  const page = await openApp('/welcome/login', { user: null, width: 1280 });
  await type(page.getByRole('textbox', { name: 'EMAIL' }), user);
  await type(page.getByRole('textbox', { name: 'PASSWORD' }), 'practice');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('tab', { name: 'Trending' })).toBeFocused({ timeout: 15_000 });

  const drill = 'Out from the Defensive Free Hit';
  await press(page.getByRole('button', { name: drill }).first());
  await expect(page.getByRole('heading', { name: drill, exact: true })).toBeFocused();
  const add = page.getByRole('button', { name: 'Add to Clipboard' });
  await press(add);
  const clipboard = new ClipboardPage(page);
  await expect(clipboard.titles).toHaveText([drill]);
  await holdsFocus(page.locator('app-right-menu'));
  await expect(page.locator('#tab-content')).toHaveJSProperty('inert', true);
  await page.keyboard.press('Escape');
  await expect(add).toBeFocused();

  await press(page.getByRole('button', { name: 'Clipboard , items: 1' }));
  await holdsFocus(page.locator('app-right-menu'));
  await press(page.getByRole('button', { name: 'Edit / Print / Share Plan' }));
  const menu = page.locator('ion-popover.sessionOptions');
  await holdsFocus(menu);
  await press(menu.getByRole('button', { name: 'Edit as Plan' }));

  const planner = new PlannerPage(page);
  await holdsFocus(planner.editor().locator('xpath=ancestor::ion-modal'));
  await press(planner.button('Edit Title'));
  const title = planner.editor().getByRole('textbox', { name: 'Title', exact: true });
  await expect(title).toBeFocused();
  await title.press('ControlOrMeta+a');
  await page.keyboard.type('Thursday by keys');
  await page.keyboard.press('Escape');
  await expect(planner.button('Edit Title')).toBeFocused();
  await press(planner.button('Save'));
  await expect(planner.button('Save')).toHaveCount(0);

  const planMenu = planner.button('Plan menu');
  await expect(planMenu).toBeFocused();
  await press(planMenu);
  await press(menu.getByRole('button', { name: 'Stop Editing' }));
  await expect(planMenu).toBeFocused();
  await press(planMenu);
  await press(menu.getByRole('button', { name: 'Send via Email' }));
  const sharing = page.locator('app-mail-my-team');
  const address = sharing.getByRole('textbox', { name: 'Enter Name or Email' });
  await type(address, 'ada@example.test');
  await page.keyboard.press('Enter');
  await expect(sharing.getByRole('listitem')).toHaveText('ada@example.test');
  await expect(address).toBeFocused();
  await press(sharing.getByRole('button', { name: 'SHARE', exact: true }));
  await expect(page.getByText('Session Shared')).toBeVisible();
  await expect(planMenu).toBeFocused();
});

test('a coach asks a question by keyboard, and answers another one', async ({ openApp }) => {
  const writing = new WritingPage(await openApp('/app/answers', { user, width: 1280 }));
  const { ask, answerText, editor, page, thread } = writing;
  await press(page.getByRole('button', { name: 'ASK A QUESTION' }).first());
  await type(ask.getByRole('textbox', { name: 'Heading' }), 'Who calls the press?');
  await type(ask.getByRole('textbox', { name: 'Question', exact: true }), 'We are five in front.');
  await press(page.getByRole('button', { name: 'ASK QUESTION' }));
  await expect(page.getByText('Your question has beed posted!')).toBeVisible();
  await expect(ask).toHaveCount(0);

  await press(page.getByRole('button', { name: /^How Do I Stop Under-12s/i }).first());
  await expect(thread.getByRole('heading', { name: /^How Do I Stop/i })).toBeFocused();
  const reply = thread.getByRole('button', { name: 'Reply', exact: true });
  await press(reply);
  await expect(answerText).toBeFocused();
  const answer = 'Count the passes through two gates.';
  await page.keyboard.type(answer);
  await press(editor.getByRole('button', { name: 'Post the answer' }));
  await expect(writing.message(answer)).toBeVisible();
  await expect(reply).toBeFocused();
});
