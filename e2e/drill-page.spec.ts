/*
 * Tests what a user can do on the page of one drill: rate it, comment, ask questions, open related
 * drills, and add it to the clipboard or a plan. Most tests open the drill through DrillPage and
 * work with its menu. Several break a request on purpose, by an error status, a lost reply or an
 * abort, and then check what the page shows and whether a second try works. Where a text must
 * really be seen, isUncovered is polled, because an element can be in the document and still lie
 * under a dialog.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Locator } from '@playwright/test';
import { DrillPage, FIRST_DRILL } from './pages/drill.page.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { expect, dropReplies, sendEmptyReplies, test } from './support/test.ts';

const COMMENT = 'Worked well with my under-14s';

test('a favourite, a rating, a comment and a reply are still there after a reload', async ({
  control,
  openApp,
}) => {
  await sendEmptyReplies(
    control,
    'AddToFavourites',
    'RateDrill',
    'SaveDrillComment',
    'ReplyToDrillComment',
  );
  const drill = await DrillPage.open(openApp);
  await drill.use('Favourite');
  await expect(drill.menuEntry('Favourited')).toBeVisible();
  await drill.menuEntry('Comment').click();
  await drill.writeComment(COMMENT);
  await drill.button('4 stars').click();
  await drill.reply(COMMENT, 'Ours too, thank you');
  await expect(drill.comment(COMMENT).getByText('Ours too')).toBeVisible();

  // The reload discards what the page held in memory, so everything found from here on must have
  // been stored.
  await drill.page.reload();
  await drill.menuButton().click();
  // The entries are read as one text, in the order of the menu. Polling is needed because the
  // saved state may arrive after the menu has opened.
  await expect.poll(() => drill.menuTexts()).toMatch(/Favourited\s+Commented\s+Share\s+4\s+Rated/);
  await drill.menuEntry('Commented').click();
  // [^]* also matches line breaks, so the reply may stand several lines below the author's name.
  // The ^ makes the name come first.
  await expect.poll(() => drill.comment(COMMENT).innerText()).toMatch(/^Robin Ashdown[^]*Ours too/);

  // Notifications of new comments lead here.
  await drill.page.goto(new URL(`${FIRST_DRILL}?comments=1`, drill.page.url()).href);
  // The test doesn't scroll, so the address alone has to bring the comment into view.
  await expect(drill.comment(COMMENT)).toBeInViewport();
});

test("a favourite and a rating are shown as saved even if the server's reply is lost", async ({
  openApp,
  expectedErrors,
}) => {
  const drill = await DrillPage.open(openApp);
  await dropReplies(drill.page, /AddToFavourites|RateDrill/);
  await drill.use('Favourite');
  await expect(drill.menuEntry('Favourited')).toBeVisible();
  await drill.menuEntry('Rate Me').click();
  await drill.button('4 stars').click();
  await expect(drill.page.getByRole('img', { name: '4 of 5 stars' })).toBeVisible();
  // If the change can't be checked either, the message doesn't say that it failed.
  await drill.button('Not now').click();
  // So far this request got through. With it aborted and the reply to the removal lost as well,
  // the page can't know the outcome and has to say so.
  await drill.page.route('**/UsersFavourites.do*', (route) => route.abort());
  await dropReplies(drill.page, /RemoveFromFavourites/);
  await drill.menuEntry('Favourited').click();
  await expect(drill.page.getByText('We could not confirm that')).toBeVisible();
  expectedErrors();
});

test('posted and half-written comments are still there after a look at another drill', async ({
  openApp,
}) => {
  const drill = await DrillPage.open(openApp, { width: 1280 });
  await drill.use('Comment');
  await drill.writeComment(COMMENT);
  // Only a star or "Cancel" sends the comment.
  const field = drill.page.getByPlaceholder('Write a comment...');
  // Both ways out must close the stars without sending or losing the text. "Send the comment" then
  // opens them again, so after the second round they are open for the click below.
  for (const leave of [() => drill.page.keyboard.press('Escape'), () => drill.page.goBack()]) {
    await expect(drill.button('4 stars')).toBeVisible();
    await leave();
    await expect(drill.button('4 stars')).toHaveCount(0);
    await expect(field).toHaveValue(COMMENT);
    await drill.button('Send the comment').click();
  }
  await drill.button('4 stars').click();
  // The stars were opened three times for the same text, but it may be posted just once.
  await expect(drill.comment(COMMENT)).toHaveCount(1);
  await field.fill('And with');
  await drill.button('Next').last().click();
  // Unless the field is seen to go, the checks after "Previous" could pass on a field that never
  // left.
  await expect(field).toHaveCount(0);
  await drill.button('Previous').last().click();
  await expect(field).toBeVisible();
  // With the focus in it, a phone's keyboard would open.
  await expect(field).not.toBeFocused();
  await expect(drill.comment(COMMENT)).toBeVisible();
  await expect(field).toHaveValue('And with');
  await expect(drill.button('Send the comment')).toBeEnabled();
});

