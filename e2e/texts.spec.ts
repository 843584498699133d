/*
 * Checks that characters with a meaning in HTML or Markdown come out as they were typed. type()
 * enters the same sample lines into one editor after another, and the tests then compare them with
 * what pages, cards and printed plans show, mostly through expectLines(). The last tests check
 * where typing goes on after a press in the empty space below a text.
 */
import type { Locator } from '@playwright/test';
import { FoldersPage } from './pages/folders.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { PlansPage } from './pages/plans.page.ts';
import { PrintPage } from './pages/print.page.ts';
import { ProfilePage } from './pages/profile.page.ts';
import { SketchPage } from './pages/sketch.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

/** The coach's own plan "Monday: U12 girls". */
const MONDAY = 100_150;

/** What coaches write, but programs may take for markup or for marks of their own. */
const LINES = [
  '100 m sprint start',
  '3*10 reps',
  'A<B',
  '<10 s',
  '5 & 6 year olds',
  '**important**',
  "U12's",
];
/** Cards and lists join the lines and drop the asterisks around words. */
const ON_A_CARD = LINES.join(' ').replaceAll('**', '');

/** Replaces a text key by key, as people do. */
async function type(field: Locator): Promise<void> {
  // The keyboard belongs to the page and writes to whatever has the focus, so the click has to
  // come first. Real key presses also run what an editor does at each key, which filling the field
  // at once could bypass.
  const { keyboard } = field.page();
  await field.click();
  await keyboard.press('ControlOrMeta+A');
  for (const [index, line] of LINES.entries()) {
    // Enter goes between the lines: seven lines need six presses. The first line replaces the
    // selected text directly.
    if (index) await keyboard.press('Enter');
    await keyboard.type(line);
  }
}

async function expectLines(place: Locator): Promise<void> {
  // innerText has the line breaks as rendered, so paragraphs and simple breaks count alike. Blank
  // lines are dropped: "A<B", an empty line and "<10 s" give two entries.
  const shown = async () => (await place.innerText()).split(/\s*\n\s*/).filter(Boolean);
  await expect.poll(shown).toEqual(LINES);
}

test('a plan has the same words on its page, in the editor and on paper as its coach has typed', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  await new FoldersPage(page).card('Monday: U12').click();
  const plans = new PlansPage(page);
  await plans.button('Edit the texts').click();
  await type(plans.plan.getByRole('textbox', { name: 'Purpose' }));
  await plans.button('Close the editor').click();
  await expectLines(plans.plan.locator('.story').last());

  await plans.button('VIEW').click();
  const planner = new PlannerPage(page);
  // The text of neighbouring blocks is compared without breaks between them, so the lines are
  // joined with nothing, as in "100 m sprint start3*10 reps".
  await expect(planner.editor()).toContainText(LINES.join(''));
  await planner.edit();
  await planner.button('Edit Text').first().click();
  await type(planner.editor().getByRole('textbox', { name: 'Text', exact: true }));
  await planner.save();
  await planner.close();
  const { pages } = await new PrintPage(page).print(MONDAY);
  const printed = pages.join(' ').replace(/\s+/g, ' ');
  // Splitting gives one piece more than there are matches. Three pieces mean that a line is
  // printed twice: once from the purpose and once from the text in the planner.
  for (const line of LINES) expect(printed.split(line), line).toHaveLength(3);
});

test('a question has the same words for other coaches as its author has typed', async ({
  openApp,
}) => {
  const asker = new WritingPage(await openApp('/app/answers'));
  await asker.page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await asker.writeQuestion('100 m: A<B & 3*10?', '');
  await type(asker.ask.getByRole('textbox', { name: 'Question', exact: true }));
  await asker.page.getByRole('button', { name: 'ASK QUESTION' }).click();
  // The form has to close before the second user opens the list, or the question may not be there
  // yet.
  await expect(asker.ask).toHaveCount(0);
  const reader = new WritingPage(
    await openApp('/app/answers', { user: 'colleague@kestrova.test' }),
  );
  await reader.page.getByRole('button', { name: '100 m: A<B & 3*10?' }).first().click();
  await expectLines(reader.thread.locator('app-thread-question app-message-body .words'));
});

test('a drawing and a profile have the same words as their author has typed', async ({
  openApp,
}) => {
  const sketch = await SketchPage.open(openApp, 600_001, { width: 1280 });
  const { page } = sketch;
  await sketch.editTexts();
  await type(sketch.text('Description'));
  await sketch.button('Close').last().click();
  await expectLines(sketch.shown().locator('.notes').first());
  await sketch.button('Use this drill').click();
  await page.getByRole('button', { name: 'Add to Clipboard' }).click();
  // The card shows "important" without its asterisks, but "3*10 reps" keeps its single one.
  await expect(page.locator('app-clipboard')).toContainText(ON_A_CARD);

  await page.goto(new URL('/settings', page.url()).href);
  const own = new ProfilePage(page);
  await own.button('Edit').click();
  await type(own.bio());
  await own.button('Close the editor').click();
  await own.button('See More').click();
  await expectLines(own.shown.locator('app-bio .about'));
});

// At 390 px the context has a touch screen, which tap() requires; at 1280 px it has none, so the
// mouse is used.
for (const width of [390, 1280]) {
  test(`a press below the last line of a text continues it, at ${width} px`, async ({
    openApp,
  }) => {
    const sketch = await SketchPage.open(openApp, 600_001, { width });
    const { page } = sketch;
    await sketch.editTexts();
    for (const name of ['Description', 'Coaching Points'] as const) {
      const field = sketch.text(name);
      await field.fill('First, ');
      const box = await boxOf(field.locator('xpath=ancestor::app-rich-text'));
      // Aims at the middle of the whole editor, 16 px above its lower edge. A box at 20, 100 that
      // measures 350 by 200 is pressed at 195, 284.
      const [x, y] = [box.x + box.width / 2, box.y + box.height - 16];
      await (width < 768 ? page.touchscreen.tap(x, y) : page.mouse.click(x, y));
      await page.keyboard.type('pass');
      // The order shows where the cursor went: at the start of the text, the result would be
      // "passFirst, ".
      await expect(field).toHaveText('First, pass');
    }
  });
}
