/*
 * Tests the assistant's chat through the browser and compares what the page shows with what the
 * local server has stored. A test opens the app, asks through an AssistantPage and waits for the
 * reply in the page. Many then read the conversations straight from server.store, an object the
 * test shares with the running server and in one case even empties. That direct look is not
 * retried, so it has to come after an expectation that waits. The replies depend on the wording of
 * the questions, so a question can't be reworded without checking what is expected after it.
 */
import type { Page, Route } from '@playwright/test';
import { assistantThreads } from '../local-server/assistant/thread.ts';
import { plans } from '../local-server/planner/plan-store.ts';
import { AssistantPage } from './pages/assistant.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { expect, test } from './support/test.ts';

/** With reduced motion, an answer appears at once instead of letter by letter. */
const AT_ONCE = { width: 1280, reducedMotion: true };

/** Returns the sport and the user's questions of each conversation. */
const asked = (store: Parameters<typeof assistantThreads>[0]) =>
  assistantThreads(store).map(({ messages, sport }) => [
    sport,
    ...messages.filter(({ role }) => role === 'user').map(({ content }) => content[0].text.value),
  ]);

/** Holds back the reply to the next question until the returned function is called. */
async function holdReply(page: Page): Promise<() => void> {
  // The Promise constructor runs its callback at once, so this empty function has already been
  // replaced by the real resolve when release is returned.
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  const hold = async (route: Route) => {
    // The question goes to the server without delay and is stored there; what waits is the answer.
    // Waiting before the fetch would test a late question instead.
    const response = await route.fetch();
    await released;
    // The page that has asked may be gone.
    await route.fulfill({ response }).catch(() => undefined);
  };
  // With times set to 1, the hold is used up by the next matching request, and later questions are
  // answered normally. Await holdReply before asking, or the request may slip past.
  await page.route(/\/assistant\//, hold, { times: 1 });
  return release;
}

// The two widths lie on either side of the 1200 px limit used below, so the run at 1280 px asks
// one question more than the run at 390 px.
for (const width of [390, 1280]) {
  test(`the assistant finds drills that open over the chat at ${width} px, and a reload keeps the conversation`, async ({
    openApp,
    server,
    expectedErrors,
  }) => {
    const page = await openApp('/app/home', { width, menu: true });
    const bot = new AssistantPage(page);
    const headers: Record<string, string>[] = [];
    // Registered before the chat opens, so that its first request is recorded too. allHeaders()
    // includes cookies, which the plain headers() leaves out; without it, the cookie check at the
    // end would prove nothing.
    page.on('request', async (request) => {
      if (request.url().includes('/assistant/')) headers.push(await request.allHeaders());
    });
    await bot.open();
    await expect(bot.replies).toContainText("Hi Robin, I'm Hockey Bot");
    await bot.ask('Some passing drills, please');
    await expect(bot.lastReply).toContainText('This is the best of what I found');
    const cards = bot.cardsOf(bot.lastReply);
    await expect(cards).toHaveCount(3);

    // Counting starts at 0, so this is the second link. A viewer that merely opened at its first
    // result would not necessarily show this drill's heading in the viewport.
    const link = bot.lastReply.locator('a').nth(1);
    const title = await link.textContent();
    await link.click();
    const viewer = page.locator('ion-modal.relatedModal');
    await expect(viewer).toContainText('ASSISTANT RESULTS');
    await expect(viewer.getByRole('heading', { name: title! }).first()).toBeInViewport();
    // On wide screens the chat stays usable while a drill is open.
    const followUp = width > 1200 ? ['What comes next?'] : [];
    for (const question of followUp) {
      // Real key presses go to whatever has the focus. If the open drill took the focus back from
      // the chat, the question would not arrive in the box, which filling the field directly would
      // not reveal.
      await bot.box.click();
      await page.keyboard.type(question, { delay: 30 });
      await bot.send();
      await expect(bot.lastReply).toContainText("I can't answer that, Robin");
    }
    await viewer.getByRole('button', { name: 'Close' }).first().click();
    await expect(viewer).toHaveCount(0);

    // The copy for screen readers is gone once they have read it out.
    await expect(bot.chat.getByText(/This is the best of what I found/)).toHaveCount(1);
    await page.reload();
    await bot.open();
    // An array demands exactly these questions in this order, so a question shown twice after the
    // reload fails here as well.
    await expect(bot.questions).toHaveText(['Some passing drills, please', ...followUp]);
    await expect(bot.lastReply).toContainText('Hi Robin, what are you coaching this week?');
    await bot.ask('And how do I begin?');
    await expect(bot.lastReply).toContainText("I can't answer that, Robin");
    // A single row means that the question after the reload joined the old conversation. At 1280
    // px it holds the sport and three questions, at 390 px the sport and two.
    expect(asked(server.store)).toEqual([
      ['hockey', 'Some passing drills, please', ...followUp, 'And how do I begin?'],
    ]);
    // Keeps the loop below from passing merely because no requests were recorded.
    expect(headers.length).toBeGreaterThan(3);
    // Takes the cookie out of the headers and turns the others into one string, so that a session
    // id is also found inside another header, such as an address in the referer.
    for (const { cookie, ...others } of headers) {
      expect(cookie).toBeUndefined();
      expect(JSON.stringify(others)).not.toContain('jsessionid');
    }
    // Some drills have no prebuilt list of related items, and requesting it fails.
    expectedErrors();
  });
}

test("after a change of sport, a question goes to the new sport's assistant, even if that loads slowly", async ({
  control,
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', AT_ONCE);
  const bot = new AssistantPage(page);
  await bot.open();
  await bot.ask('How do I begin?');
  await expect(bot.lastReply).toContainText('in the hockey library');
  await bot.close();

  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Netball' }).click();
  await expect(page.locator('app-top-bar')).toContainText('Netball');
  // Ordered once the top bar shows the new sport, so that the 2.5 second delays fall on the
  // requests that follow, while the chat opens and the question is asked.
  await control('next', { action: 'drills/User/GetAttributes.do', delayMs: 2500, times: 3 });
  await bot.open();
  await bot.ask('Who may shoot?');
  await expect(bot.lastReply).toContainText('in the netball library');
  // The comparison heeds case: it looks for the "hockey" of the first answer, which must have left
  // the chat along with the old conversation.
  await expect(bot.chat).not.toContainText('hockey');
  expect(asked(server.store)).toEqual([
    ['hockey', 'How do I begin?'],
    ['netball', 'Who may shoot?'],
  ]);
});

test("a plan of the user's own that the assistant found can be opened and deleted", async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', { menu: true, reducedMotion: true });
  const bot = new AssistantPage(page);
  await bot.open();
  await bot.ask('Answers about passing');
  await bot.chat.getByRole('button', { name: 'plans of yours' }).click();
  const found = page.locator('ion-modal.relatedModal');
  await found.getByRole('button', { name: 'VIEW' }).first().click();
  const plan = page.locator('app-session-mob');
  await expect(plan.getByRole('button', { name: 'Next practice' })).toBeVisible();
  await plan.getByRole('button', { name: 'Close' }).click();
  // The count is taken just before deleting and compared with itself later, so the test doesn't
  // depend on how many plans the server starts with.
  const { length: before } = plans(server.store);
  await found.getByRole('button', { name: 'Plan menu' }).first().click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await page.locator('ion-alert').getByRole('button').last().click();
  // This waits until the list has gone. The next line reads the store once, without retrying, and
  // could otherwise look before the deletion has reached the server.
  await expect(found).toHaveCount(0);
  expect(plans(server.store)).toHaveLength(before - 1);
});

test('made-up links in a reply are marked as bad, and the assistant admits them', async ({
  control,
  openApp,
  server,
  expectedErrors,
}) => {
  const bot = new AssistantPage(await openApp('/app/home', AT_ONCE));
  await bot.open();
  await bot.ask('ten, please');
  await expect(bot.cardsOf(bot.lastReply)).toHaveCount(9);
  // Ten drills were asked for: eight cards show one each, and the ninth stands for the remaining
  // two.
  await expect(bot.cardsOf(bot.lastReply).last()).toHaveText('2 more');

  // Links can't be checked while the server is down, so they aren't called bad.
  await control('next', { action: 'drills/FindDrill.do', status: 500, times: 2 });
  await bot.ask('Just invent something');
  await expect(bot.lastReply).toContainText('These two always work');
  await expect(bot.lastReply.getByText('pending')).toHaveCount(2);
  await bot.ask('Please invent something else');
  // The test never types this question. The app sends it in the user's name after finding links
  // that lead nowhere, so it counts among the user's questions.
  await expect(bot.questions.last()).toContainText('Excuse me, are those links made up?');
  await expect(bot.lastReply).toContainText('You are right, Robin');
  // Counted over the replies in the chat, not just in the last one.
  await expect(bot.replies.getByText(';( bad link')).toHaveCount(4);
  await expect(bot.replies.locator('a', { hasText: 'carousel' })).toHaveCount(0);
  // Flattens the conversations into one list of texts. Exactly one match shows that the app
  // complained once, although several links were bad.
  expect(
    asked(server.store)
      .flat()
      .filter((text) => text.includes('made up')),
  ).toHaveLength(1);
  expectedErrors();
});

test('each question sent from the search box begins a new conversation', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', AT_ONCE);
  const bot = new AssistantPage(page);
  // The chat is not opened first, because asking from the search box has to open it.
  const askFromSearch = async (question: string) => {
    await page.getByRole('searchbox', { name: 'Search', exact: true }).fill(question);
    await page.getByRole('button', { name: 'Ask Hockey Bot' }).click();
  };
  await askFromSearch('long corners');
  await expect(bot.questions).toHaveText(['long corners']);
  await expect(bot.lastReply).toContainText('the best of what I found');
  await bot.ask('And an answer from the forum?');
  await expect(bot.lastReply).toContainText('Have a look at this answer');
  await bot.close();
  await askFromSearch('How do I begin?');
  // The exact list shows that the earlier conversation is no longer displayed, while the store
  // below still has both.
  await expect(bot.questions).toHaveText(['How do I begin?']);
  await expect(bot.lastReply).toContainText("I can't answer that");
  expect(asked(server.store)).toEqual([
    ['hockey', 'long corners', 'And an answer from the forum?'],
    ['hockey', 'How do I begin?'],
  ]);
});

