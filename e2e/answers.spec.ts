/*
 * Checks how questions and help articles are found, read and closed: from lists, searches, shared
 * links, links in texts and notifications. The recurring concern is that the list, the search, the
 * focus and a half-written reply outlast whatever opens over them. Several tests change
 * server.store directly through threads, notify or sketches, mostly before the page opens, so that
 * the app then loads the prepared data. The page objects wrap one and the same browser page, so a
 * step taken through one changes what the others see.
 */
import { threads } from '../local-server/answers/answers.ts';
import { notify } from '../local-server/notifications/notifications.ts';
import { publishIdOf, sketches } from '../local-server/sketches/sketch.ts';
import { AnswersPage } from './pages/answers.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { expect, test } from './support/test.ts';

/** This account's clipboard is empty. Otherwise it would open beside the page. */
const READER = 'jonas@kestrova.test';
/**
 * The heading as the forum shows it. Strings given to toContainText are compared with their
 * capitals, so these must match.
 */
const PRESS = 'How Do You Teach a Press That Does Not Fall Apart After One Pass?';

for (const width of [390, 1280]) {
  test(`a user finds a question in its list at ${width} px, reads it with its drills and closes it`, async ({
    openApp,
    server,
  }) => {
    const page = await openApp('/app/answers', { width, user: READER });
    const forum = new AnswersPage(page);
    await forum.viewAll('Most Read');
    await forum.open(/How Do You Teach a Press/);
    await expect(forum.heading).toContainText(PRESS);
    const top = forum.thread.locator('app-thread-answer.top');
    await expect(top.locator('app-featured-drill')).toHaveCount(2);
    await expect(top).toContainText('Passes That Beat a Press');
    await expect(top).toContainText('Won the ball six times');
    await expect(top).not.toContainText('Removed by its author');
    // Texts can be selected, also on phones.
    await top.getByText('Won the ball six times').dblclick({ position: { x: 20, y: 10 } });
    // A double click selects a word. If selecting were switched off, the selection would be an
    // empty string, which has no letter to match.
    expect(await page.evaluate(() => String(getSelection()))).toMatch(/\w/);

    // Shared links have this address.
    const path = new URL(page.url()).pathname.replace('/app/', '/drills/');
    // Only the first "/app/" is replaced, so "/app/answers/..." becomes "/drills/answers/...". The
    // server must lead this address to the same question.
    await page.goto(server.origin + path);
    await expect(forum.heading).toContainText(PRESS);
    // The button's name depends on the width: 390 px is below 768 and gives Back, 1280 px gives
    // Close. Other elements with that name may be hidden, so only the visible one is pressed.
    const back = width < 768 ? 'Back' : 'Close';
    await page.getByRole('button', { name: back, exact: true }).locator('visible=true').click();
    await expect(forum.thread).toBeHidden();
    // The question was loaded straight from its address. Closing it must still lead to the list.
    await expect(page).toHaveURL(/\/app\/answers$/);
  });
}

test('a question with a half-written answer stays as it is while a profile is open over it', async ({
  openApp,
}) => {
  const page = await openApp('/app/answers', { width: 1280, user: READER });
  const forum = new AnswersPage(page);
  await forum.viewAll('Most Read');
  await page.getByRole('button', { name: /^Robin Ashdown/ }).click();
  await expect(page.locator('app-settings')).toContainText('Robin Ashdown');
  await page.locator('app-settings').getByRole('button', { name: 'Close' }).click();
  // An open profile is part of the address. Waiting until it has gone keeps the next press from
  // meeting a page that is still changing.
  await expect(page).not.toHaveURL(/\?profile=/);
  await forum.open(/How Do You Teach a Press/);
  // Moves on to the next question, so the reply below is begun on one that was not itself chosen
  // from the list.
  await new ViewerPage(page).next().click();
  await expect(forum.heading).not.toContainText(PRESS);
  const writer = new WritingPage(page);
  await writer.reply();
  await forum.thread.locator('app-community-profile button').first().click();
  await expect(page).toHaveURL(/\?profile=/);
  await page.locator('app-settings').getByRole('button', { name: 'Close' }).click();
  await expect(page).not.toHaveURL(/\?profile=/);
  // The profile must lie over the question. If it took the question's place, the editor would be
  // gone after closing it.
  await expect(writer.answerText).toBeVisible();
});

