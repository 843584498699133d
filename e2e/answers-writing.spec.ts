/*
 * Drives a browser through asking, answering, commenting, moderating and attaching, and checks
 * that unsent text and attachments are not lost on the way. The tests wrap pages from openApp in a
 * WritingPage, and in the longest one three users work on the same question. Where a failure or a
 * delay is needed, control prepares the server's next reply, or page.route holds a request until
 * the test lets it go. Both must be in place before the press that sends the request. Drafts are
 * checked across real page loads, because goto and reload discard what the page holds in memory.
 */
import { join } from 'node:path';
import { DrillPage, FIRST_DRILL } from './pages/drill.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { expect, dropReplies, sendEmptyReplies, test } from './support/test.ts';

const STAFF = 'staff@kestrova.test';
/** This account's clipboard is empty. Otherwise it would open beside the page. */
const COLLEAGUE = 'jonas@kestrova.test';
/**
 * Typed as the heading and later used as a button's name to find the posted question in the list,
 * so both uses must keep the same words.
 */
const TITLE = 'How do we press on a narrow pitch?';
const THREAD = '/app/answers/open/52000';
/**
 * Resolved from this file's own directory, so the working directory of the run doesn't matter. The
 * tests later look for the file's name, netball-shot, in the attachment.
 */
const PICTURE = join(import.meta.dirname, '../local-server/samples/media/netball-shot.jpg');
/**
 * Longer than the 10 characters that an answer must exceed. It also serves to find the posted
 * answer through message(ANSWER).
 */
const ANSWER = 'Let the nearest two press, the others close the lanes.';

