import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { DrillPage } from './pages/drill.page.ts';
import { control, expectedErrors, requests } from './support/browser.ts';

const COMMENT = 'Worked well with my under-14s';

it('keeps a favourite, a rating, a comment and a reply over a reload', async () => {
  const drill = await DrillPage.open();
  await drill.use('Favourite');
  await drill.menuEntry('Favourited').waitFor();
  await drill.menuEntry('Comment').click();
  await drill.writeComment(COMMENT);
  await drill.button('4 stars').click();
  await drill.reply(COMMENT, 'Ours too, thank you');
  await drill.comment(COMMENT).getByText('Ours too').waitFor();

  await drill.page.reload();
  await drill.button('Use this drill').click();
  await expect.poll(() => drill.menuTexts()).toMatch(/Favourited\s+Commented\s+Share\s+4\s+Rated/);
  await drill.menuEntry('Commented').click();
  await expect.poll(() => drill.comment(COMMENT).innerText()).toMatch(/^Robin Ashdown[^]*Ours too/);
});

it('keeps comments, also a half-written one, while another drill is looked at', async () => {
  const drill = await DrillPage.open({ width: 1280 });
  await drill.use('Comment');
  await drill.writeComment(COMMENT);
  await drill.button('4 stars').click();
  await drill.comment(COMMENT).waitFor();
  const field = drill.page.getByPlaceholder('Write a comment...');
  await field.fill('And with');
  await drill.button('Next').last().click();
  await field.waitFor({ state: 'detached' });
  await drill.button('Previous').last().click();
  await drill.comment(COMMENT).waitFor();
  expect(await field.inputValue()).toBe('And with');
  expect(await drill.button('Send the comment').isEnabled()).toBe(true);
});

it('gives a comment back that the server did not take', async () => {
  const drill = await DrillPage.open();
  await drill.use('Comment');
  await control('next', { action: 'drills/SaveDrillComment.do', status: 500 });
  await drill.writeComment(COMMENT);
  await drill.button('5 stars').click();
  await expect
    .poll(() => isUncovered(drill.page.getByText('Your comment was not saved')))
    .toBe(true);
  const field = drill.page.getByPlaceholder('Write a comment...');
  expect(await field.inputValue()).toBe(COMMENT);
  await drill.button('Send the comment').click();
  await drill.comment(COMMENT).waitFor();
  expectedErrors();
});

/** Whether the user sees it where it stands, without scrolling. */
function isUncovered(text: Locator): Promise<boolean> {
  return text.evaluate((element) => {
    const { left, top, height } = element.getBoundingClientRect();
    return document.elementFromPoint(left + 5, top + height / 2) === element;
  });
}

it('shows where comments did not load, and loads them when asked again', async () => {
  const drill = await DrillPage.open();
  await control('next', { action: 'drills/GetPracticeRatings.do', status: 500 });
  await drill.use('Comment');
  const trouble = drill.page.getByText('The comments could not be loaded');
  await expect.poll(() => isUncovered(trouble)).toBe(true);
  await drill.button('Try again').click();
  await drill.comment('they beg for it').waitFor();
  expectedErrors();
});

const UPRIGHT = '/app/drills/Netball/shooting-and-circle-play/catch-turn-and-shoot-N22001.jsp';

it.each([
  [667, 375, 'Half a pitch', undefined],
  [844, 390, 'Half a pitch', undefined],
  [667, 375, 'One shooting circle', UPRIGHT],
])(
  'shows texts and menu on a phone on its side, %i by %i: %s',
  async (width, height, words, at) => {
    const drill = await DrillPage.open({ width, height }, at);
    const texts = drill.page.locator('app-drills:not([inert]) app-drills-description');
    await expect.poll(() => isUncovered(texts.getByText(words))).toBe(true);
    await drill.button('Use this drill').click();
    await expect.poll(() => isUncovered(drill.menuEntry('Ask a Question'))).toBe(true);
  },
);

it('keeps its clipboard button clear of the arrows on a tablet', async () => {
  const address = '/app/drills/Hockey/passing-and-receiving/gates-race-H21004.jsp';
  const drill = await DrillPage.open({ width: 1024, height: 768 }, address);
  const edge = { x: 50, y: 20 };
  await drill.button('Add to Clipboard').click({ position: edge, trial: true, timeout: 5000 });
});

it('asks a question about the drill and puts it on the clipboard', async () => {
  const drill = await DrillPage.open({ width: 1280 });
  await drill.page.getByPlaceholder('Start typing your question...').pressSequentially('How w');
  const heading = drill.page.getByRole('textbox', { name: 'Heading' });
  await expect.poll(() => heading.evaluate((field) => field === document.activeElement)).toBe(true);
  await heading.pressSequentially('ide?');
  await drill.page.getByRole('textbox', { name: 'Question', exact: true }).fill('Ten metres?');
  await drill.button('ASK QUESTION').click();
  await drill.page.locator('app-question-header', { hasText: 'How Wide?' }).waitFor();

  await drill.use('Add to Clipboard');
  const saves = async () =>
    (await requests()).filter(({ address }) => address.includes('Planner/Save.do'));
  await expect.poll(saves).toHaveLength(1);
  expect(decodeURIComponent((await saves())[0].body)).toContain('"practiceVariantId":21001');
});

it('opens related drills over each other and closes them all at once', async () => {
  const drill = await DrillPage.open({ width: 1280 });
  const pages = drill.page.locator('#relatedModal app-related-modal');
  await drill.page.locator('app-drills-related app-drill-card').first().click();
  await expect.poll(() => pages.count()).toBe(1);
  // The clipboard comes out behind them.
  const shown = pages.locator('app-drills:not([inert])');
  await shown.getByRole('button', { name: 'Add to Clipboard' }).click();
  await drill.page.getByText('Saved', { exact: true }).waitFor();
  await pages.locator('app-drills-related app-drill-card').first().click();
  await expect.poll(() => pages.count()).toBe(2);
  await pages.last().getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => pages.count()).toBe(0);
  // Not every drill has a prebuilt list of what goes with it.
  expectedErrors();
});

it('shows what others asked about the drill, with the answers', async () => {
  const drill = await DrillPage.open();
  await drill.page.getByRole('button', { name: /^How do I stop under-12s/ }).click();
  await drill.page.getByText('Give each team three gates').waitFor();
});

it('lets staff alone look after the drill and its comments', async () => {
  const coach = await DrillPage.open();
  await coach.use('Comment');
  await coach.writeComment(COMMENT);
  await coach.button('2 stars').click();
  await coach.commentOption(COMMENT, /Report/);
  await coach.page.getByRole('checkbox', { name: 'Inappropriate' }).click();
  await coach.page.locator('app-report-comment').getByRole('button', { name: 'Report' }).click();
  await coach.page.getByText('Thank you, this comment').waitFor();
  expect(await coach.button('Staff options').count()).toBe(0);

  const staff = await DrillPage.open({ user: 'staff@kestrova.test' });
  await staff.button('Staff options').waitFor();
  await staff.use('Comment');
  await staff.comment(COMMENT).getByText('This comment has been reported').waitFor();
  await staff.commentOption(COMMENT, /Rating & Comment/);
  await staff.button('Delete').click();
  await staff.button('Ok').click();
  await staff.comment(COMMENT).waitFor({ state: 'detached' });
});
