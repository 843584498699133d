/*
 * Checks that the app can be used by keyboard, screen reader and input method, and that the focus
 * lands where such a user needs it. `press` and `type` walk to their control through `reach`,
 * which fails if the way is too long or the control is covered, while `activate` and `dictate` set
 * the focus directly. What opens is recognised by its focused heading, field or button, and what
 * closes by the focus on the button it came from. The hook before each test prepares one account,
 * `user`, which most tests then sign in with.
 */
import type { Locator } from '@playwright/test';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { DrillPage } from './pages/drill.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SettingsPage } from './pages/settings.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { expect, test } from './support/test.ts';

/** No control may need more Tab presses than this. */
const STOPS = 40;

/** Presses Tab until the element has the focus, and checks that nothing covers it. */
async function reach(target: Locator, key = 'Tab'): Promise<void> {
  await expect(target).toBeVisible();
  const page = target.page();
  // Focus on something inside the target counts too, since `contains` is true for an element
  // itself and for its descendants.
  const hasFocus = () => target.evaluate((element) => element.contains(document.activeElement));
  // The focus is checked before a key is pressed, so a target that already has it gets no Tab.
  // Stops 0 to 39 press the key; at 40 the check fails, which allows 40 presses.
  for (let stop = 0; !(await hasFocus()); stop++) {
    expect(stop, `stops on the way to ${target}`).toBeLessThan(STOPS);
    await page.keyboard.press(key);
  }
  // Polled, because the page may still be scrolling or moving when the focus arrives.
  await expect.poll(() => target.evaluate(isUncovered), `${target} is seen`).toBe(true);
}

/**
 * Runs in the browser, so it can use nothing but its argument and the page's globals. It tests the
 * centre point: with left 100 and width 50, x is 125. Whatever lies on top there must be inside
 * the element or around it. A centre outside the window finds nothing and counts as covered.
 */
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
  // Keys go to whatever has the focus, so this relies on `reach` having ended on the target.
  await target.page().keyboard.type(text);
}

/** Activates a control as a screen reader does, without a key or a pointer. */
async function activate(target: Locator): Promise<void> {
  await expect(target).toBeVisible();
  // A scripted `click()` does not move the focus, so `focus()` comes first; the app could not
  // return the focus to this control otherwise. Neither call minds whether something lies on top.
  await target.evaluate((control: HTMLElement) => {
    control.focus();
    control.click();
  });
}

async function dictate(target: Locator, text: string): Promise<void> {
  await target.focus();
  // Puts the text in as one input, without key events, so a field that listens just for keys would
  // miss it.
  await target.page().keyboard.insertText(text);
}

const user = 'jonas@kestrova.test';

/** Marks the app's occasional prompts as seen, because they would cover the page. */
test.beforeEach(async ({ control }) => {
  const done = [
    'neverShowAppAdvert',
    'seenInteractionToolTip',
    'seenUserFeedback',
    'usedClipboardOptionsButton',
    'viewedDrillsTut21',
    'viewedNewsfeedDrillTut21',
  ];
  // These marks belong to `user`; a test that opens the app as somebody else does not benefit from
  // them.
  for (const name of done) await control('deed', { user, name });
});

/**
 * Both ways offer the same three functions, so one test body serves for both. By keyboard,
 * `finish` needs the Done button just to get at its page and presses Escape; the other way
 * activates the button itself.
 */
const ways = {
  'by keyboard': { press, type, finish: (done: Locator) => done.page().keyboard.press('Escape') },
  'with a screen reader': { press: activate, type: dictate, finish: activate },
};