test('the comment field stays in view while the rest of the page loads', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  // Holds back everything except scripts, styles, the ratings and navigations by 1.5 seconds. The
  // comments are therefore there first, and whatever loads above them later could push the field
  // away.
  await page.route('**', async (route) => {
    const { pathname } = new URL(route.request().url());
    const isAtOnce = /\.(js|css)$|GetPracticeRatings/.test(pathname);
    if (!isAtOnce && !route.request().isNavigationRequest()) await sleep(1500);
    await route.continue();
  });
  // The wait starts before the navigation, so that the response can't slip by unnoticed. It is
  // awaited further down, after the text has been typed.
  const last = page.waitForResponse(/jsonImport/);
  await page.goto(new URL(FIRST_DRILL, page.url()).href);
  const drill = new DrillPage(page);
  await drill.use('Comment');
  const field = page.getByPlaceholder('Write a comment...');
  await field.fill(COMMENT);
  await last;
  await page.waitForLoadState('networkidle');
  // Cards take their height from their width, so a fraction of a pixel may be missing.
  await expect(field).toBeInViewport({ ratio: 0.98 });
});

test("a comment that the server didn't save is back in the field", async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const drill = await DrillPage.open(openApp);
  await drill.use('Comment');
  // Set up before the text is written, because the choice of stars below sends the comment and
  // must meet the error.
  await control('next', { action: 'drills/SaveDrillComment.do', status: 500 });
  await drill.writeComment(COMMENT);
  await drill.button('5 stars').click();
  await expect
    .poll(() => isUncovered(drill.page.getByText('Your comment was not saved')))
    .toBe(true);
  const field = drill.page.getByPlaceholder('Write a comment...');
  await expect(field).toHaveValue(COMMENT);
  // No stars are chosen this time: they were given in the first round, and the comment must appear
  // straight after sending.
  await drill.button('Send the comment').click();
  await expect(drill.comment(COMMENT)).toBeVisible();
  expectedErrors();
});

/** Whether the text can be seen without scrolling, with nothing over it. */
function isUncovered(text: Locator): Promise<boolean> {
  // Tests a single point, 5 pixels in from the left edge and halfway down. For a text at left 20,
  // top 100 and height 30 that is (25, 115). Outside the window elementFromPoint returns null, and
  // under a dialog it returns the dialog's element, so both give false. A child element at that
  // point gives false too, so the locator must name the element that directly holds the text.
  return text.evaluate((element) => {
    const { left, top, height } = element.getBoundingClientRect();
    return document.elementFromPoint(left + 5, top + height / 2) === element;
  });
}

test('comments that did not load can be loaded again', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const drill = await DrillPage.open(openApp);
  // The error must be in place before the comments are opened, since opening them sends the
  // request.
  await control('next', { action: 'drills/GetPracticeRatings.do', status: 500 });
  await drill.use('Comment');
  const errorMessage = drill.page.getByText('The comments could not be loaded');
  await expect.poll(() => isUncovered(errorMessage)).toBe(true);
  await drill.button('Try again').click();
  await expect(drill.comment('they beg for it')).toBeVisible();
  expectedErrors();
});

const UPRIGHT = '/app/drills/Netball/shooting-and-circle-play/catch-turn-and-shoot-N22001.jsp';