// Three accounts take turns on one question, and each step needs the state left by the one before:
// the asker posts, a colleague answers, the asker rates and reports that answer, and staff clear
// the flag, move, edit and delete. The colleague's page stays open throughout, so that it can post
// to a question that has just been deleted.
test('a question with a drawing is answered with a drill, rated, moved and deleted', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  // Triples the time limit, because the whole chain runs on three pages within a single test.
  test.slow();
  const actions = [
    'AnswersForum/ChangeCategory',
    'ClearReportFlags',
    'DeleteThread',
    'Thread/SetThisAnswerAccepted',
    'ReportMessage',
  ];
  await sendEmptyReplies(control, 'UpdateAnswer', ...actions);
  const asker = new WritingPage(await openApp('/app/answers'));
  await asker.page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await asker.writeQuestion(TITLE, 'Our pitch is 40 metres wide. Who goes, who stays?');
  await asker.attachFrom('Folders');
  await expect(asker.page).toHaveURL(/folders/);
  // This is a full page load in the middle of writing. Nothing is typed again before ASK QUESTION
  // is pressed, so the heading and the text must outlive it.
  await asker.page.goto(new URL('/app/folders/104101/600001', asker.page.url()).href);
  await asker.page.getByRole('button', { name: 'Use this drill' }).click();
  await new DrillPage(asker.page).menuEntry('Add To Question').click();
  await asker.page.getByRole('button', { name: 'ASK QUESTION' }).click();
  await expect(asker.page.getByText('Your question has beed posted!')).toBeVisible();
  await expect(asker.ask).toHaveCount(0);
  await asker.page.goto(new URL('/app/answers', asker.page.url()).href);
  await asker.page.getByRole('button', { name: TITLE }).first().click();
  await expect(asker.thread.locator('app-featured-drill')).toBeVisible();
  // The question's address is known only after it has been posted. The colleague and staff open
  // the same question through it.
  const address = new URL(asker.page.url()).pathname;

  for (const name of ['seenInteractionToolTip', 'seenUserFeedback'])
    await control('deed', { user: COLLEAGUE, name });
  const colleague = new WritingPage(await openApp(address, { user: COLLEAGUE, width: 1280 }));
  await expect(colleague.thread.locator('app-featured-drill')).toBeVisible();
  await colleague.reply();
  await colleague.answerText.fill(ANSWER);
  await colleague.attachFrom('Browse');
  await expect(colleague.page).toHaveURL(/\/app\/drills\/Hockey$/);
  // Without exact, the name would match any button that contains "answer" in any case. A locator
  // looks up its element at each use, so this one also serves after the later reloads.
  const wayBack = colleague.page.getByRole('button', { name: 'ANSWER', exact: true });
  await expect(wayBack).toBeVisible();
  await colleague.page.goto(new URL(FIRST_DRILL, colleague.page.url()).href);
  // A related drill opens in a dialog, which must not cover the answer later.
  const related = colleague.page.locator('app-drills-related button').first();
  await related.click();
  const dialog = colleague.page.locator('ion-modal');
  await dialog.getByRole('button', { name: 'Use this drill' }).click();
  await new DrillPage(colleague.page).menuEntry('Add To Answer').click();
  // The text was typed before Browse. It must still be there after the visit to the drills, a page
  // load and a dialog.
  await expect(colleague.answerText).toHaveText(ANSWER);
  await expect(colleague.editor.locator('app-attached-item')).toBeVisible();
  await colleague.post();
  await expect(colleague.message(ANSWER).locator('app-featured-drill')).toBeVisible();
  await expect(colleague.editor).toHaveCount(0);

  // The asker's page was loaded before the answer existed, so it has to fetch the question again.
  await asker.page.reload();
  await asker.comment(ANSWER, 'Who calls it?');
  await expect(asker.message('Who calls it?')).toBeVisible();
  await asker.thread.getByRole('button', { name: 'Top answer' }).click();
  await asker.page.getByRole('button', { name: '4 stars' }).click();
  await asker.page.getByRole('button', { name: 'Confirm' }).click();
  // The rating is now an image with this name. The button pressed in the dialog had the same name
  // but another role, so it can't satisfy this check.
  await expect(asker.thread.getByRole('img', { name: '4 stars' })).toBeVisible();
  await asker.choose(/^Options for the answer/, /^Report/);
  await asker.page.getByText('Inappropriate').click();
  await asker.page.getByRole('button', { name: /^(Send|Report|Submit)/ }).click();
  await asker.page.getByRole('button', { name: 'Ok' }).click();
  await expect(asker.message(ANSWER)).toContainText('This comment has been reported');

  const staff = new WritingPage(await openApp(address, { user: STAFF, width: 1280 }));
  await staff.choose(/^Options for the answer/, 'Clear Flags');
  await expect(staff.message(ANSWER)).not.toContainText('This comment has been reported');
  await staff.choose(/^Options (for|of) the question/, 'Change Sport / Category');
  await staff.page
    .getByLabel('Sport and category', { exact: true })
    .selectOption({ label: 'Hockey : : Rules' });
  await staff.page.getByRole('button', { name: 'Save Changes' }).click();
  await expect(staff.page.getByText('All good, saved!!')).toBeVisible();
  // The dialog is still there after the message that all is saved. It has to be closed before the
  // options of the question can be reached.
  await staff.page.getByRole('button', { name: 'Cancel' }).click();
  await staff.choose(/^Options (for|of) the question/, 'Edit');
  await staff.page.getByLabel('Text as HTML').fill('<p>It is 40 metres wide.</p>');
  await staff.page.getByRole('button', { name: 'Toggle HTML' }).click();
  await staff.page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(staff.thread).toContainText('It is 40 metres wide.');
  await staff.choose(/^Options for the answer/, 'Delete Answer');
  await staff.page.getByRole('button', { name: 'Delete', exact: true }).click();
  await staff.page.getByRole('button', { name: 'Ok', exact: true }).click();
  await expect(staff.message(ANSWER)).toHaveCount(0);
  // Deleting the answer must leave the question, including the text that staff have just edited.
  await expect(staff.thread).toContainText('It is 40 metres wide.');
  // The second answer is begun while the question still exists. Only then do staff delete it, so
  // the colleague's page learns of the deletion when it posts.
  await colleague.reply();
  await colleague.answerText.fill('And the goalkeeper calls it.');
  await staff.choose(/^Options (for|of) the question/, 'Delete Question');
  await staff.page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(staff.page.getByText('DELETED')).toBeVisible();
  await colleague.post();
  await expect(colleague.page.getByRole('alertdialog')).toContainText('This question was deleted');
  await colleague.page.getByRole('button', { name: 'OK' }).click();
  // Fires the event that a browser sends when a tab is hidden or shown, without switching tabs.
  // The page is then expected to mark the question as deleted, and the unsent text must stay in
  // the editor.
  await colleague.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(colleague.thread.getByText('DELETED')).toBeVisible();
  await expect(colleague.answerText).toHaveText('And the goalkeeper calls it.');
  await colleague.attachFrom('Folders');
  await expect(colleague.page).toHaveURL(/folders/);
  await colleague.page.reload();
  // The reload leaves the unsent answer and its way back in place. As the question is gone, the
  // way back leads to a choice to discard the text, and from there to the list.
  await wayBack.click();
  await colleague.page.getByRole('button', { name: 'Discard' }).click();
  await expect(colleague.page).toHaveURL(/\/app\/answers$/);
  // Discarding must also remove what was stored. If only the page's memory were cleared, the
  // button would come back after this reload.
  await colleague.page.reload();
  // The button would appear after the rest of the page.
  await colleague.page.waitForLoadState('networkidle');
  await expect(wayBack).toHaveCount(0);
  expectedErrors();
});

