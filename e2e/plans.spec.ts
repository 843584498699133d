/*
 * Checks the library of published plans and the plans in a user's folders: opening, sorting,
 * comments, editing and scrolling. PlansPage serves both places, with FoldersPage choosing the
 * card in the folders. Changes made elsewhere are imitated by altering or removing records in
 * server.store while a page is open. The editing tests follow typed text through refused saves, a
 * reload and a look at another card, until it is saved or given up.
 */
import { plans } from '../local-server/planner/plan-store.ts';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { PlansPage } from './pages/plans.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

for (const width of [390, 1280]) {
  test(`a user opens a published plan in two taps at ${width} px, and a reload opens it again`, async ({
    openApp,
    server,
  }) => {
    const plan = plans(server.store).find((one) => one.publicTitle === 'Corners, Both Ends')!;
    // The file is named after the title, which may begin with the first word of the path.
    plan['publishedSessionUrl'] = `/drills/Hockey/sessionPlans/drills-${plan.sessionEntityId}.jsp`;
    const page = await openApp('/app/plans', { width });
    const library = new PlansPage(page);
    await library.search.fill('corners, both');
    // The array demands exactly one title, so this also waits until the search has narrowed the
    // list. The search is in small letters and must still match.
    await expect(library.titles).toHaveText(['Corners, Both Ends']);
    await library.open('Corners, Both Ends');
    await expect(library.heading).toContainText('Corners, Both Ends');
    await library.button('VIEW').click();
    await expect(page.locator('ion-modal')).toContainText(/Inject, Trap/i);

    await page.reload();
    await expect(library.heading).toContainText('Corners, Both Ends');
    // Shared links have this address.
    const file = new URL(page.url()).pathname.split('/').at(-1);
    await page.goto(`${server.origin}/drills/Hockey/sessionPlans/${file}`);
    await expect(library.heading).toContainText('Corners, Both Ends');
  });
}

test('the open plan stays while the list is sorted, and other users see a new reply', async ({
  openApp,
}) => {
  const page = await openApp('/app/plans', { width: 1280 });
  // In this test the name plans means the page object and hides the imported function that reads
  // the store.
  const plans = new PlansPage(page);
  await plans.open('Treasure for Under-Tens');
  // Opening a plan moves the focus to its heading. After sorting, the focus must stay on the
  // pressed button, so the open plan may not claim it again.
  await expect(plans.heading).toBeFocused();
  const latest = page.getByRole('button', { name: 'LATEST' });
  await latest.click();
  await expect(plans.titles.first()).toHaveText('Passes That Beat a Press');
  await expect(plans.heading).toContainText('Treasure for Under-Tens');
  await expect(latest).toBeFocused();

  await plans.open('Passes That Beat a Press');
  // The comments come in portions of five. Waiting for the count matters here, because all() below
  // does not wait for rows.
  await expect(plans.comments).toHaveCount(5);
  await plans.button('Load more...').click();
  await expect(plans.comments).toHaveCount(10);
  // The locator stands for the first row at the time of use, so it still works after the plan is
  // opened again at the end.
  const [first] = await plans.comments.all();
  await first.getByRole('button', { name: 'Reply' }).click();
  const field = first.getByLabel('Your reply');
  // These 5 characters leave the button disabled, while the 15 of "Cones & buckets" are accepted.
  await field.fill('Five!');
  await expect(first.getByRole('button', { name: 'Send the reply' })).toBeDisabled();
  await field.fill('Cones & buckets');
  await first.getByRole('button', { name: 'Send the reply' }).click();
  // The field disappears when the reply has been sent, and only then can another user be expected
  // to see it.
  await expect(field).toBeHidden();
  const other = await openApp(new URL(page.url()).pathname, { user: 'jonas@kestrova.test' });
  const theirs = new PlansPage(other).comments.first();
  await expect(theirs).toContainText('Cones & buckets');
  // Coming to the open plan again, for example by a notification, shows what was written since.
  await theirs.getByRole('button', { name: 'Reply' }).click();
  await theirs.getByLabel('Your reply').fill('And three balls');
  await theirs.getByRole('button', { name: 'Send the reply' }).click();
  await expect(theirs.getByLabel('Your reply')).toBeHidden();
  // The plan is already open here, so its title is pressed again without a reload.
  await plans.open('Passes That Beat a Press');
  await expect(first).toContainText('And three balls');
});