// A row holds the section that is searched, the section that the result belongs to, the term and
// the expected result. "as const" keeps the type of each position; otherwise all four would be
// typed as string or RegExp, and fill would not accept the term.
for (const [section, other, term, result] of [
  ['answers', 'helpCenter', 'session plan', /Build a Session Plan/],
  ['helpCenter', 'answers', 'winter', /First Session After the Winter Break/],
] as const) {
  test(`a result from the ${other}, and a profile over it, close without ending the search in the ${section}`, async ({
    openApp,
  }) => {
    const page = await openApp(`/app/${section}`, { width: 1280, user: READER });
    const forum = new AnswersPage(page);
    await forum.search.fill(term);
    await forum.search.press('Enter');
    await forum.open(result);
    // The address now names the other section, although the search was made in this one. Closing
    // must find the way back from there.
    await expect(page).toHaveURL(new RegExp(`/app/${other}/`));
    await forum.thread.locator('app-community-profile button').first().click();
    const profile = page.locator('app-settings');
    await expect(profile).toBeVisible();
    await profile.getByRole('button', { name: 'Close' }).click();
    await expect(profile).toHaveCount(0);
    await expect(forum.heading).toContainText(result);
    await forum.thread.getByRole('button', { name: 'Close', exact: true }).click();
    await expect(forum.thread).toHaveCount(0);
    // The dollar sign demands that the address ends with the section, so no question may be left
    // in it.
    await expect(page).toHaveURL(new RegExp(`/app/${section}$`));
    await expect(forum.search).toHaveValue(term);
  });
}

test('a question opened by its notification keeps a half-written reply, and shows what is posted meanwhile', async ({
  openApp,
  server,
}) => {
  const news = { did: 'accepted', contentType: 'ForumMessage', by: [4103], threadId: 52_001 };
  // Must come before the page opens. The notification goes to 4101, the account that openApp uses
  // here when no user is named.
  notify(server.store, 4101, news);
  const page = await openApp('/app/home', { width: 1280 });
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await page.getByRole('button', { name: /^notifications/i }).click();
  await page.locator('app-notification-item').first().click();
  const writer = new WritingPage(page);
  await writer.reply();
  await writer.answerText.fill('Half a reply');
  await writer.thread.locator('app-community-profile button').first().click();
  await expect(page.locator('app-settings')).toBeVisible();
  await page.locator('app-settings').getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('app-settings')).toHaveCount(0);
  await expect(writer.answerText).toHaveText('Half a reply');
  // Leaves the section and returns through the app's own menu. The question must still be open
  // with its unsent text.
  await frame.choose('Home');
  await expect(page).toHaveURL(/home/);
  await frame.choose('Answers');
  await expect(page).toHaveURL(/answers/);
  await expect(writer.answerText).toHaveText('Half a reply');

  const { answers } = threads(server.store).find(({ threadId }) => threadId === news.threadId)!;
  // Adds an answer on the server behind the page's back. It copies the first answer but has its
  // own number, so that the page can tell the two apart.
  answers.push({ ...answers[0], forumMessageId: 9_000_000, message: '<p>Just posted</p>' });
  await frame.openSideMenu();
  // The same notification is tapped again while its question is already open. That must fetch the
  // new answer without replacing the editor or its text.
  await page.locator('app-notification-item').first().click();
  await expect(writer.message('Just posted')).toHaveCount(1);
  await expect(writer.answerText).toHaveText('Half a reply');

  // The server accepts the reply only after Back has closed its editor.
  let accept = () => {};
  const accepted = new Promise<void>((resolve) => (accept = resolve));
  await page.route('**/AnswerQuestion.do*', async (route) => {
    await accepted;
    await route.continue();
  });
  await writer.post();
  // Back is pressed while the post is still held by the route. The editor goes, yet the answer
  // must appear once, and only once, after the server has accepted it.
  await page.goBack();
  await expect(writer.editor).toHaveCount(0);
  accept();
  await expect(writer.message('Half a reply')).toHaveCount(1);
});

