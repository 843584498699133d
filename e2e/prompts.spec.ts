/*
 * Runs the prompts, adverts, ratings and feedback forms of the app against a local server and
 * checks what the user sees and what the server receives. A test first prepares the server, either
 * through its store or with `control`, then opens the app and acts as the user. Failures are
 * arranged with `control('next', …)`, which has to come before the click that sends the request.
 * Mails are read back from the server's outbox, so a message on the screen alone doesn't satisfy
 * those tests. After each test a shared hook looks through the logged errors.
 */
import type { Page } from '@playwright/test';
import { findAccount, metAssistants } from '../local-server/samples/accounts.ts';
import { FIRST_DRILL } from './pages/drill.page.ts';
import { leaveIntroduction } from './pages/introduction.page.ts';
import { advanceClockUntil } from './support/clock.ts';
import { expect, test } from './support/test.ts';

/** An account that is forty days old and has not seen any prompts. */
const user = 'introduced@kestrova.test';
/**
 * The plan is marked as viewed under this number and its ratings are read back under the same one,
 * so both uses must agree.
 */
const PLAN = 100_100;

/**
 * A locator searches the page anew at each use, so the same helper still works after a reload.
 */
const bubble = (page: Page) => page.locator('app-popover-prompt');
const next = (page: Page) =>
  page.locator('app-virtual-content-swiper .foot').getByRole('button', { name: 'Next' });

// A line that matches neither pattern makes the test fail, even if all its own steps passed. The
// spaces in the second pattern are optional, so "returned code 500" and "returnedcode500" are both
// let through.
test.afterEach(({ expectedErrors }) => {
  // Some drills have no prebuilt list of related items, and requesting it fails.
  const others = expectedErrors().filter((line) => !/jsonImport|returned ?code ?500/.test(line));
  // Comparing with an empty list, and not just its length, makes a failure print the unexpected
  // lines.
  expect(others).toEqual([]);
});

// Both tests in the loop run at both widths, which gives four tests. The width is part of each
// title because Playwright refuses two tests with the same title in a file.
for (const width of [390, 1280]) {
  test(`a new user is introduced to the app at ${width} px, one step at a time`, async ({
    openApp,
    server,
  }) => {
    // Mark the assistant's introduction as seen. If it were open when the drill appears, the app
    // would not show the drill's hint.
    const newcomer = findAccount(server.store, 'newcomer@kestrova.test')!;
    // This changes the server's store directly and has to happen before `openApp`, so that the
    // first load already finds the attributes.
    newcomer.attributes.push(...metAssistants(newcomer.user.userAccountId));
    const page = await openApp('/app/home', { user: 'newcomer@kestrova.test', width });
    await page.getByRole('button', { name: 'Add Hockey', exact: true }).click();
    await page.getByRole('button', { name: 'Close' }).click();
    await leaveIntroduction(page);
    await page.getByRole('link', { name: 'Dribbling' }).click();
    await page.getByRole('link', { name: 'Zig-Zag under Pressure' }).first().click();
    await expect(bubble(page)).toContainText('Use this drill');
    // The prompt doesn't block the page: one press reaches the button that it points at.
    await page.getByRole('button', { name: /^Use this drill/ }).click();
    await expect(page.locator('app-interaction-modal')).toBeVisible();
    // A count of 0 means that the prompt has left the page, not just that the dialog covers it.
    await expect(bubble(page)).toHaveCount(0);
  });

  test(`the first three drills opened at ${width} px are put on the clipboard as a demonstration`, async ({
    control,
    openApp,
    requests,
  }) => {
    // Leave out the other prompts: one of them would cover the page after 15 seconds.
    for (const name of ['openedInteractionButton', 'neverShowAppAdvert', 'seenUserFeedback']) {
      await control('deed', { user, name });
    }
    const page = await openApp(FIRST_DRILL, { user, width });
    // The app logs each drill that has loaded.
    const loadedDrills = async () =>
      (await requests()).filter(({ address }) => address.includes('AddLogEvent.do')).length;
    // The log request can arrive after the page has opened, so the count is polled. Waiting for 1
    // here gives the loop below a known start.
    await expect.poll(loadedDrills).toBe(1);
    const offer = page.getByRole('button', { name: /^Add to the clipboard to create a session/ });
    // An advert follows the second drill.
    for (const [slide, drills] of [
      [2, 2],
      [3, 2],
      [4, 3],
    ]) {
      // The offer must be missing before each press of Next, so it may only appear with the third
      // drill. The counts follow the slides: slide 2 is a drill and makes 2, slide 3 is the advert
      // and leaves it at 2, slide 4 is the third drill and makes 3.
      await expect(offer).toHaveCount(0);
      await next(page).click();
      await expect(page.locator('app-virtual-content-swiper .foot')).toContainText(`${slide} /`);
      // The title may be either kind of heading. Without `first()`, Playwright would reject the
      // check if more than one element matched.
      await expect(
        page.locator('app-virtual-content-swiper .active h1, .active h2').first(),
      ).toBeVisible();
      await expect.poll(loadedDrills).toBe(drills);
    }
    await offer.click();
    await expect(page.locator('app-interaction-modal')).toBeVisible();
    const clipboard = page.locator('app-clipboard');
    for (const title of [
      'Give and Go into the Circle',
      'Four-Corner Push Passing',
      'Third Player Run',
    ]) {
      // Exactly one match for each title: a drill that is missing fails here, and so does one that
      // was added twice.
      await expect(clipboard.getByText(title)).toHaveCount(1);
    }
  });
}