test('a failed post, a reload or a visit to another page loses no text, and a retry posts nothing twice', async ({
  openApp,
  control,
  requests,
  expectedErrors,
}) => {
  const writer = new WritingPage(await openApp(THREAD));
  const { page, thread } = writer;
  await writer.reply();
  await writer.answerText.fill(ANSWER);
  // Prepared directly before the post, so that the answer's request meets the status 500. The
  // dialog that follows must leave the editor open with its text.
  await control('next', { action: 'drills/AnswerQuestion.do', status: 500 });
  await writer.post();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect(writer.answerText).toHaveText(ANSWER);

  await page.reload();
  await writer.reply();
  await expect(writer.answerText).toHaveText(ANSWER);
  // Closing the editor doesn't discard the answer. It is opened again below and posted without
  // typing, and the posted message must still hold the same words.
  await thread.getByRole('button', { name: 'Close the answer' }).click();
  const box = thread.getByRole('textbox', { name: 'Your comment' }).first();
  await box.fill('Half a comment');
  await page.goto(new URL('/app/folders', page.url()).href);
  await page.goBack();
  // The comment box is a form field and is read with toHaveValue. The answer's words are the
  // content of an element, hence toHaveText there.
  await expect(box).toHaveValue('Half a comment');

  // The server saves the answer, but its reply is lost.
  await writer.reply();
  // Set up only now, so that the earlier post still got its error reply and only the coming one
  // loses its reply.
  await dropReplies(page, '**/AnswerQuestion.do*');
  await writer.post();
  await expect(page.getByText('Your answer has been posted!')).toBeVisible();
  await expect(writer.message(ANSWER)).toHaveCount(1);
  // One visible answer doesn't show how often the page has sent it. The list of requests is
  // therefore checked too, and must hold exactly two whose address contains AnswerQuestion.
  const posts = (await requests()).filter(({ address }) => address.includes('AnswerQuestion'));
  expect(posts).toHaveLength(2);
  expectedErrors();
});