test('pupils read the comments below a plan of the library, but can’t answer them', async ({
  openApp,
}) => {
  const page = await openApp('/app/plans', { width: 1280, user: 'class@kestrova.test' });
  // A class account needs a second step, in which the pupil is chosen and gives a phrase.
  await page.getByLabel('Select').selectOption('Li Wen');
  await page.getByRole('textbox', { name: 'phrase' }).fill('blue boots');
  await page.getByRole('button', { name: 'LOG IN' }).click();
  const plans = new PlansPage(page);
  await plans.open('Passes That Beat a Press');
  // The comments must be there first, since a count of zero reply buttons would also hold on a
  // page that is still loading.
  await expect(plans.comments).toHaveCount(5);
  await expect(plans.button('Reply')).toHaveCount(0);
});

test('the last words typed into a plan are saved, or reported as not saved', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  await new FoldersPage(page).card('Monday: U12').click();
  const plans = new PlansPage(page);
  await plans.button('Edit the texts').click();
  await plans.plan.getByLabel('Title / Subject').fill('Monday & friends');
  // The refusal lies in the body of the reply, not in a status that is set here. It happens once,
  // so the attempt after the reload succeeds.
  await control('next', { action: 'drills/Session/Save.do', body: 'no role', times: 1 });
  await plans.button('Close the editor').click();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(plans.plan.getByText('Not saved yet.')).toBeVisible();
  // Leaving with unsaved text can raise the browser's own question, and accepting it lets the
  // reload go ahead.
  page.on('dialog', (dialog) => dialog.accept());
  await page.reload();
  await new FoldersPage(page).card('Monday: U12').click();
  // The server had refused this title, so after the reload it can only come from what the browser
  // kept.
  await expect(plans.plan.getByLabel('Title / Subject')).toHaveValue('Monday & friends');
  await expect(page.getByText('Changes Saved')).toBeVisible();
  // After a look at another card, the refused text is still there.
  const saving = '**/Session/Save.do*';
  // Unlike the single refusal above, this one lasts until unroute, so leaving the card can't save
  // the text.
  await page.route(saving, (route) => route.fulfill({ body: 'no role' }));
  await plans.plan.getByLabel('Title / Subject').fill('Monday, friends');
  await new FoldersPage(page).card('Whiteboard after training').click();
  // Wait for the other plan, so that the way back really opens the first one anew.
  await expect(page.getByRole('heading', { name: 'Whiteboard after training' })).toBeVisible();
  await new FoldersPage(page).card('Monday').click();
  await expect(plans.plan.getByLabel('Title / Subject')).toHaveValue('Monday, friends');
  expectedErrors();
  // Saving must work again before the editor is closed, or it would ask whether to stay.
  await page.unroute(saving);
  await plans.button('Close the editor').click();
  await expect(plans.heading).toHaveText('Monday, friends');
  // Text that the server has accepted isn't offered as unsaved, even if the user left the plan
  // before the reply.
  await plans.button('Edit the texts').click();
  await plans.plan.getByLabel('Title / Subject').fill('Friends on Monday');
  await new FoldersPage(page).card('Whiteboard after training').click();
  // The card is found by its new title, so the list must have taken it over although the editor
  // was left at once.
  await new FoldersPage(page).card('Friends on Monday').click();
  await expect(plans.heading).toHaveText('Friends on Monday');
  await page.reload();
  await expect(new FoldersPage(page).card('Friends on Monday')).toBeVisible();
});

test('a purpose that was changed elsewhere can replace the one that is being typed', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  await new FoldersPage(page).card('Monday: U12').click();
  const monday = new PlansPage(page);
  await monday.button('Edit the texts').click();
  const purpose = monday.plan.getByRole('textbox', { name: 'Purpose' });
  // The field has the focus before the record changes, so the typing below meets a purpose that it
  // was not based on.
  await purpose.click();
  const stored = plans(server.store).find((plan) => plan.title.startsWith('Monday: U12'))!;
  // The stored text is markup, so &lt; must appear as a plain < and the two paragraphs must stay
  // separate.
  stored.purpose = '<p>3*10 reps</p><p>A&lt;B</p>';
  await page.keyboard.type('Mine ');
  await monday.button('Use this one').click();
  await expect(purpose.locator('p')).toHaveText(['3*10 reps', 'A<B']);
  await monday.button('Close the editor').click();
  // The chosen version must also survive closing the editor, so the reading view is compared as
  // well.
  await expect(monday.plan.locator('.story p')).toHaveText(['3*10 reps', 'A<B']);
});