for (const section of ['Answers', 'Plans']) {
  test(`a notification read in ${section} leaves the list in Answers as it is`, async ({
    openApp,
    server,
  }) => {
    notify(server.store, 4101, {
      did: 'posted',
      contentType: 'Thread',
      by: [4103],
      threadId: 52_005,
    });
    const page = await openApp('/app/answers', { width: 1280 });
    const forum = new AnswersPage(page);
    const frame = new FramePage(page);
    await forum.viewAll('Most Read');
    // Covers two ways to arrive. In Answers another question is open and gets replaced, while in
    // Plans the whole section changes. In both cases the list called Most Read was open before.
    if (section === 'Answers') {
      await forum.open(/Coordination Ladder/);
      await expect(forum.heading).toContainText('Coordination Ladder');
    } else {
      await frame.choose(section);
      await expect(page).toHaveURL(/\/plans$/);
    }
    await frame.openSideMenu();
    await page.getByRole('button', { name: /^notifications/i }).click();
    const news = page.locator('app-notification-item', { hasText: /How do you teach a press/i });
    await news.first().click();
    await expect(forum.heading).toContainText(PRESS);
    await expect(page.getByRole('heading', { name: 'Most Read' })).toBeVisible();
    // This button belongs to the page where the lists are chosen. Finding it would mean that the
    // notification had closed the list.
    await expect(page.getByRole('button', { name: 'View All: Newest' })).toHaveCount(0);
  });
}

test('links in answers open their targets, and scripts in a text never run', async ({
  openApp,
  expectedErrors,
  server,
}) => {
  // The text is changed in the store before the page asks for it. It contains three ways to run a
  // script: a script element, an error handler on an image and a link with a javascript address.
  // The plain words at its start show whether the rest of the text survives the cleaning.
  const ladders = threads(server.store).find(({ threadId }) => threadId === 52_011)!;
  ladders.answers[0].message =
    '<p>With the ball, always.</p><script>document.title = "taken over"</script><img src="/missing.png" onerror="document.title = \'taken over\'"><a href="javascript:document.title=\'taken over\'">More about ladders</a>';
  const page = await openApp('/app/answers/open/52006', { width: 1280 });
  const forum = new AnswersPage(page);
  const grace = forum.answerBy('Grace Adeyemi');
  await expect(grace.locator('app-featured-drill')).toContainText('Gates Race');
  await expect(grace.locator('app-featured-session')).toContainText('Half-Term Rust');
  await expect(grace.locator('app-display-practice').first()).toBeVisible();
  // The drill and the plan are shown as cards, and the words themselves hold no link.
  await expect(grace.locator('.words a')).toHaveCount(0);
  const outside = forum.answerBy('Jonas Weir').locator('.words a');
  await expect(outside).toHaveAttribute('target', '_system');

  await page.goto(new URL('/app/answers/open/52007', page.url()).href);
  await forum.answers.getByRole('link', { name: 'in this question' }).click();
  await expect(forum.heading).toContainText(PRESS);

  await page.goto(new URL('/app/answers/open/52011', page.url()).href);
  const hostile = forum.answerBy('Leo Marchetti');
  // Wait for the harmless words first. The count of zero below would also pass on a page that
  // shows no answer yet.
  await expect(hostile).toContainText('With the ball, always.');
  // Look for the scripts themselves, because the server's policy would block them, too.
  await expect(hostile.locator('script, [onerror], [href^="javascript"]')).toHaveCount(0);
  // Browsers also report what they block while a text is being cleaned.
  expectedErrors();
});