test('a reply that is accepted late leaves the next one open, with its text', async ({
  openApp,
}) => {
  const { page, thread } = new WritingPage(await openApp(THREAD));
  const comment = (text: string) => thread.locator('article', { hasText: text }).first();
  for (const text of ['First comment', 'Second comment']) {
    await thread.getByRole('textbox', { name: 'Your comment' }).first().fill(text);
    await thread.getByRole('button', { name: 'Post the comment' }).first().click();
    // Both comments go through the same box, so the first must have appeared before the second is
    // typed.
    await comment(text).waitFor();
  }
  let accept = () => {};
  // The function given to a Promise runs at once, so accept already resolves the promise when the
  // route is set up. The empty function above only gives the variable a value to start with.
  const accepted = new Promise<void>((resolve) => (accept = resolve));
  await page.route('**/ReplyToForumMessageComment.do*', async (route) => {
    await accepted;
    await route.continue();
  });
  await comment('First').getByRole('button', { name: 'Reply' }).click();
  // The keyboard types into whatever has the focus. This works only if pressing Reply has moved
  // the focus into the new box.
  await page.keyboard.type('Sent in a hurry');
  await comment('First').getByRole('button', { name: 'Post the reply' }).click();
  await comment('Second').getByRole('button', { name: 'Reply' }).click();
  await page.keyboard.type('Half a ');
  accept();
  await expect(comment('First')).toContainText('Sent in a hurry');
  // The first reply is accepted between the two halves of this text. "Half a " and "reply" add up
  // to "Half a reply" only if the second box kept both its text and the focus.
  await page.keyboard.type('reply');
  await expect(comment('Second').getByRole('textbox')).toHaveValue('Half a reply');
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});

test('a screen reader says that an answer is too short when the user pauses, not at each letter', async ({
  openApp,
}) => {
  const writer = new WritingPage(await openApp(THREAD));
  await writer.reply();
  await writer.answerText.pressSequentially('Gate', { delay: 200 });
  const told = writer.page
    .locator('body > [aria-live="polite"]')
    .filter({ hasText: 'Answer must be longer than 10 characters, currently 4 Characters' });
  // count() looks once and doesn't wait, so it shows that nothing was announced right after the
  // fourth letter. The next line does wait, and passes when the announcement follows the pause.
  expect(await told.count()).toBe(0);
  await expect(told).toHaveCount(1);
});

test('a question keeps its text after a tap outside the dialog and after a lost session', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const writer = new WritingPage(await openApp('/app/answers', { width: 1280 }));
  const { page, ask } = writer;
  const open = () => page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await open();
  await writer.writeQuestion(TITLE, 'Who goes, who stays?');
  // A click goes to the middle by default, where the dialog covers the backdrop. A point 5 px from
  // the left edge lies beside the dialog.
  await page.locator('ion-modal ion-backdrop').click({ position: { x: 5, y: 400 } });
  await expect(ask).toHaveCount(0);
  await open();
  await expect(ask.getByRole('textbox', { name: 'Heading' })).toHaveValue(TITLE);

  // Replaces only the next reply. The first press therefore fails, and the second reaches the
  // server with the text that the dialog has kept.
  await control('next', { action: 'drills/AskQuestion.do', body: 'no role' });
  const send = page.getByRole('button', { name: 'ASK QUESTION' });
  await send.click();
  await expect(page.getByText('Error saving question!')).toBeVisible();
  await expect(ask.getByRole('textbox', { name: 'Heading' })).toHaveValue(TITLE);
  await send.click();
  await expect(page.getByText('Your question has beed posted!')).toBeVisible();
  // A count of one shows that the failed attempt didn't leave a second question behind.
  await expect(page.getByRole('button', { name: TITLE })).toHaveCount(1);
  expectedErrors();
});

test('a question typed on the page of a drill gets every letter, and a saved draft stays', async ({
  openApp,
}) => {
  const writer = new WritingPage(await openApp('/app/answers'));
  const { page, ask } = writer;
  const heading = ask.getByRole('textbox', { name: 'Heading' });
  await page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await writer.writeQuestion(TITLE, 'Who goes, who stays?');
  await ask.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await page.goto(new URL(FIRST_DRILL, page.url()).href);
  await page.getByRole('textbox', { name: 'Your question' }).click();
  // The dialog opens while the letters are still coming: 33 characters at 70 ms take about 2.3
  // seconds. A letter lost as the focus moves to the dialog would be missing from the heading.
  await page.keyboard.type('Is this drill suitable for girls?', { delay: 70 });
  await expect(heading).toHaveValue('Is this drill suitable for girls?');
  const question = ask.getByRole('textbox', { name: 'Question', exact: true });
  // The draft saved on the other page has a text. It must not slip into this new question.
  await expect(question).toHaveValue('');
  await question.fill('They are eleven.');
  await page.keyboard.press('Escape');
  await expect(ask).toHaveCount(0);
  // The next letter continues the question.
  await page.getByRole('textbox', { name: 'Your question' }).press('End');
  await page.keyboard.type('!');
  await expect(heading).toHaveValue('Is this drill suitable for girls?!');
  await expect(question).toHaveValue('They are eleven.');
  await ask.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await page.getByRole('button', { name: 'QUESTION', exact: true }).click();
  // "No" dropped the question typed on the drill's page. The draft kept earlier with "Yes" must be
  // untouched by that and come back now.
  await expect(heading).toHaveValue(TITLE);
});