// The text is part of the test's title because the size 667 by 375 occurs twice, and Playwright
// refuses two tests with the same title. The first two cases leave "at" undefined.
for (const { width, height, text, at } of [
  { width: 667, height: 375, text: 'Half a pitch' },
  { width: 844, height: 390, text: 'Half a pitch' },
  { width: 667, height: 375, text: 'One shooting circle', at: UPRIGHT },
]) {
  test(`a drill's texts and menu can be seen on a phone in landscape, ${width} by ${height}: ${text}`, async ({
    openApp,
  }) => {
    const drill = await DrillPage.open(openApp, { width, height }, at);
    // Several viewers can be in the document at once. The inert ones can't be used, so they are
    // left out.
    const texts = drill.page.locator('app-drills:not([inert]) app-drills-description');
    await expect.poll(() => isUncovered(texts.getByText(text))).toBe(true);
    // A swipe can't move the picture out of sight.
    const stage = drill.page.locator('app-drills:not([inert]) app-drill-stage');
    // The browser limits scrollTop to the range that can be scrolled. With content to scroll, even
    // under a hidden overflow, the value read back would be above 0.
    expect(await stage.evaluate((one) => ((one.scrollTop = 500), one.scrollTop))).toBe(0);
    await drill.menuButton().click();
    await expect.poll(() => isUncovered(drill.menuEntry('Ask a Question'))).toBe(true);
  });
}

test('a drill whose texts are missing is added to the clipboard at once, but to a plan only with its texts', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const planner = new PlannerPage(page);
  await planner.begin('Tuesday', 'Simple');
  await planner.lookForDrill();
  const drills = new DrillsPage(page);
  await drills.category('Passing & Receiving').click();
  // Set up after the category has loaded, so that the list still works and just the requests for
  // the chosen drill fail.
  await page.route(/dirDrill|FindDrill/, (route) => route.abort());
  await drills.drill('Give and Go into the Circle').click();
  const drill = new DrillPage(page);
  await drill.use('Add to Clipboard');
  const clipboard = page.locator('app-clipboard');
  await expect(clipboard).toContainText('Give and Go into the Circle');
  await clipboard.getByRole('button', { name: 'Close' }).click();

  await drill.use('Add to Session Plan');
  await expect(page.getByText('Drill not added')).toBeVisible();
  // The same button is pressed again without a reload, so a failed attempt must not be remembered
  // as final.
  await page.unrouteAll();
  await drill.use('Add to Session Plan');
  await expect(page.getByRole('checkbox', { name: 'Copy Setup' })).toBeVisible();
  expectedErrors();
});

test('a coach asks a question about a drill, and adds the drill to the clipboard', async ({
  openApp,
  requests,
}) => {
  const drill = await DrillPage.open(openApp, { width: 1280 });
  await drill.page.getByPlaceholder('Start typing your question...').pressSequentially('How w');
  const heading = drill.page.getByRole('textbox', { name: 'Heading' });
  // The first letters typed must move the focus to the heading. This is checked before typing on,
  // because pressSequentially would focus the field by itself and hide a missing jump.
  await expect.poll(() => heading.evaluate((field) => field === document.activeElement)).toBe(true);
  await heading.pressSequentially('ide?');
  await drill.page.getByRole('textbox', { name: 'Question', exact: true }).fill('Ten metres?');
  await drill.button('ASK QUESTION').click();
  // "How w" and "ide?" together make the heading "How wide?", so no letter was lost in the jump.
  // hasText ignores case, so the capital W plays no part.
  const question = drill.page.locator('app-question-header', { hasText: 'How Wide?' });
  // The author's button lies on top of the card's button, and can be pressed.
  await question.getByRole('button').click({ trial: true });

  await drill.use('Add to Clipboard');
  const saves = async () =>
    (await requests()).filter(({ address }) => address.includes('Planner/Save.do'));
  await expect.poll(saves).toHaveLength(1);
  // The body is sent URL-encoded, with its quotes escaped, so it has to be decoded before the
  // search.
  expect(decodeURIComponent((await saves())[0].body)).toContain('"practiceVariantId":21001');
});

test('related drills open over each other, and one Close closes them all', async ({
  openApp,
  expectedErrors,
}) => {
  const drill = await DrillPage.open(openApp, { width: 1280 });
  const pages = drill.page.locator('#relatedModal app-related-modal');
  await drill.page.locator('app-drills-related app-drill-card').first().click();
  await expect(pages).toHaveCount(1);
  // The clipboard opens behind them.
  const shown = pages.locator('app-drills:not([inert])');
  // Checks every frame, because the message "Saved" disappears after a second.
  const isTold = drill.page.waitForFunction(
    () => document.querySelector('app-notice')?.textContent.trim() === 'Saved',
  );
  await shown.getByRole('button', { name: 'Use this drill' }).click();
  await drill.menuEntry('Add to Clipboard').click();
  // This wait has been running since before the clicks, so a message that has already disappeared
  // still counts.
  await isTold;
  await pages.locator('app-drills-related app-drill-card').first().click();
  await expect(pages).toHaveCount(2);
  // Close is pressed on the upper page alone, yet both must go.
  await pages.last().getByRole('button', { name: 'Close' }).click();
  await expect(pages).toHaveCount(0);
  // Some drills have no prebuilt list of related items, and requesting it fails.
  expectedErrors();
});