for (const [way, { press, type, finish }] of Object.entries(ways)) {
  test(`a coach signs in, collects a drill, and writes, saves and shares a plan ${way}`, async ({
    openApp,
  }) => {
    // Triples the time limit, as the test walks through many screens.
    test.slow();
    const page = await openApp('/welcome/login', { user: null, width: 1280 });
    await type(page.getByRole('textbox', { name: 'EMAIL' }), user);
    await type(page.getByRole('textbox', { name: 'PASSWORD' }), 'practice');
    await press(page.getByRole('button', { name: 'Log In' }));
    // The heading must have the focus because the next walk starts from there. If the focus were
    // lost, `reach` would count its stops from somewhere else.
    await expect(page.getByRole('heading', { name: 'Home' })).toBeFocused();

    const drill = 'Out from the Defensive Free Hit';
    await press(page.getByRole('button', { name: drill }).first());
    await expect(page.getByRole('heading', { name: drill, exact: true })).toBeFocused();
    const drillPage = new DrillPage(page);
    await press(drillPage.menuButton());
    await press(drillPage.menuEntry('Add to Clipboard'));
    const clipboard = new ClipboardPage(page);
    // Given a list, this compares all titles: there must be exactly one, and it must be this
    // drill.
    await expect(clipboard.titles).toHaveText([drill]);
    const panel = page.locator('app-right-menu');
    const clipboardHeading = panel.getByRole('heading', { name: 'Clipboard', exact: true });
    await expect(clipboardHeading).toBeFocused();
    // While the panel is open, the content behind it must be out of reach for Tab and for screen
    // readers.
    await expect(page.locator('#tab-content')).toHaveJSProperty('inert', true);
    await press(panel.getByRole('button', { name: 'Close' }));
    // The focus goes back to the button of the drill's menu, not to the menu entry that was
    // pressed.
    await expect(drillPage.menuButton()).toBeFocused();

    await press(page.getByRole('button', { name: 'Clipboard , items: 1' }));
    await expect(clipboardHeading).toBeFocused();
    await press(page.getByRole('button', { name: 'Edit / Print / Share Plan' }));
    const menu = page.locator('ion-popover.sessionOptions');
    await expect(menu.getByRole('button').first()).toBeFocused();
    await press(menu.getByRole('button', { name: 'Edit as Plan' }));

    const planner = new PlannerPage(page);
    await expect(planner.editor().getByRole('heading').first()).toBeFocused();
    await press(planner.button('Edit Title'));
    const title = planner.editor().getByRole('textbox', { name: 'Title', exact: true });
    await expect(title).toBeFocused();
    // The old title is selected so that typing replaces it. The field already has the focus, so
    // `type` presses no Tab that would leave it.
    await title.selectText();
    await type(title, 'Thursday by keys');
    await finish(planner.button('Done'));
    await expect(planner.button('Edit Title')).toBeFocused();
    await press(planner.button('Save'));
    // The Save button disappears once it has been used, so the focus needs a new place, which is
    // the plan menu.
    await expect(planner.button('Save')).toHaveCount(0);

    const planMenu = planner.button('Plan menu');
    await expect(planMenu).toBeFocused();
    await press(planMenu);
    await expect(menu.getByRole('button').first()).toBeFocused();
    await press(menu.getByRole('button', { name: 'Stop Editing' }));
    await expect(planMenu).toBeFocused();
    await press(planMenu);
    await press(menu.getByRole('button', { name: 'Send via Email' }));
    const sharing = page.locator('app-mail-my-team');
    await expect(sharing.getByRole('heading').first()).toBeFocused();
    const address = sharing.getByRole('textbox', { name: 'Enter Name or Email' });
    await type(address, 'ada@example.test');
    await press(sharing.getByRole('button', { name: 'Add', exact: true }));
    await expect(sharing.getByRole('listitem')).toHaveText('ada@example.test');
    // The address field gets the focus back after an address was added, ready for the next one.
    await expect(address).toBeFocused();
    await press(sharing.getByRole('button', { name: 'SHARE', exact: true }));
    await expect(page.getByText('Session Shared')).toBeVisible();
    await expect(planMenu).toBeFocused();
  });
}