test('a picture that is still being uploaded is attached to the question that the user is writing', async ({
  openApp,
}) => {
  const writer = new WritingPage(await openApp('/app/answers', { width: 1280 }));
  const { page, ask } = writer;
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => (release = resolve));
  // Holds the upload before it reaches the storage, so it is certain to be unfinished while the
  // user changes to another question.
  await page.route('**/storage/kestrova-uploads/**', (route) =>
    isReleased.then(() => route.continue()),
  );
  await page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await writer.attachFrom('Upload');
  await page.getByLabel('Files', { exact: true }).setInputFiles(PICTURE);
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  // The user begins another question meanwhile.
  await ask.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await writer.writeQuestion(TITLE, 'Who goes, who stays?');
  await writer.attachFrom('Upload');
  await expect(page.locator('app-file-selector')).toContainText('netball-shot');
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  // By now the first question is dropped and the second one is written. The picture may only
  // arrive here, or the test would not cover a change of question during an upload.
  release();
  await expect(ask.locator('app-attached-item')).toContainText('netball-shot');
  await page.getByRole('button', { name: 'ASK QUESTION' }).click();
  await page.getByRole('button', { name: TITLE }).first().click();
  await expect(writer.thread.locator('app-featured-drill')).toContainText('netball-shot');
});

test('an attachment stays while the user answers another question, and one press removes it', async ({
  openApp,
}) => {
  const writer = new WritingPage(await openApp(THREAD, { width: 1280 }));
  const { editor, page, thread } = writer;
  await writer.reply();
  await writer.attachFrom('Upload');
  await page.getByLabel('Files', { exact: true }).setInputFiles(PICTURE);
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  // There is deliberately no wait between Upload and Close. The attachment must turn up even
  // though the editor was closed straight after the press.
  await thread.getByRole('button', { name: 'Close the answer' }).click();
  await writer.reply();
  await expect(editor.locator('app-attached-item')).toContainText('netball-shot');
  await thread.getByRole('button', { name: 'Close the answer' }).click();
  await page.goto(new URL('/app/folders', page.url()).href);
  // A count of zero passes on the first look that finds nothing. The page must therefore have
  // finished loading before the button's absence means anything.
  await page.waitForLoadState('networkidle');
  await expect(page.getByRole('button', { name: 'ANSWER', exact: true })).toHaveCount(0);
  await page.goto(new URL(THREAD, page.url()).href);
  await writer.reply();
  await expect(editor.locator('app-attached-item')).toContainText('netball-shot');
  await page.goto(new URL('/app/answers/open/52005', page.url()).href);
  await writer.reply();
  await writer.answerText.fill('Start with small goals.');
  await writer.post();
  await expect(writer.message('Start with small goals.')).toBeVisible();
  await page.goto(new URL(THREAD, page.url()).href);
  // No reply() comes before this check. The editor was left open when the user went to the other
  // question, so it must open by itself, still with its attachment.
  await expect(editor.locator('app-attached-item')).toContainText('netball-shot');
  await writer.answerText.fill(ANSWER);
  await expect(page.getByRole('button', { name: 'ANSWER', exact: true })).toHaveCount(0);
  await editor.getByRole('button', { name: 'Remove the attachment' }).click();
  await expect(editor.locator('app-attached-item')).toHaveCount(0);
  // Removing the attachment must hand the focus to the text, so that a keyboard user can go on
  // writing.
  await expect(writer.answerText).toBeFocused();
  await thread.getByRole('button', { name: 'Close the answer' }).click();
  await expect(editor).toHaveCount(0);
});