test("a question that the assistant didn't accept is back in the text box", async ({
  openApp,
  server,
  expectedErrors,
}) => {
  const bot = new AssistantPage(await openApp('/app/home', AT_ONCE));
  await bot.open();
  await bot.ask('Please fail');
  await expect(bot.lastReply).toContainText('I have lost my whistle');
  await expect(bot.box).toHaveValue('Please fail');
  await bot.ask('A page, please');
  await expect(bot.lastReply).toContainText('something went wrong');
  await expect(bot.box).toHaveValue('A page, please');

  // The assistant calls a tool that the app doesn't have. Until that call is dropped, it blocks
  // every question.
  await bot.ask('Use two tools');
  await expect(bot.lastReply).toContainText('weather_at');
  await bot.ask('How do I begin?');
  // The unanswered tool call made the assistant refuse this question, so the text has come back.
  // The test then sends it as it stands instead of typing it again.
  await expect(bot.box).toHaveValue('How do I begin?');
  await expect(bot.chat.getByRole('button', { name: 'Send' })).toBeEnabled();
  await bot.send();
  await expect(bot.lastReply).toContainText("I can't answer that");
  // The two failed questions are missing from the store, and the one that was sent twice appears
  // once.
  expect(asked(server.store)).toEqual([['hockey', 'Use two tools', 'How do I begin?']]);
  expectedErrors();
});