for (const width of [390, 1280]) {
  test(`the focus moves into whatever opens, and returns to its button when that closes, at ${width} px`, async ({
    openApp,
  }) => {
    test.slow();
    const page = await openApp('/app/home', { user, width });
    const button = (name: string | RegExp) =>
      page.getByRole('button', { name }).filter({ visible: true }).first();
    // The focus has to be on a heading of level 1 to 3. A string must equal its whole text, upper
    // and lower case included, while a pattern may match a part.
    const opens = async (control: Locator, name: string | RegExp) => {
      await activate(control);
      await expect(page.locator(':is(h1, h2, h3):focus')).toHaveText(name);
    };
    // Closes either by Escape or by a control, and expects the focus on the element that had
    // opened it.
    const closes = async (way: Locator | 'Escape', opener: Locator) => {
      if (way === 'Escape') await page.keyboard.press('Escape');
      else await activate(way);
      await expect(opener).toBeFocused();
    };

    const drill = /Out from the Defensive Free Hit/i;
    const card = page.locator('app-newsfeed').getByRole('button', { name: drill }).first();
    await opens(card, drill);
    await expect(page).toHaveTitle(drill);
    await closes(
      page
        .locator('app-virtual-content-swiper, app-drill')
        .getByRole('button', { name: width < 768 ? 'Back' : 'Close' })
        .first(),
      card,
    );

    const menu = button('Open the menu');
    await activate(menu);
    const bell = page.getByRole('button', { name: /^Notifications/ });
    // The menu puts the focus on its first button instead of a heading, so `opens` cannot check
    // it.
    await expect(page.locator('app-side-menu button').first()).toBeFocused();
    await opens(bell, 'Notifications');
    // Closed in reverse order: the notifications give the focus back to the bell, and the menu
    // then gives it back to the button that opened it.
    await closes(page.locator('app-notifications').getByRole('button', { name: 'Back' }), bell);
    await closes('Escape', menu);

    await page.goto(new URL('/app/drills', page.url()).href);
    await expect(page).toHaveTitle(/Drills/);
    const category = page
      .locator('app-sport-categories')
      .getByRole('link', { name: 'Passing & Receiving', exact: true });
    await opens(category, 'Passing & Receiving');
    await expect(page).toHaveTitle(/Passing & Receiving/);
    const row = page.locator('app-category-page a.row', { hasText: 'Four-Corner' });
    await opens(row, /Four-Corner/);
    // Going back in the history twice has to restore the focus twice, first to the drill's row and
    // then to the category's link.
    await page.goBack();
    await expect(row).toBeFocused();
    await page.goBack();
    await expect(category).toBeFocused();

    await page.goto(new URL('/app/folders', page.url()).href);
    const folder = page.getByRole('button', { name: 'Harbour exchange' }).first();
    await opens(folder, 'Harbour exchange');
    // The page title writes Exchange with a capital, unlike the folder's heading, and both checks
    // mind the case.
    await expect(page).toHaveTitle(/Harbour Exchange/);
    const share = button('Share folder');
    await opens(share, /Share Folder/);
    await closes(button('Close'), share);
    await activate(button('Add to this folder'));
    await activate(button('New folder'));
    await expect(page.getByRole('textbox').first()).toBeFocused();
    // The new folder was chosen from the menu of this button, so the focus returns to the button
    // and not to the menu entry.
    await closes('Escape', button('Add to this folder'));
    await closes(button(/^Back$/), folder);
  });
}

test('the round menu has the focus again when a dialog opened from it closes', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user, menu: true });
  const menu = page.locator('app-circular-menu');
  const main = menu.getByRole('button', { name: 'Menu', exact: true });
  const create = menu.getByRole('button', { name: 'Create' });
  // Without a second value the opener leads straight to the dialog. Create first shows choices,
  // and one of them opens it.
  for (const [opener, choice, heading] of [
    [menu.getByRole('button', { name: 'Assistant' }), undefined, 'Hockey Bot'],
    [create, /^Session Plan/, 'New Plan'],
    [create, /^Chalkboard/, 'New Sketch'],
  ] as const) {
    // Unfolds the round menu just when it is folded, because another press would fold it again.
    if ((await main.getAttribute('aria-expanded')) === 'false') await activate(main);
    await activate(opener);
    if (choice) await activate(page.getByRole('button', { name: choice }));
    await expect(page.getByRole('heading', { name: heading })).toBeFocused();
    await page.keyboard.press('Escape');
    // The focus returns to the main button, even though the dialog was opened from one of the
    // smaller ones.
    await expect(main).toBeFocused();
  }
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
  // Typed without `reach`: Reply has to place the focus in the field by itself.
  await page.keyboard.type(answer);
  await press(editor.getByRole('button', { name: 'Post the answer' }));
  await expect(writing.message(answer)).toBeVisible();
  await expect(reply).toBeFocused();

  await activate(page.getByRole('button', { name: /^How Do You Teach a Press/i }).first());
  const comment = thread.getByRole('article').filter({ hasText: 'Thank you!' }).first();
  // This Reply belongs to a single comment, so its field must appear inside the same article and
  // not in the editor for answers.
  await press(comment.getByRole('button', { name: 'Reply' }));
  await expect(comment.getByRole('textbox', { name: 'Your reply' })).toBeFocused();
});