test('a prompt appears at most once a day, and after two times the next one follows', async ({
  control,
  openApp,
}) => {
  // The three deeds below differ only in how often the prompt was seen and how long ago. Once
  // today shows nothing, once yesterday shows the same prompt again, and twice with the last time
  // yesterday moves on to "Create a session".
  const seen = { user, name: 'seenInteractionToolTip' };
  await control('deed', { ...seen, count: 1, daysAgo: 0 });
  const page = await openApp(FIRST_DRILL, { user, width: 1280, clock: true });
  await next(page).waitFor();
  // A count of 0 would pass at once on a page that had not got round to its prompt yet. Running
  // the page's clock for 2.5 seconds first gives the timers that are due in that time the chance
  // to fire.
  await page.clock.runFor(2500);
  await expect(bubble(page)).toHaveCount(0);
  // The deed changes on the server while the page is open, so the reload is needed for the app to
  // take notice of it.
  await control('deed', { ...seen, count: 1, daysAgo: 1 });
  await page.reload();
  await expect(bubble(page)).toContainText('Use this drill');
  await control('deed', { ...seen, count: 2, daysAgo: 1 });
  await page.reload();
  await expect(bubble(page)).toContainText('Create a session');
});

test('feedback stays in the text box until it has been sent successfully', async ({
  control,
  expectedErrors,
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('button', { name: 'GIVE US FEEDBACK' }).click();
  // The ampersand, the equals sign, the tags and the line break would each come out changed if the
  // text were put into a form or a page without proper encoding. The last check compares the mail
  // with this text.
  const letter = 'Goalkeepers & captains = happy <b>coaches</b>\nMore of both, please';
  const box = page.getByPlaceholder('Give us your feedback...');
  const send = page.getByRole('button', { name: 'SUBMIT' });
  // These are 9 characters, below the limit that the message names.
  await box.fill('Too short');
  await expect(page.getByText('Feedback must be longer than 10 characters')).toBeVisible();
  await expect(send).toBeDisabled();
  await box.fill(letter);
  // Four ways to leave the dialog: the Escape key, Back in the browser, a click on the page and
  // the dialog's own button. Each must raise the same question, and answering "Go back" must leave
  // the text as it was. The click uses fixed coordinates, which depend on the width of 1280 chosen
  // above.
  for (const close of [
    () => page.keyboard.press('Escape'),
    () => page.evaluate(() => history.back()),
    () => page.mouse.click(900, 300),
    () => page.locator('app-feedback-modal').getByRole('button', { name: 'Close' }).click(),
  ]) {
    await close();
    await page.getByRole('button', { name: 'Go back' }).click();
    await expect(page.getByText('Close Without Sending?')).toHaveCount(0);
    await expect(box).toHaveValue(letter);
  }
  // The two failures are told apart. After a status of 500 the server may already have taken the
  // feedback, so the app must not claim that it was lost. A login form in place of an answer means
  // that it was not sent.
  for (const [answer, told] of [
    [{ status: 500 }, 'we may have your feedback already'],
    [{ body: '<form action="pleaseLogin.jsp">' }, 'Your feedback was not sent'],
  ] as const) {
    await control('next', { action: 'servlet/EmailForm', ...answer });
    await send.click();
    await expect(page.getByText(told)).toBeVisible();
    await expect(box).toHaveValue(letter);
  }
  // No reply is prepared this time, so the third attempt reaches the real handler of the local
  // server.
  await send.click();
  await expect(page.getByText('Thank you for your feedback!')).toBeVisible();
  const mails = await (await fetch(`${server.origin}/local/outbox`)).json();
  // The button was pressed three times, but only the last attempt may leave a mail.
  expect(mails).toHaveLength(1);
  // Line breaks in a submitted form may arrive as a carriage return and a line feed, while the
  // letter has only the line feed.
  expect(mails[0].fields.Comments.replaceAll('\r', '')).toBe(letter);
  expectedErrors();
});

test('users who return to the previous version can say why, and their reasons are sent', async ({
  control,
  expectedErrors,
  openApp,
  server,
}) => {
  const page = await openApp('/app/home', { user: 'staff@kestrova.test', width: 1280 });
  await page.getByRole('button', { name: 'PREVIOUS VERSION' }).click();
  await page.getByRole('checkbox', { name: 'It is difficult to use' }).check();
  await page.getByRole('checkbox', { name: 'Other' }).check();
  await page.getByPlaceholder('Give us your feedback...').fill('Too many buttons');
  // Only the first CONTINUE meets this failure. The app then offers a direct link, so users can
  // leave even if their reasons can't be sent, and the second CONTINUE sends them.
  await control('next', { action: 'servlet/EmailForm', status: 500 });
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  await expect(page.getByRole('link', { name: 'Go to the previous version' })).toBeVisible();
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  await expect(page.getByRole('heading', { name: 'Kestrova as it was' })).toBeVisible();
  const [{ fields }] = await (await fetch(`${server.origin}/local/outbox`)).json();
  // The typed text comes first, followed by one line for each ticked reason.
  expect(fields.Comments.split(/\r?\n/)).toEqual([
    'Too many buttons',
    '*** Reason: It is difficult to use',
    '*** Reason: Other',
  ]);
  expectedErrors();
});

test('a rating of the app is sent even without a comment', async ({ openApp, server }) => {
  const page = await openApp('/app/home', { user, width: 1280, clock: true });
  const neither = page.getByRole('button', { name: 'Neither, 3 of 5' });
  await advanceClockUntil(page, neither);
  await neither.click();
  await expect(page.getByText('Sorry to hear that.')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().click();
  const comments = async () => {
    const mails = await (await fetch(`${server.origin}/local/outbox`)).json();
    return mails.map(({ fields }: { fields: { Comments: string } }) => fields.Comments);
  };
  // The whole list is compared, so a second mail would fail as well. The 3 comes from "Neither, 3
  // of 5", and "no message" takes the place of the comment that was never typed.
  await expect.poll(comments).toEqual(['rating: 3| sport: Hockey| message: no message']);
});

test('happy users of the phone app are first asked for a review in the store', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user, phone: true, clock: true });
  // Answer the question about notifications first, because nothing opens over it.
  await page.getByRole('dialog', { name: 'Don’t Miss Out!' }).waitFor();
  await page.keyboard.press('Escape');
  // In the test above a rating of 3 led to "Sorry to hear that."; here a 4 must lead to the store
  // first, and to the question about improvements only after SKIP.
  const happy = page.getByRole('button', { name: 'Happy, 4 of 5' });
  await advanceClockUntil(page, happy);
  await happy.click();
  await expect(page.getByRole('heading', { name: 'Leave a review' })).toBeVisible();
  const review = page.getByRole('link', { name: 'LEAVE REVIEW' });
  expect(await review.getAttribute('href')).toMatch(/App Store|Google Play/);
  await page.getByRole('button', { name: 'SKIP' }).click();
  await expect(page.getByText('Thanks! Is there anything you think')).toBeVisible();
});