test("the coach's sport stays selected while help articles are open", async ({ openApp }) => {
  const page = await openApp('/app/answers', { width: 1280 });
  const forum = new AnswersPage(page);
  await expect(forum.cards.first()).toBeVisible();
  await new FramePage(page).openSideMenu();
  await page.getByRole('link', { name: 'Help Center' }).click();
  await expect(forum.row('Plans and folders')).toBeVisible();
  await forum.open(/Build a Session Plan/);
  await forum.thread.getByRole('button', { name: 'Play the video' }).click();
  const video = forum.thread.frameLocator('app-help-video iframe').locator('video');
  // The property is read from the video element inside the frame, and the check repeats until
  // playback has begun. One press must be enough to start it.
  await expect(video).toHaveJSProperty('paused', false);
  await page.getByRole('button', { name: 'Close', exact: true }).locator('visible=true').click();
  await forum.open(/Share a Folder/);
  await expect(forum.heading).toContainText('How Do I Share a Folder');
  await new ViewerPage(page).next().click();
  await expect(forum.heading).not.toContainText('How Do I Share a Folder');
  await forum.open(/Share a Folder/);
  await expect(forum.heading).toContainText('How Do I Share a Folder');
  await forum.thread.getByRole('link', { name: 'how to invite somebody' }).click();
  await expect(forum.heading).toContainText('How Do I Invite Somebody');

  // After a reload the article can come only from the address. The coach's sport must be back as
  // well, although help articles were the last thing open.
  await page.reload();
  await expect(forum.heading).toContainText('How Do I Invite Somebody');
  await expect(page.getByRole('button', { name: 'Hockey' })).toBeVisible();
  await page.getByRole('button', { name: 'Answers', exact: true }).click();
  // The help centre has such a list, too, and is still sliding away.
  await expect(forum.home).toHaveCount(1);
  await expect(forum.row('Newest')).toContainText('Which Defending Technique');
});

test("posting a comment doesn't scroll the page, even among hundreds of answers", async ({
  openApp,
  server,
}) => {
  const [thread] = threads(server.store);
  const [sample] = thread.answers;
  // The answers are copies of one sample with numbers from 9000000 to 9000299. Each gets its own
  // empty list of comments; a list shared through the spread would show a new comment under every
  // answer.
  thread.answers = Array.from({ length: 300 }, (_, index) => ({
    ...sample,
    forumMessageId: 9_000_000 + index,
    message: `<p>Answer ${index}</p>`,
    comments: [],
  }));
  const page = await openApp(`/app/answers/open/${thread.threadId}`);
  const forum = new AnswersPage(page);
  await expect(forum.answers.first()).toBeVisible();
  // Only a few of the 300 answers are in the page at first. This confirms that the test runs with
  // a partly drawn list, where a redraw could move the page.
  expect(await forum.answers.count()).toBeLessThan(20);
  const answer = forum.answers.filter({ hasText: 'Answer 9' });
  // Number 9000009 is the answer with index 9, whose text is "Answer 9".
  await forum.thread.locator('[data-message="9000009"]').scrollIntoViewIfNeeded();
  const top = () => answer.evaluate((element) => Math.round(element.getBoundingClientRect().top));
  await answer.getByLabel('Your comment').fill('Half & half');
  // Measured after the text is filled in, so that only the posting lies between the two
  // measurements. Whole pixels are compared, because top() rounds.
  const before = await top();
  await answer.getByRole('button', { name: 'Post the comment' }).click();
  // top() reads the position once without waiting, so the comment must have appeared before the
  // second measurement. The ampersand must also be shown as it was typed.
  await expect(answer.locator('article')).toContainText('Half & half');
  expect(await top()).toBe(before);
});

test('a coach opens a new answer from its notification and marks it as the top answer', async ({
  openApp,
}) => {
  const colleague = await openApp('/app/answers', { user: READER });
  const reader = new AnswersPage(colleague);
  await reader.open(/Ninety Minutes/);
  await reader.thread.getByRole('button', { name: 'Reply', exact: true }).click();
  await reader.thread
    .getByRole('textbox', { name: 'Your answer' })
    .fill('Split the time, not the pitch.');
  await reader.thread.getByRole('button', { name: 'Post the answer' }).click();
  // The answer must have been accepted before the coach's page opens, because its notification is
  // looked for there.
  await expect(reader.answers).toContainText('Split the time');

  const page = await openApp('/app/home', { width: 1280 });
  const forum = new AnswersPage(page);
  await new FramePage(page).openSideMenu();
  await page.getByRole('button', { name: /notifications/i }).click();
  // A string given to hasText ignores capitals, so the notification may write the title
  // differently from the question's heading.
  await page.locator('app-notification-item', { hasText: 'Ninety minutes' }).click();
  // It isn't enough that the answer is loaded. The page must have scrolled to it.
  await expect(forum.answers.filter({ hasText: 'Split the time' })).toBeInViewport();
  await forum.thread.getByRole('button', { name: 'Top answer' }).click();
  const dialog = page.locator('ion-modal');
  await dialog.getByRole('button', { name: /5/ }).click();
  await dialog.getByRole('button', { name: 'Confirm' }).click();
  await expect(forum.thread.getByRole('heading', { name: 'Top Answer' })).toBeVisible();
});