test('screen readers are told how many plans, folders or questions a search has found', async ({
  openApp,
}) => {
  const page = await openApp('/app/plans', { user, width: 1280 });
  for (const [section, field, term, news] of [
    ['plans', 'Search Plans', 'corners, both', 'We found 1 result'],
    ['folders', 'Search this folder', 'no such folder', 'We found 0 results'],
    ['answers', 'Search Answers', 'winter', 'We found 3 results'],
  ] as const) {
    // Loading each section anew clears the message of the search before, which could otherwise be
    // counted.
    await page.goto(new URL(`/app/${section}`, page.url()).href);
    await page.getByRole('searchbox', { name: field }).fill(term);
    await page.keyboard.press('Enter');
    // Exactly one status may carry the news; two would have it read out twice.
    await expect(page.getByRole('status').filter({ hasText: news })).toHaveCount(1);
  }
});

test('a question with a text field is answered by typing and Enter, and a double click leaves it open', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  await new SettingsPage(page).open();
  const organisation = page.getByRole('button', { name: 'Organisation' });
  // The mouse button is held for 200 ms in each click, so the question can already be open when
  // the second click lands.
  await organisation.dblclick({ delay: 200 });
  const field = page.getByRole('alertdialog').getByRole('textbox');
  await expect(field).toBeFocused();
  // Nothing is selected first: the text has to be added at the end of the present name.
  await page.keyboard.type(' West');
  await page.keyboard.press('Enter');
  await expect(organisation).toContainText('Larkfield Hockey Club West');
  await expect(field).toHaveCount(0);
  // The key that opens the question may be held for a while.
  await page.keyboard.down('Enter');
  await expect(field).toBeFocused();
  // A second `down` without an `up` between them counts as a repeated key. It goes to the field
  // now and must not answer the question; otherwise "ern" would not follow "West".
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await page.keyboard.type('ern');
  await page.keyboard.press('Enter');
  await expect(organisation).toContainText('Larkfield Hockey Club Western');
});

test('keys that an input method uses neither end nor close what is being written', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  // The usual keyboard functions cannot compose text, so the browser's own protocol is used, which
  // Playwright offers for Chromium.
  const device = await page.context().newCDPSession(page);
  /** Types a word with an input method, and presses a key while it can still be changed. */
  const compose = async (text: string, key: string) => {
    const end = text.length;
    await device.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
    const press = { key, code: key, windowsVirtualKeyCode: 229 };
    // The key goes down and up between the start of the composition and the `insertText` that ends
    // it, so it belongs to the input method and not to the app.
    await device.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...press });
    await device.send('Input.dispatchKeyEvent', { type: 'keyUp', ...press });
    await device.send('Input.insertText', { text });
  };
  await new FoldersPage(page).openNewFolder();
  const name = page.getByLabel('FOLDER NAME');
  await name.click();
  await compose('練習', 'Escape');
  // If the Escape had closed the dialog, this word would find no field. If either word were lost
  // or doubled, the value checked next would differ.
  await compose('計画', 'Enter');
  await expect(name).toHaveValue('練習計画');
  await page.keyboard.press('Escape');

  const planner = new PlannerPage(page);
  await planner.begin('木曜', 'Simple');
  // After the field and the key, the rest of each row are the words: 金曜の and 練習 must end up as
  // 金曜の練習.
  for (const [text, key, ...words] of [
    ['Title', 'Enter', '金曜の', '練習'],
    ['Text', 'Escape', 'パス', 'ゲーム'],
  ]) {
    await planner.button(`Edit ${text}`).first().click();
    await expect(planner.editor().getByRole('textbox', { name: text, exact: true })).toBeFocused();
    for (const word of words) await compose(word, key);
    await page.keyboard.press('Escape');
    await expect(planner.editor()).toContainText(words.join(''));
  }
});