test('staff edit an answer, and its linked drill and plan stay', async ({ openApp }) => {
  const page = await openApp('/app/answers/open/52006', { user: STAFF, width: 1280 });
  const staff = new WritingPage(page);
  const grace = staff.thread.locator('ol app-thread-answer', { hasText: 'Grace Adeyemi' });
  await staff.choose('Options for the answer of Grace Adeyemi', 'Edit');
  // Editing begins with the HTML view. This press switches to the formatted text, which the next
  // steps need for the caret and the selection.
  await grace.getByRole('button', { name: 'Toggle HTML' }).click();
  const text = grace.getByRole('textbox', { name: 'Text', exact: true });
  await text.press('End');
  await text.pressSequentially(' Corrected.');
  // The selected words stay selected, and further letters choose other colours.
  await text.press('ControlOrMeta+A');
  await grace.getByLabel('Text colour').press('g');
  // Goes to whatever has the focus, which must still be the list of colours. Had the focus jumped
  // back to the text, this letter would replace the selected words, and "Corrected." would be
  // gone.
  await page.keyboard.type('r');
  expect(await page.evaluate(() => String(getSelection()))).toContain('Corrected.');
  // The unsaved text is still there after leaving the question.
  await page
    .getByRole('button', { name: /^Close$/ })
    .first()
    .click();
  await page.goto(new URL('/app/answers/open/52006', page.url()).href);
  await staff.choose('Options for the answer of Grace Adeyemi', 'Edit');
  await expect(grace.getByLabel('Text as HTML')).toHaveValue(/Corrected\./);
  await grace.getByRole('button', { name: 'Save' }).click();
  // The first pass checks the page as saving left it. The reload at its end makes the second pass
  // check what the server has stored.
  for (const check of ['at once', 'after a reload']) {
    await test.step(check, async () => {
      await expect(grace.locator('app-message-body .words')).toContainText('Corrected.');
      await expect(grace.locator('app-featured-drill')).toContainText('Gates Race');
      await expect(grace.locator('app-featured-session')).toBeVisible();
    });
    await page.reload();
  }
});

test('a coach attaches a plan from the folders to a question, and opens it there', async ({
  openApp,
}) => {
  const writer = new WritingPage(await openApp('/app/answers'));
  const { page } = writer;
  await page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await writer.writeQuestion(TITLE, 'Is this too much for one evening?');
  await writer.attachFrom('Folders');
  await page.getByPlaceholder('Search this folder').fill('cup match');
  await page.locator('app-folder-card', { hasText: 'Before the cup match' }).click();
  await page.getByRole('button', { name: 'Add to Question' }).click();
  await page.getByRole('button', { name: 'ASK QUESTION' }).click();
  await expect(writer.ask).toHaveCount(0);
  // Loads the list anew, so the plan seen below comes from the posted question and not from the
  // dialog's draft.
  await page.goto(new URL('/app/answers', page.url()).href);
  await page.getByRole('button', { name: TITLE }).first().click();
  await writer.thread.getByRole('button', { name: 'View session' }).click();
  await expect(page.getByText('Take the ball away from pressure').last()).toBeVisible();
});

test('a menu opens in view even if its button has scrolled away', async ({ openApp }) => {
  const writer = new WritingPage(await openApp('/app/answers/open/52005'));
  const answers = writer.thread.locator('ol app-thread-answer');
  // Without an answer on the page, the optional call below would skip the scrolling without an
  // error, and the test would prove nothing.
  await answers.last().waitFor();
  await writer.thread
    .getByRole('button', { name: /^Options (for|of) the question/ })
    .evaluate((button: HTMLElement) => {
      // Click and scroll run in one go inside the page, so nothing can be drawn between them. The
      // button is already away when the menu looks for its place. Pages marked inert lie in the
      // background and are left out.
      button.click();
      [...document.querySelectorAll('app-answers:not([inert]) app-thread-answer')]
        .at(-1)
        ?.scrollIntoView();
    });
  await expect(
    writer.page.locator('app-answers-options').getByRole('button').first(),
  ).toBeInViewport();
});