test('the chat continues in a new conversation if the server has lost the old one', async ({
  openApp,
  server,
}) => {
  const bot = new AssistantPage(await openApp('/app/home', AT_ONCE));
  // splice(0) empties the server's own array in place. Assigning a new array here would leave the
  // server's conversations untouched.
  const forget = () => assistantThreads(server.store).splice(0);
  await bot.open();
  await bot.ask('How do I begin?');
  await expect(bot.lastReply).toContainText("I can't answer that");
  forget();
  await bot.ask('And then?');
  // The chat still shows both questions, but the new conversation on the server begins with the
  // second.
  await expect(bot.questions).toHaveText(['How do I begin?', 'And then?']);
  await expect(bot.lastReply).toContainText("I can't answer that");
  expect(asked(server.store)).toEqual([['hockey', 'And then?']]);

  // This time the conversation is lost before a reload, so the chat meets the loss while it opens
  // and not while it sends. It should greet the user rather than show the server's error.
  forget();
  await bot.page.reload();
  await bot.open();
  await expect(bot.lastReply).toContainText('what are you coaching this week?');
  await expect(bot.chat).not.toContainText('no conversation');
  await bot.ask('Where were we?');
  await expect(bot.lastReply).toContainText("I can't answer that");
  expect(asked(server.store)).toEqual([['hockey', 'Where were we?']]);
});