test('a text for a plan that was deleted elsewhere is forgotten when the user leaves it', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  await new FoldersPage(page).card('Monday: U12').click();
  const monday = new PlansPage(page);
  await monday.button('Edit the texts').click();
  const title = monday.plan.getByLabel('Title / Subject');
  // The editor has to be loaded before the plan is removed, because afterwards there is nothing
  // left to load.
  await title.waitFor();
  const all = plans(server.store);
  const index = all.findIndex((plan) => plan.title.startsWith('Monday: U12'));
  // This removes the plan from the server's own list, not from a copy.
  all.splice(index, 1);
  // The whole storage is searched as one string, so the test needs no knowledge of the key under
  // which the text is kept.
  const stored = () => page.evaluate(() => JSON.stringify(localStorage));
  await title.fill('Monday & friends');
  // Seeing the text in the storage first gives the last check its meaning: its absence then shows
  // that it was removed.
  await expect.poll(stored).toContain('Monday & friends');
  await monday.button('Close the editor').click();
  await expect(page.getByRole('alertdialog')).toContainText('Leave without your last changes?');
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect.poll(stored).not.toContain('Monday & friends');
});

test('a library that was open overnight shows new plans, but not while a plan is open', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/plans', { width: 1280 });
  const library = new PlansPage(page);
  await library.titles.first().waitFor();
  // The title is read from the page, so the test does not depend on which plan the library puts
  // first.
  const title = await library.titles.first().innerText();
  const plan = plans(server.store).find(({ publicTitle }) => publicTitle === title)!;
  // A rename changes the stored record and then acts as if the user came back to the page, which
  // makes the list load again.
  const rename = async (name: string) => {
    plan['publicTitle'] = name;
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  };
  await rename('New this morning');
  await expect(library.titles.first()).toHaveText('New this morning');
  await library.titles.first().click();
  await expect(library.heading).toBeVisible();
  await rename('New at noon');
  // The second rename happened while a plan covered the list. Closing the plan must be enough to
  // show it, without another event.
  await library.button('Close').click();
  await expect(library.titles.first()).toHaveText('New at noon');
});

test('staff remove the mark by which a plan is only a document', async ({ openApp }) => {
  const page = await openApp('/app/plans', { width: 1280, user: 'staff@kestrova.test' });
  const plans = new PlansPage(page);
  await plans.search.fill('warm-up routines');
  await plans.open('Warm-Up Routines');
  // The plan must be open before the missing button means anything.
  await expect(plans.heading).toBeVisible();
  await expect(plans.button('VIEW')).toHaveCount(0);
  await plans.button('Staff tools').click();
  await page.getByText('Edit Summary').click();
  const story = plans.plan.getByRole('textbox', { name: 'Long Story' });
  await expect(story).toHaveValue(/<!-- PDFONLY -->/);
  // fill replaces the whole text, and the mark goes with it. VIEW appears once the editor is
  // closed.
  await story.fill('<p>Two goals</p>');
  await plans.button('Close the editor').click();
  await expect(plans.button('VIEW')).toBeVisible();
});

test('a swipe that begins on the card of a minimised plan scrolls the page below it', async ({
  openApp,
}) => {
  const page = await openApp('/app/plans', { menu: true });
  const planner = new PlannerPage(page);
  // Closing a plan that was just begun leaves its card waiting above the page.
  await planner.begin('Quick look', 'Simple');
  await planner.close();
  const card = planner.waiting('Quick look');
  const { titles } = new PlansPage(page);
  const first = await titles.first().innerText();
  const { x, y } = await boxOf(card);
  // The finger starts 30 px inside the card and ends 400 px above its top edge, a way of 430 px
  // upwards.
  await new ClipboardPage(page).dragFrom([x + 50, y + 30], [x + 50, y - 400], 'finger');
  // The list only has the plans near its visible part.
  await expect(titles.first()).not.toHaveText(first);
  await expect(card).toBeVisible();
});

test("scrolling the plans closes the phone's keyboard", async ({ openApp }) => {
  const page = await openApp('/app/plans');
  const plans = new PlansPage(page);
  // Wait until the round menu has closed.
  await plans.titles.first().click({ trial: true });
  await plans.search.click();
  await expect(plans.search).toBeFocused();
  // The touches are sent through the browser's debugging protocol, which Playwright offers for
  // Chromium browsers.
  const device = await page.context().newCDPSession(page);
  // The points are rest arguments, so the call for touchEnd passes an empty list, as fits a lifted
  // finger.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: object[]) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints: touchPoints as [] });
  await touch('touchStart', { x: 200, y: 600 });
  // Nine moves of 20 px take the finger from 600 to 420, in steps like those of a real swipe.
  for (let y = 580; y > 400; y -= 20) await touch('touchMove', { x: 200, y });
  await touch('touchEnd');
  // The test can't see a keyboard, so it checks the focus, without which a phone has no field to
  // type into.
  await expect(plans.search).not.toBeFocused();
});