test('a notification leads to the question of another sport', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  const [staff, shooters] = [4104, 52_100];
  const news = { did: 'responded', contentType: 'Thread', by: [4113], threadId: shooters };
  notify(server.store, staff, news);
  const drawing = sketches(server.store).find(({ title }) => title === 'Pass and press')!;
  const page = await openApp('/app/home', { user: 'staff@kestrova.test', width: 1280 });
  const forum = new AnswersPage(page);
  const tapNews = async () => {
    await new FramePage(page).openSideMenu();
    await page.getByRole('button', { name: /^notifications/i }).click();
    await page.locator('app-notification-item', { hasText: 'Footwork for shooters' }).click();
  };
  // Both addresses open something of Hockey, one a plan and the other a shared drawing. The
  // question belongs to another sport, so the tap has to change it from either starting point.
  for (const address of [
    '/app/plans/Hockey/sessionPlans/treasure-for-under-tens-100111.jsp',
    `/app/community/Hockey/${publishIdOf(drawing)}`,
  ]) {
    await page.goto(server.origin + address);
    // Makes sure that the page really stands on Hockey. Otherwise the notification might open its
    // question without any change of sport.
    await expect(page.getByRole('button', { name: 'Change sport: Hockey' })).toBeVisible();
    await expect(new ViewerPage(page).shown()).toBeVisible();
    await tapNews();
    await expect(forum.heading).toContainText('Footwork for Shooters');
  }
  expectedErrors();
});

test("a question opened by keyboard gets the focus, and Back returns it to the question's card", async ({
  openApp,
}) => {
  const page = await openApp('/app/answers', { width: 1280 });
  const forum = new AnswersPage(page);
  const card = page.getByRole('button', { name: /Under-12s/ }).first();
  // Focus and Enter stand for a user without a mouse, and the card is what must get the focus back
  // at the end.
  await card.focus();
  await page.keyboard.press('Enter');
  await expect(forum.heading).toContainText('Under-12s');
  await expect(forum.heading).toBeFocused();
  const reply = forum.thread.getByRole('button', { name: 'Reply', exact: true });
  await reply.focus();
  await page.keyboard.press('Enter');
  await expect(forum.thread.getByRole('textbox', { name: 'Your answer' })).toBeFocused();
  // Back undoes one step at a time. The first press closes the editor and returns the focus to
  // Reply, the second closes the question and returns it to the card.
  await page.goBack();
  await expect(reply).toBeFocused();
  await page.goBack();
  await expect(card).toBeFocused();
});

test("the forum's search opens the right question, also after a second search", async ({
  openApp,
}) => {
  const page = await openApp('/app/answers', { width: 1280 });
  const forum = new AnswersPage(page);
  await forum.search.fill('winter');
  await forum.search.press('Enter');
  await forum.open(/First Session After the Winter Break/);
  await expect(forum.heading).toContainText('Winter Break');
  // The first result of every search has the same address.
  await forum.search.fill('wet pitch');
  await forum.search.press('Enter');
  await forum.open(/Dribbling Games/);
  await expect(forum.heading).toContainText('Dribbling Games');
  // A search at the top leaves the forum's results as they are.
  const frame = new FramePage(page);
  await frame.searchBox().fill('corner');
  await frame.searchBox().press('Enter');
  await expect(page).toHaveURL(/\/search\/corner/);
  await frame.choose('Answers');
  // The question opened from the forum's second search is still there, although the other search
  // has led to a page of its own.
  await expect(forum.heading).toContainText('Dribbling Games');
  await forum.open(/Dribbling Games/);
  await expect(page).toHaveURL(/dribbling-games/);
  // The address must be enough to find the question again, because the reload drops the search
  // results from memory.
  await page.reload();
  await expect(forum.heading).toContainText('Dribbling Games');
});

test("the forum shows the coach's sport even when it opens without tabs and menus", async ({
  openApp,
}) => {
  // This address leads to the forum without the tabs and menus around it. The cards must still be
  // those of the coach's sport.
  const answers = new AnswersPage(await openApp('/answer', { width: 1280 }));
  await expect(answers.cards.first()).toContainText('Hockey');
});