test('an answer that arrives after the chat was closed is shown only to the user who asked', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', { menu: true, phone: true, reducedMotion: true });
  const bot = new AssistantPage(page);
  const frame = new FramePage(page);
  await page.getByRole('button', { name: 'Continue' }).click();
  await frame.pressMenu();
  await bot.open();
  const showAnswer = await holdReply(page);
  await bot.ask('How do I begin?');
  await bot.close();
  await frame.pressMenu();
  await bot.open();
  // An empty box shows that closing the chat did not count as a failed question, which would have
  // put the text back.
  await expect(bot.box).toHaveValue('');
  await expect(bot.questions).toHaveText(['How do I begin?']);
  showAnswer();
  await expect(bot.lastReply).toContainText("I can't answer that, Robin");

  // The first hold has been used up by one request, so the second question needs its own.
  const showSecret = await holdReply(page);
  await bot.ask('What is my secret plan?');
  await bot.close();
  await frame.openSideMenu();
  await frame.logOut();
  await page.getByRole('link', { name: 'Log in' }).click();
  await new EntryPage(page).logIn('jonas@kestrova.test', 'practice');
  await bot.open();
  await expect(bot.replies).toContainText("Hi Jonas, I'm Hockey Bot");
  // The first user's answer is released when the second user already has the chat open. The
  // question that follows gives it time to turn up in the wrong place before the last check.
  showSecret();
  await bot.ask('Who am I?');
  await expect(bot.lastReply).toContainText("I can't answer that, Jonas");
  // Polls because the store is filled by requests that the test doesn't wait for. Each user has a
  // separate row.
  await expect
    .poll(() => asked(server.store))
    .toEqual([
      ['hockey', 'How do I begin?', 'What is my secret plan?'],
      ['hockey', 'Who am I?'],
    ]);
  await expect(bot.questions).toHaveText(['Who am I?']);
});

test('two tabs that open the chat at the same time share one conversation', async ({
  openApp,
  server,
}) => {
  const first = new AssistantPage(await openApp('/app/home', AT_ONCE));
  // A page of the same browser context shares cookies and local storage, so both tabs belong to
  // the same signed-in user.
  const other = new AssistantPage(await first.page.context().newPage());
  await other.page.goto(first.page.url());
  // Both chats are opened before either asks. With one loop for both steps, the second tab would
  // open after the first had already asked, and the simultaneous start would go untested.
  for (const tab of [first, other]) {
    await tab.open();
    await expect(tab.replies).toContainText("I'm Hockey Bot");
  }
  for (const tab of [first, other]) {
    await tab.page.bringToFront();
    await tab.ask('How do I begin?');
    await expect(tab.lastReply).toContainText("I can't answer that");
  }
  expect(asked(server.store)).toEqual([['hockey', 'How do I begin?', 'How do I begin?']]);
});

test("the assistant's introduction returns after a week, and can be closed or open the chat", async ({
  control,
  openApp,
}) => {
  // Eight days is just past the week after which the introduction returns. The attribute is set
  // before the app opens, so that the app finds it when it loads.
  const order = { user: 'coach@kestrova.test', name: 'botHockeyIntroWatched', daysAgo: 8 };
  await control('attribute', order);
  const page = await openApp('/app/home', { width: 1280 });
  const intro = page.locator('app-bot-intro');
  await expect(intro).toBeVisible();
  // The list of recent plans may open for a moment at the same time.
  await page.locator('ion-popover.glimpse').evaluate(async (element) => {
    // present and dismiss are methods of Ionic's popover element that the general element type
    // doesn't know, hence the cast. Awaiting both makes sure that the popover has closed again
    // before the test goes on.
    const list = element as unknown as Record<'present' | 'dismiss', () => Promise<unknown>>;
    await list.present();
    await list.dismiss();
  });
  await expect(intro).toContainText('Ask me anything about hockey');
  await intro.getByRole('button', { name: 'Close' }).click();
  await expect(intro).toHaveCount(0);
  // Closing the introduction must not open the chat; its other button, tried after the reload,
  // does.
  await expect(page.locator('app-bot')).toHaveCount(0);
  // On a slow machine, the introduction was open long enough to count as watched.
  await control('attribute', order);
  await page.reload();
  await intro.getByRole('button', { name: 'Try Hockey Bot' }).click();
  await expect(page.locator('app-bot')).toContainText("I'm Hockey Bot");
});
