/*
 * Checks how a plan reaches other people: by email, by a public link with or without a pass code,
 * and through comments between coaches. The tests act through page objects on pages that openApp
 * returns, and several also change the plan's record in server.store, which the server then
 * serves. Failures are arranged with control just before the step that should meet them, and
 * expectedErrors follows once the page has shown the result. Pages that are already open learn of
 * changes made in the store when a visibilitychange event is dispatched.
 */
import type { Mail } from '../local-server/core/mail.ts';
import { plans } from '../local-server/planner/plan-store.ts';
import { publicIdOf } from '../local-server/planner/publishing.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { boxOf } from './support/box.ts';
import { expect, sendEmptyReplies, test } from './support/test.ts';

/**
 * The title is used both to open the plan on the page and to find its record in the store, so it
 * must match the seeded plan exactly.
 */
const PLAN = 'Monday: U12 girls';

test('a plan is not sent while one of its addresses is invalid, and a message says so', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/app/folders');
  const coach = new SharingPage(page);
  await coach.open(PLAN);
  await coach.press('Plan menu');
  await coach.press('Share Plan');
  await page.getByText('Send via Email').click();
  await page.getByPlaceholder('Enter Name or Email').fill('aunt@else.test, nobody@else');
  // The second press must be refused like the first. The number of the press is the assertion's
  // message, so a failure tells which one it was.
  for (const press of [1, 2]) {
    await coach.press('SHARE');
    await expect(
      page.getByText('“nobody@else”: this is no email address'),
      `${press}`,
    ).toBeVisible();
  }
  expect((await requests()).map(({ address }) => address).join()).not.toContain('ShareItems');
});

test('a plan that is shared from its editor gets a new picture before the editor closes', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const coach = new SharingPage(page);
  await coach.open(PLAN);
  await coach.view();
  const planner = new PlannerPage(page);
  await planner.edit();
  await planner.write('Text', 'Pitch 4');
  await planner.save();
  const plan = plans(server.store).find(({ title }) => title === PLAN)!;
  // This keeps the value from after the save, while plan remains the live record. The comparison
  // at the end needs both.
  const { directory } = plan;
  await planner.button('Plan menu').click();
  await coach.press('Stop Editing');
  await planner.button('Plan menu').click();
  await coach.press('Send via Email');
  // Nothing on the page tells when the new picture is stored, so the record is polled until its
  // directory differs.
  await expect.poll(() => plan.directory).not.toBe(directory);
});

test('a public link that belongs to no plan shows an error', async ({ openApp }) => {
  // One address has no id at all, the other has an id that belongs to no plan.
  for (const path of ['/published', '/published/nothing']) {
    const page = await openApp(path, { user: null });
    await expect(page.getByText('Error Opening Link')).toBeVisible();
  }
});

test('a plan behind a link can be opened again after no answer and without the pass code', async ({
  control,
  expectedErrors,
  openApp,
  server,
}) => {
  const coach = new SharingPage(await openApp('/app/folders'));
  await coach.open(PLAN);
  // The spaces and the ampersand would break the code in a form or query that is not encoded.
  const link = await coach.publish('blue & green');
  // One failure is enough: the first load gets the 503, and the request after "Try again" goes
  // through.
  await control('next', { action: 'drills/OPS.do', status: 503, times: 1 });
  const page = await openApp(new URL(link).pathname, { user: null });
  await expect(page.getByText('Kestrova could not be reached.')).toBeVisible();
  expectedErrors();
  const visitor = new SharingPage(page);
  await visitor.press('Try again');
  // Cancelling the question must leave a way back to it, which the next press uses.
  await visitor.press('Cancel');
  await visitor.press('Enter the passcode');
  await visitor.unlock('blue & green');
  await expect(page.getByText('Gates Race').first()).toBeVisible();

  // A document has no pages to show.
  const document = { fileType: 'aws-application/pdf', resourceLocation: '/upload/users/1/a.pdf' };
  // The record is changed in place, because a changed copy would not reach the server.
  Object.assign(
    plans(server.store).find(({ title }) => title === PLAN)!,
    document,
  );
  await page.reload();
  await visitor.unlock('blue & green');
  await expect(page.getByText('This plan is a document')).toBeVisible();
  const lending = 'drills/Newsletter/GetPdfEmbedableTempUrl.do';
  // This is set after the document's page has appeared, so the 503 meets the reopening and not the
  // first load.
  await control('next', { action: lending, status: 503, times: 1 });
  await visitor.press('Open it again');
  await expect(page.getByText('Kestrova could not be reached.')).toBeVisible();
  expectedErrors();
});