test('the app thanks the user for a rating and a comment only when the server has saved them', async ({
  control,
  expectedErrors,
  openApp,
}) => {
  // The server has to know that the user viewed this plan before the app opens, because the card
  // asks about that session.
  await control('viewed', { user, plan: PLAN });
  const page = await openApp('/app/home', { user, clock: true });
  const card = page.locator('app-session-rate-card');
  await advanceClockUntil(page, card);
  await expect(page.getByRole('heading', { name: 'How did you like this session?' })).toBeVisible();
  // The reply arrives, but its body doesn't confirm the rating. The app must report that nothing
  // was saved and leave the stars usable, since the next click tries the same rating again.
  await control('next', { action: 'drills/RateSession.do', body: 'no role' });
  await card.getByRole('button', { name: '4 stars' }).click();
  await expect(card.getByText('Your rating was not saved')).toBeVisible();
  await card.getByRole('button', { name: '4 stars' }).click();
  await card.getByPlaceholder('Good? Bad?').fill('Calm & quick = good');
  await card.getByRole('button', { name: 'Add Comment' }).click();
  await expect(card.getByText('Thank you for your rating and comment!')).toBeVisible();
  const address = new URL(`/drills/JSON/SessionRatings.do?seId=${PLAN}`, page.url());
  // `page.request` shares its cookies with the page, so this is read as the signed-in user. It
  // shows that the comment was stored with its special characters, and not merely shown on the
  // card.
  const ratings = await page.request.get(address.href, { headers: { referer: page.url() } });
  expect(await ratings.text()).toContain('Calm & quick = good');
  expectedErrors();
});