test("a drill's page shows what others asked about it, with the answers", async ({ openApp }) => {
  const drill = await DrillPage.open(openApp);
  await drill.page.getByRole('button', { name: /^How do I stop under-12s/ }).click();
  await expect(drill.page.getByText('Give each team three gates')).toBeVisible();
});

test("only staff can clear flags, and edit or delete other users' ratings and comments", async ({
  control,
  openApp,
}) => {
  // The coach's page stays open while staff work on a page of their own, so what staff see of the
  // comment must have come through the server.
  const coach = await DrillPage.open(openApp);
  await coach.use('Comment');
  await coach.writeComment(COMMENT);
  await coach.button('2 stars').click();
  await sendEmptyReplies(
    control,
    'ReportComment',
    'ClearReportFlags',
    'RateDrill',
    'DeleteDrillRating',
  );
  await coach.commentOption(COMMENT, /Report/);
  await coach.page.getByRole('checkbox', { name: 'Inappropriate' }).click();
  await coach.page.locator('app-report-comment').getByRole('button', { name: 'Report' }).click();
  await expect(coach.page.getByText('Thank you, this comment')).toBeVisible();
  // Checked this late on purpose: the page has long been loaded, so a missing button isn't just
  // one that hasn't appeared yet.
  await expect(coach.button('Staff options')).toHaveCount(0);

  const staff = await DrillPage.open(openApp, { user: 'staff@kestrova.test' });
  await expect(staff.button('Staff options')).toBeVisible();
  await staff.use('Comment');
  await expect(staff.comment(COMMENT).getByText('This comment has been reported')).toBeVisible();
  await staff.commentOption(COMMENT, /Clear Flags/);
  await expect(staff.comment(COMMENT).getByText('This comment has been reported')).toHaveCount(0);
  // The new rating is asked for in a browser dialog. Playwright dismisses such dialogs when
  // nothing listens, so the listener must come before the menu entry. Its answer turns the coach's
  // 2 stars into 5.
  staff.page.on('dialog', (dialog) => dialog.accept('5'));
  await staff.commentOption(COMMENT, /Edit Rating/);
  await expect(staff.comment(COMMENT).getByRole('img', { name: '5 stars' })).toBeVisible();
  await staff.commentOption(COMMENT, /Rating & Comment/);
  await staff.button('Delete').click();
  await staff.button('Ok').click();
  await expect(staff.comment(COMMENT)).toHaveCount(0);
});

test('the rating dialog can be used by keyboard, and the page is accessible again once it closes', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp(
    '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle',
    { width: 1280 },
  );
  await page.getByRole('button', { name: 'Use this drill' }).first().press('Enter');
  await page.locator('app-interaction-modal').getByText('Rate Me').click();
  const rating = page.locator('app-rate-drill');
  await rating.getByRole('button', { name: '4 stars' }).press('Enter');
  const thoughts = rating.getByRole('textbox', { name: 'Comment' });
  // The typing below goes to whatever has the focus, so the focus must have reached the field
  // first.
  await expect(thoughts).toBeFocused();
  await page.keyboard.type(COMMENT);
  await page.keyboard.press('Escape');
  // Escape with a text in the field leads to a question instead of closing. "Go back" must return
  // to the dialog with the text kept.
  await page.getByRole('button', { name: 'Go back' }).press('Enter');
  // A question that is closing would take the next press.
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await expect(thoughts).toHaveValue(COMMENT);
  // With the field empty, Escape closes the dialog without asking.
  await thoughts.fill('');
  await page.keyboard.press('Escape');
  await expect(rating).toHaveCount(0);
  await page.keyboard.press('Escape');
  // An aria-hidden left on the outlet would keep the whole page from screen readers, although it
  // looks normal.
  await expect(page.locator('ion-router-outlet').first()).not.toHaveAttribute('aria-hidden');
  expectedErrors();
});