test('a typed pass code is not dropped without a question', async ({ openApp }) => {
  const page = await openApp('/app/folders');
  const coach = new SharingPage(page);
  await coach.open(PLAN);
  await coach.press('Plan menu');
  await coach.press('Share Plan');
  await page.getByText('Share Web Link').click();
  await coach.press('Add passcode');
  // Typing key by key raises the key events of a real user, which fill would not.
  await page.getByPlaceholder('Enter Password').pressSequentially('blue');
  await coach.press('Close');
  // Going back must close the question and keep both the dialog and the typed text, which the next
  // line checks.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Go back' }).click();
  await expect(page.getByPlaceholder('Enter Password')).toHaveValue('blue');
  await coach.press('GET LINK');
  await coach.press('FINISH');
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test("the round menu leads into the app from a plan's public link", async ({ openApp, server }) => {
  const plan = plans(server.store).find(({ title }) => title === PLAN)!;
  const page = await openApp('/logged-out/login', { user: null, menu: true });
  await new EntryPage(page).logIn('coach@kestrova.test', 'practice');
  const frame = new FramePage(page);
  // Wait for the login to arrive at the home page, since the page.goto in the helper below could
  // otherwise interrupt it.
  await expect(page).toHaveURL(/\/app\/home/);
  // Both choices start afresh from the public link, with the plan closed, so the second does not
  // profit from where the first one led.
  const open = async (name: string) => {
    await page.goto(`${server.origin}/published/${publicIdOf(plan)}`);
    await page.getByRole('button', { name: 'Close' }).click();
    await frame.pressMenu();
    await frame.choose(name);
  };
  await open('Create');
  await expect(page.getByRole('dialog', { name: 'Create' })).toBeVisible();
  await expect(page).toHaveURL(/\/app\/home/);
  await open('Drills');
  await expect(page).toHaveURL(/\/app\/drills\/Hockey/);
});

test("a removed pass code is no longer shown, even if the server's reply is lost", async ({
  control,
  expectedErrors,
  openApp,
}) => {
  const page = await openApp('/app/folders');
  const coach = new SharingPage(page);
  await coach.open(PLAN);
  await coach.publish('blue & green');
  await coach.press('Plan menu');
  await coach.press('Share Plan');
  await page.getByText('Share Web Link').click();
  // The action counts as done although the reply is a 500, so the page can't rely on the status.
  // It is set after publishing, so that it hits the removal.
  await control('next', { action: 'drills/PublishSession.do', isDone: true, status: 500 });
  await coach.press('Remove passcode');
  await expect(page.getByText('No passcode')).toBeVisible();
  expectedErrors();
});

// The two widths lie on either side of the 768 px at which the first test below ends early.
for (const width of [390, 1280]) {
  test(`a protected plan opens only with its pass code, at ${width} px, and shows later changes`, async ({
    openApp,
    server,
  }) => {
    const coach = new SharingPage(await openApp('/app/folders', { width }));
    await coach.open(PLAN);
    const link = await coach.publish('blue & green');

    const page = await openApp(new URL(link).pathname, { width, user: null });
    const visitor = new SharingPage(page);
    // The wrong code has the same words in another order, so a loose comparison would be noticed.
    await visitor.unlock('green & blue');
    await expect(page.getByText('That was not the right passcode.')).toBeVisible();
    // A count of zero also rules out text that is in the page but hidden.
    await expect(page.getByText('Gates Race')).toHaveCount(0);
    await visitor.unlock('blue & green');
    await expect(page.getByText('Gates Race').first()).toBeVisible();
    const plan = plans(server.store).find(({ title }) => title === PLAN)!;
    // The change is made behind the visitor's back, and the page has to fetch it when it is looked
    // at again.
    plan['sections'][0].practices[0].title = 'Hall: no gates';
    // The visitor looks at the phone again.
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await expect(page.getByText('Hall: no gates').first()).toBeVisible();
    // At 1280 px the test ends here. At 390 px it goes on to close the plan and open it again,
    // this time without entering the code.
    if (width > 768) return;
    await page.getByRole('button', { name: 'Close' }).click();
    await page.getByRole('button', { name: 'Open it again' }).click();
    await expect(page.getByText('Hall: no gates').first()).toBeVisible();
  });

  test(`the button for a document's comments appears late, but moves no other button at ${width} px`, async ({
    openApp,
    server,
  }) => {
    const document = { fileType: 'application/pdf', pdfUrl: 'drills/a.pdf', template: '' };
    Object.assign(
      plans(server.store).find(({ title }) => title === PLAN)!,
      document,
    );
    const page = await openApp('/app/folders', { width });
    let answer = () => {};
    // The promise runs its callback at once, so answer is already the real resolve function when
    // it is called below.
    const answered = new Promise<void>((resolve) => (answer = resolve));
    // The route must exist before the plan is opened, or the reply could arrive before the first
    // measurement.
    await page.route('**/SharedItems.do*', async (route) => {
      await answered;
      await route.continue();
    });
    await new SharingPage(page).open(PLAN);
    const pencil = page.getByRole('button', { name: 'Edit the texts' });
    const before = await boxOf(pencil);
    answer();
    await page.getByRole('button', { name: /^Comments/ }).waitFor();
    // The pencil was measured while the reply was held back. Its position and size must be the
    // same once the late button is there.
    expect(await boxOf(pencil)).toEqual(before);
    await page.getByRole('button', { name: /^Comments/ }).click();
    await new SharingPage(page).bubbles.first().click();
    await expect(new SharingPage(page).comments.first()).toBeVisible();
  });

  test(`coaches who share a plan write comments to each other at ${width} px`, async ({
    control,
    openApp,
    server,
  }) => {
    await sendEmptyReplies(control, 'ShareItems', 'SearchUsersForMyTeam');
    const page = await openApp('/app/folders', { width });
    const coach = new SharingPage(page);
    await coach.open(PLAN);
    // The second page has the plan open before it is shared, so the new comment has to reach a
    // view that is already loaded.
    const second = await openApp('/app/folders', { width });
    const tablet = new SharingPage(second);
    await tablet.open(PLAN);
    await tablet.view();
    // In form encoding & and = separate fields, + means a space and % starts an escape, so a
    // missing encoding would change this text.
    const message = 'Bibs & cones, 50% more = fun + goals?';
    // Ines is the only teammate with these letters, but nobody has chosen her.
    await coach.mail(['Colleague@kestrova.test', 'aunt@else.test'], message, 'ine');
    await expect(page.getByText('Session Shared')).toBeVisible();
    const mails: Mail[] = await (await fetch(`${server.origin}/local/outbox`)).json();
    // Sorting makes the order of sending irrelevant. Exactly two mails are expected, so the
    // unfinished "ine" got none, and the capital in "Colleague" has become a small letter.
    expect(mails.map(({ fields }) => [fields['receiver'], fields['message']]).sort()).toEqual([
      ['aunt@else.test', message],
      ['colleague@kestrova.test', message],
    ]);

    await second.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await expect(tablet.bubbles.first()).toBeVisible();

    const { pathname, search } = new URL(mails[0].fields['reference']);
    const other = await openApp(pathname + search, { width, user: 'colleague@kestrova.test' });
    const colleague = new SharingPage(other);
    await colleague.bubbles.last().click();
    await expect(colleague.comments).toContainText([message]);
    await coach.view();
    await coach.bubbles.last().click();
    await colleague.say('I bring 2 & you 3');
    await expect(coach.comments.last()).toContainText('I bring 2 & you 3');
    await coach.say('Done');
    await expect(colleague.comments).toContainText([message, 'I bring 2 & you 3', 'Done']);

    // Whoever reads older comments stays there when a new one arrives.
    await coach.say('Press high. '.repeat(150));
    await expect(colleague.comments.last()).toContainText('Press high.');
    await expect(colleague.comments.first()).not.toBeInViewport();
    // The wheel scrolls what lies under the pointer, so the pointer must be over the comments
    // first.
    await colleague.comments.first().hover();
    await other.mouse.wheel(0, -10_000);
    await expect(colleague.comments.first()).toBeInViewport();
    await coach.say('And cones');
    // The writer's list follows the new comment, while the reader's must not.
    await expect(coach.comments.last()).toBeInViewport();
    await expect(colleague.comments.last()).toContainText('And cones');
    // This is checked after the new comment has arrived, as before that it would hold without
    // proving anything.
    await expect(colleague.comments.first()).toBeInViewport();
  });
}
