/*
 * Tests a plan from its first title to its saved copy, and above all that nothing typed is lost on
 * the way. `begin` opens a new plan, `waiting` finds the card that leads back to an unsaved one,
 * and `recentPlan` finds it in the list of recent plans. Reloads, a lost session, failed saves and
 * a second window interrupt this path, and the texts are then looked for again. Some tests hold
 * back a request until they release it, so that a short moment lasts long enough to act in it.
 */
import { plans } from '../local-server/planner/plan-store.ts';
import { DrillPage } from './pages/drill.page.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SearchPage } from './pages/search.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { HOME } from './pages/sketch.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

/**
 * The order matters: the position of each drill is also that of its practice, and the first two
 * are swapped later.
 */
const drillsOfTuesday = ['Give and Go into the Circle', 'Four-Corner Push Passing', 'Gates Race'];

for (const width of [390, 1280]) {
  test(`a coach makes a plan of three drills at ${width} px, and finds it again`, async ({
    openApp,
  }) => {
    const page = await openApp('/logged-out/login', { user: null, width, menu: true });
    await new EntryPage(page).logIn('coach@kestrova.test', 'practice');
    await expect(page).toHaveURL(/app\/home/);
    const planner = new PlannerPage(page);
    const drills = new DrillsPage(page);
    await planner.begin('Tuesday, under 14', 'Simple');

    for (const [index, title] of drillsOfTuesday.entries()) {
      // A new plan already has an empty practice for the first drill. Only positions 1 and 2 need
      // another one, which makes three in the end.
      if (index) await planner.button('Add Practice').click();
      await planner.lookForDrill(index);
      if (!index) {
        // In a low window, the plan's card must not cover the last categories.
        await page.setViewportSize({ width, height: 657 });
        // `trial` makes the checks of a click without clicking, so it fails if something covers
        // the category.
        await drills.category('Passing Games').click({ trial: true });
        await page.setViewportSize({ width, height: 844 });
        await drills.category('Passing & Receiving').click();
      } else if (width < 768)
        await page.locator('app-header-toolbar').getByRole('button', { name: 'Back' }).click();
      // Later rounds choose no category, so the drill has to be found in the list that is shown by
      // then.
      await drills.drill(title).click();
      await new DrillPage(page).use('Add to Session Plan');
      await planner.insert();
      await expect(planner.practices()).toHaveCount(index + 1);
      // The comparison heeds upper and lower case, and the plan holds its titles in capitals.
      await expect(planner.practices().nth(index)).toContainText(title.toUpperCase());
      // The focus may be on any element, but it has to be inside the practice that was just
      // filled.
      await expect(planner.practices().nth(index).locator(':focus')).toHaveCount(1);
    }
    // Practices can also be moved with buttons, without dragging.
    const [first, second] = drillsOfTuesday;
    // A locator searches again at each use, so `row` means the second place in the plan and not a
    // certain practice.
    const row = planner.practices().nth(1);
    // The focus shows its buttons, and keeps them when the page scrolls under the mouse.
    await row.getByRole('button', { name: 'Edit Practice Title' }).focus();
    await row.getByRole('button', { name: 'Move practice' }).click();
    const moving = page.locator('ion-popover.moving');
    // Up brings the second drill to the top, and Down takes it back below the first. The order is
    // then as before, and `row` again stands for the practice that was moved.
    for (const [way, title] of [
      ['Up', second],
      ['Down', first],
    ]) {
      await moving.getByRole('button', { name: way }).click();
      await expect(planner.practices().first()).toContainText(title.toUpperCase());
    }
    await moving.getByRole('button', { name: 'Done' }).click();
    // The focus returns to the button that opened the small window, so that a user of the keyboard
    // can go on from there.
    await expect(row.getByRole('button', { name: 'Move practice' })).toBeFocused();
    // A click anywhere in the tall cell opens its text.
    await planner.practices().first().locator('.column').first().click();
    await planner.editor().getByRole('textbox', { name: 'Time' }).fill('15');
    await planner.save();
    // The coach puts the device away, and opens the plan again beside the pitch.
    await page.reload();
    if (width < 768) await new FramePage(page).pressMenu();
    // The second click of a double click leaves the list open.
    await page.getByRole('button', { name: 'Recents' }).dblclick({ delay: 200 });
    await planner.recentPlan('Tuesday, under 14').click();
    const plan = page.locator(width < 768 ? 'app-session-mob' : 'lib-planner');
    // Phones show one picture at a time, with its texts.
    const shown = width < 768 ? drillsOfTuesday.slice(0, 1) : drillsOfTuesday;
    for (const title of shown) {
      await expect(plan).toContainText(title, { ignoreCase: true });
    }
    // A plan from the list opens for reading, without the sign that it is being edited.
    await expect(plan.getByLabel('Editing')).toHaveCount(0);
    await plan.getByRole('button', { name: 'Close' }).click();
    // Wait until the plan is gone, because a card for unsaved changes might appear only then. An
    // earlier count of 0 would prove nothing.
    await plan.waitFor({ state: 'detached' });
    await expect(planner.waiting('Tuesday, under 14')).toHaveCount(0);
  });
}

test('the card that leads back to a plan covers neither an open panel nor the end of a page', async ({
  openApp,
}) => {
  const planner = new PlannerPage(await openApp('/app/home', { menu: true }));
  const { page } = planner;
  await planner.begin('Quick look', 'Simple');
  // The plan is closed without a save, so its card has to stay behind.
  await planner.close();
  const card = planner.waiting('Quick look');
  await expect(card).toBeVisible();
  await new SearchPage(page).openBox();
  await expect(card).toBeHidden();
  // Each entry pairs an address with something that stands at the end of that page.
  for (const [address, last] of [
    ['/app/answers', page.locator('app-answer-card')],
    [
      '/app/plans/Hockey/sessionPlans/treasure-for-under-tens-100111.jsp',
      page.locator('app-session-summary li'),
    ],
    [`${HOME}/600001`, page.getByPlaceholder('Start typing your question...')],
  ] as const) {
    await page.goto(new URL(address, page.url()).href);
    // The whole block is repeated, because a page may still grow after it is scrolled. `last` then
    // finds the new end at the next try.
    await expect(async () => {
      await last.last().evaluate((element) => element.scrollIntoView());
      const [end, top] = await Promise.all([last.last().boundingBox(), card.boundingBox()]);
      // The lower edge of the last element has to lie above the card. An element at y 500 with a
      // height of 40 ends at 540, so the card has to begin below that.
      expect(end!.y + end!.height, address).toBeLessThan(top!.y);
    }).toPass({ timeout: 15_000 });
  }
});

test('Escape closes the plan editor, even while a message is shown', async ({ openApp }) => {
  const planner = new PlannerPage(await openApp('/app/home', { width: 1280 }));
  await planner.begin('Quick look', 'Simple');
  await expect(planner.editor()).toBeVisible();
  // Press Escape only when the message is there, or the test wouldn't cover the case in its title.
  await expect(planner.page.locator('ion-toast').getByText('Edit Mode')).toBeVisible();
  await planner.page.keyboard.press('Escape');
  await expect(planner.editor()).toHaveCount(0);
  // Escape closes the editor but doesn't throw the plan away.
  await expect(planner.waiting('Quick look')).toBeVisible();
});

test('after Escape closes a menu or a text, the focus is back on its button', async ({
  openApp,
}) => {
  for (const width of [390, 1280]) {
    const page = await openApp('/app/home', { width, menu: true });
    const planner = new PlannerPage(page);
    await planner.begin('Thursday', 'Simple');
    for (const opener of [planner.button('Plan menu'), planner.button('Add a drill').first()]) {
      // The menu can be a popover or a modal. The classes that are left out belong to elements
      // that may stay open after Escape, and with them the count might not fall to 0.
      const menu = page.locator('ion-popover:not(.glimpse), ion-modal:not(.plannerModal)');
      await opener.press('Enter');
      await expect(menu).toBeVisible();
      await page.keyboard.press('Escape');
      await expect(menu).toHaveCount(0);
      await expect(opener).toBeFocused({ timeout: 3000 });
    }
    for (const [name, within] of [
      ['Venue', planner.editor()],
      ['Time', planner.practices().first()],
      ['Text', planner.practices().first()],
    ] as const) {
      // The first round types nothing, because a field that is left empty has to give the focus
      // back, too.
      for (const text of ['', 'Pitch 9']) {
        await planner.write(name, text, within);
        await expect(
          within.getByRole('button', { name: `Edit ${name}`, exact: true }).first(),
        ).toBeFocused({ timeout: 3000 });
      }
    }
  }
});

test('Back, a failed save, a lost session or changes from another device lose nothing typed into a plan', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const begin = await openApp('/app/home', { width: 1280 });
  const first = new PlannerPage(begin);
  await first.begin('Tuesday', 'Simple');
  await first.write('Venue', 'Pitch 9');
  // Kept for the comparison after the lost session, when the plan has to be open at the same
  // address.
  const address = begin.url();
  // `goBack` would wait for a page to load, but the browser stays on this one.
  await begin.evaluate(() => history.back());
  // The first Back is cancelled, which keeps the plan open for the second one.
  await begin.getByRole('button', { name: 'Cancel' }).click();
  // The next save gets an error as its reply, and just once, so that later saves work again.
  await control('next', { action: 'drills/Planner/Save.do', body: 'planner error', times: 1 });
  await begin.evaluate(() => history.back());
  // The first dialog may still be closing.
  await begin.getByRole('button', { name: 'Save & Exit' }).last().click();
  await begin.getByRole('button', { name: 'OK' }).click();
  // After the failed save, the plan can still be opened from its card.
  await first.waiting('Tuesday').click();
  expectedErrors();
  // The session ends while the plan is open, so the save has to succeed without leaving the page.
  await control('session', { user: 'coach@kestrova.test', do: 'drop' });
  await first.save();
  expect(begin.url()).toBe(address);

  const page = await openApp('/app/home', { width: 1280 });
  const second = new PlannerPage(page);
  await page.getByRole('button', { name: 'Recents' }).click();
  await second.recentPlan('Tuesday').click();
  await second.edit();
  // The second window has loaded the plan before the first one saves "Passing", so its own save
  // starts from an older version.
  await second.write('Equipment', 'Cones');
  await first.write('Purpose', 'Passing');
  await first.save();
  await second.save();
  // "Pitch 9" was in both windows, "Cones" came from the second and "Passing" from the first. If
  // the later save simply replaced the plan, "Passing" would be missing.
  for (const text of ['Pitch 9', 'Cones', 'Passing']) {
    await expect(second.editor()).toContainText(text);
  }
});

test('an unsaved plan survives a reload, is shown only to its owner, and includes what others have saved since', async ({
  openApp,
}) => {
  // Three users' visits and a second window take long on a busy machine.
  test.slow();
  const page = await openApp('/logged-out/login', { user: null, width: 1280 });
  // A page with a listener for dialogs waits for an answer to each one. Accepting lets a reload go
  // on if the browser asks about unsaved text.
  page.on('dialog', (dialog) => dialog.accept());
  const [entry, frame, planner] = [new EntryPage(page), new FramePage(page), new PlannerPage(page)];
  // Changes the user within the same page, so that both users share this browser's storage. That
  // is what could show one user's plan to the other.
  const changeTo = async (user: string) => {
    await frame.openSideMenu();
    await frame.logOut();
    await page.getByRole('link', { name: 'Log in' }).click();
    await entry.logIn(user, 'practice');
    // Wait for the end of the login, because the next step needs the app and not the login form.
    await expect(frame.searchBox()).toBeVisible();
  };
  await entry.logIn('coach@kestrova.test', 'practice');
  await planner.begin('Wednesday', 'Simple');
  await planner.write('Venue', 'Pitch 4');
  // This text is still being typed when the page reloads.
  await planner.button('Edit Equipment').first().click();
  const equipment = planner.editor().getByRole('textbox', { name: 'Equipment', exact: true });
  await equipment.pressSequentially('Bibs');
  await page.reload();
  await expect(planner.waiting('Wednesday')).toBeVisible();

  await changeTo('jonas@kestrova.test');
  // The missing card proves something only if it has had time to appear. Opening and closing the
  // dialog for a new plan takes the planner through some work first.
  await planner.askForNew();
  const newPlan = page.locator('app-choose-planner-template');
  await newPlan.waitFor();
  await page.keyboard.press('Escape');
  await newPlan.waitFor({ state: 'detached' });
  await expect(planner.waiting('Wednesday')).toHaveCount(0);
  await changeTo('coach@kestrova.test');
  await planner.waiting('Wednesday').click();
  for (const text of ['Wednesday', 'Pitch 4', 'Bibs']) {
    await expect(planner.editor()).toContainText(text, { ignoreCase: true });
  }
  await planner.save();
  // This text stays unsaved here while the second window saves another change to the same plan.
  await planner.write('Purpose', 'Passing');
  const other = await openApp('/app/home', { width: 1280 });
  const elsewhere = new PlannerPage(other);
  await other.getByRole('button', { name: 'Recents' }).click();
  await elsewhere.recentPlan('Wednesday').first().click();
  await elsewhere.edit();
  await elsewhere.write('Venue', 'Hall');
  await elsewhere.save();
  await page.reload();
  await expect(planner.waiting('Wednesday')).toBeVisible();
  await page.getByRole('button', { name: 'Recents' }).click();
  // This time the plan is opened from the list and not from its card, and the unsaved text has to
  // be there all the same.
  await planner.recentPlan('Wednesday').first().click();
  // "Hall" was saved by the second window, "Bibs" was in the version that both started from, and
  // "Passing" was typed only in this one.
  for (const text of ['Hall', 'Bibs', 'Passing']) {
    await expect(planner.editor()).toContainText(text);
  }
});

for (const width of [390, 1280]) {
  test(`a new plan with nothing but a title is kept until it is saved, at ${width} px`, async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { width, menu: true });
    const planner = new PlannerPage(page);
    await planner.begin('Friday', 'Simple');
    await planner.close();
    await expect(planner.waiting('Friday')).toBeVisible();
    await page.reload();
    // On phones, the menu has to be pressed before the card and the list can be reached. On wide
    // windows, the expression is just `false`, and nothing is pressed.
    const turnMenu = async () => width < 768 && new FramePage(page).pressMenu();
    await turnMenu();
    await planner.waiting('Friday').click();
    await planner.save();
    await planner.close();
    // The card stands for unsaved work, so it has to be gone after the save.
    await expect(planner.waiting('Friday')).toHaveCount(0);
    await turnMenu();
    await page.getByRole('button', { name: 'Recents' }).click();
    await expect(planner.recentPlan('Friday')).toBeVisible();
  });
}

test('on a phone, a plan that waits for a drill survives a reload, and can be left offline', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { menu: true });
  page.on('dialog', (dialog) => dialog.accept());
  const planner = new PlannerPage(page);
  await planner.begin('Tuesday', 'Simple');
  await planner.write('Venue', 'Pitch 9');
  await planner.lookForDrill();
  // The heading has the focus when the page for drills is ready, and by then the plan is waiting
  // for its drill.
  await expect(page.locator('h1:focus')).toHaveText(/drills/i);
  await page.reload();
  await new FramePage(page).pressMenu();
  await planner.waiting('Tuesday').click();
  await planner.write('Equipment', 'Cones');
  // The network goes while "Cones" is still unsaved, so "Save & Exit" can't reach the server.
  await page.context().setOffline(true);
  await planner.button('Plan menu').click();
  await page.getByRole('button', { name: 'Close', exact: true }).last().click();
  await page.getByRole('button', { name: 'Save & Exit' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await page.context().setOffline(false);
  // The network is back, but the plan is opened from its card, where the failed save has to have
  // left it.
  await planner.waiting('Tuesday').click();
  // "Pitch 9" was typed before the reload and "Cones" after it, so both steps have to keep their
  // text.
  for (const text of ['Pitch 9', 'Cones']) await expect(planner.editor()).toContainText(text);
  expectedErrors();
});

test('a slow save is sent only once, and a reload during it creates no second plan', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  page.on('dialog', (dialog) => dialog.accept());
  const planner = new PlannerPage(page);
  // Counts the saves in the list of requests, including one whose reply never reached the page.
  const saves = async () =>
    (await requests()).filter(({ address }) => address.includes('Planner/Save.do')).length;
  await planner.begin('Saturday', 'Simple');
  await planner.write('Venue', 'Pitch 1');
  // The server saves the plan at once, but no reply comes before the reload.
  await page.route('**/Planner/Save.do*', (route) => void route.fetch(), { times: 1 });
  // Measure the button before the first click, because it may change while the plan is being
  // saved. The second click then goes to this point, without Playwright's wait for a button that
  // can be pressed.
  const { x, y, width, height } = (await planner.button('Save').boundingBox())!;
  await planner.button('Save').click();
  await expect.poll(saves).toBe(1);
  await page.mouse.click(x + width / 2, y + height / 2);
  await page.reload();
  await planner.waiting('Saturday').click();
  await planner.write('Equipment', 'Cones');
  await planner.save();
  await planner.close();
  // One save came before the reload and one after it. A third would mean that the second click had
  // also sent one.
  expect(await saves()).toBe(2);
  // The page can be used while the plan's picture is created.
  await page.getByRole('button', { name: 'Recents' }).click({ force: true });
  await expect(page.getByText('Updating the plan’s picture')).toHaveCount(0);
  await expect(planner.recentPlan('Saturday')).toBeVisible();
});

test("a text's label stays visible while it is edited, and a plan always has a section and a practice", async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const planner = new PlannerPage(page);
  await planner.begin('Sunday', 'Landscape Standard');
  for (const name of ['Date', 'Venue']) {
    await planner.button(`Edit ${name}`).click();
    const label = planner.editor().locator('planner-edit-inline').getByText(name, { exact: true });
    // The editor doesn't cover the label.
    await label.click({ trial: true });
    await page.keyboard.press('Escape');
  }
  await planner.button('Add Section').click();
  // This finds the first section anew at each use. After "Delete section" below, it stands for the
  // section that came second before.
  const first = planner.editor().locator('lib-planner-section').first();
  await planner.write('Practice Title', 'Only one', first);
  const deletePractice = async () => {
    await first.getByRole('button', { name: /^Delete (the|this) practice/ }).click();
    await page.getByRole('button', { name: 'Ok' }).click();
  };
  await deletePractice();
  // The first section may lose its practice, and the plan still has one.
  await expect(planner.practices()).toHaveCount(1);
  await first.getByRole('button', { name: 'Delete section' }).click();
  await planner.write('Practice Title', 'Last one', first);
  await deletePractice();
  await expect(first).not.toContainText('Last one', { ignoreCase: true });
  // This was the last practice, so an empty one has to take its place: the text is gone, but the
  // count is still 1.
  await expect(planner.practices()).toHaveCount(1);
});

test('a tap next to the texts of a practice shows its controls, and the next tap hides them', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { menu: true });
  const planner = new PlannerPage(page);
  await planner.begin('Sunday', 'Simple');
  // Move the mouse away, because a practice under it would show its controls.
  await page.mouse.move(0, 0);
  const row = planner.practices().first();
  const controls = row.getByRole('button', { name: 'Add diagram' });
  await expect(controls).toHaveCount(0);
  // Measure before the controls are shown, because they may move the button.
  const beside = await boxOf(row.getByRole('button', { name: 'Add a drill' }));
  // The point lies 40 px to the right of the button and 20 px below its top edge. For a button at
  // x 100 with a width of 50, that is x 190, which is beside the texts and not on them.
  const tap = () => page.touchscreen.tap(beside.x + beside.width + 40, beside.y + 20);
  // The third tap checks that the controls can come back after they were hidden.
  for (const count of [1, 0, 1]) {
    await tap();
    await expect(controls).toHaveCount(count);
  }
});

test("the plan doesn't move after the user has added a practice", async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 390, menu: true });
  const planner = new PlannerPage(page);
  await planner.begin('Thursday', 'Simple');
  const sheet = planner.editor().getByRole('article');
  const { x } = await boxOf(sheet);
  const add = planner.button('Add Practice');
  await add.click();
  const places = add.evaluate(async (button) => {
    const seen: number[] = [];
    // Looks at the button once per frame for a second.
    for (const end = performance.now() + 1000; performance.now() < end;) {
      const { top } = button.getBoundingClientRect();
      // Only a changed position is added. The list is empty at first, so the first position always
      // goes in. A button that stays at 600 gives [600], while one that slides to 590 gives at
      // least two entries.
      if (top !== seen.at(-1)) seen.push(top);
      // Without this wait for the next frame, the loop would block the page, and nothing could
      // move.
      await new Promise(requestAnimationFrame);
    }
    return seen;
  });
  expect(await places).toHaveLength(1);
  // The list covers only the height, so the position from the left is compared separately.
  expect((await boxOf(sheet)).x).toBe(x);
});

test('the plan editor uses the full height of a tall window', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280, height: 1000 });
  const planner = new PlannerPage(page);
  await planner.begin('Monday', 'Simple');
  // The height is undefined while the editor has no box, so it is measured again until the editor
  // has opened.
  const height = async () => (await planner.editor().boundingBox())?.height;
  await expect.poll(height).toBeGreaterThan(900);
});

test('after a save, the page below shows the new text and picture, while the user types elsewhere', async ({
  openApp,
  server,
}) => {
  const plan = plans(server.store).find(({ title }) => title === 'Monday: U12 girls');
  // The plan gets its picture even if an image in it can't be loaded.
  plan!.title += ' <img src="gone.png">';
  const page = await openApp('/app/folders', { width: 1280 });
  const folder = new SharingPage(page);
  // `open` looks for a part of the card's text, so what was added to the title doesn't get in the
  // way.
  await folder.open('Monday: U12 girls');
  const summary = page.locator('.slide.active app-session-summary');
  // Reads the address anew at each call, so that the old one can be compared with the new one.
  const picture = () => summary.locator('img').first().getAttribute('src');
  const before = await picture();
  await folder.view();
  const planner = new PlannerPage(page);
  await planner.edit();
  await planner.write('Session Goals', 'Win the ball back');
  await planner.save();
  let endWait = () => {};
  const wait = new Promise<void>((end) => (endWait = end));
  const clearing = 'adminapp/CloudFront/InvalidateCloudFrontObject.do*';
  // Holds this request until `endWait` is called, so that the user is surely typing while the
  // plan's picture is being renewed.
  await page.route(`**/${clearing}`, (route) => wait.then(() => route.continue()));
  // Start to wait before the plan is closed, or the request could be over before anyone listens
  // for it.
  const isClearing = page.waitForRequest(`**/${clearing}`);
  await planner.close();
  const search = await new SearchPage(page).openBox();
  await page.keyboard.type('passing ');
  await isClearing;
  await page.keyboard.type('drills for under twelves', { delay: 25 });
  // The text was typed before and after the request began. If the focus had left the box in
  // between, a part would be missing.
  await expect(search).toHaveValue('passing drills for under twelves');
  endWait();
  await expect(summary).toContainText('Win the ball back');
  // The picture needs a new address, because the browser could show its stored copy for the old
  // one.
  await expect.poll(picture).not.toBe(before);
});

test('while the picture of a plan is created, the user can look at the sports and open another plan', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const planner = new PlannerPage(page);
  await planner.begin('Tuesday', 'Simple');
  await planner.write('Venue', 'Pitch 4');
  await planner.save();
  // Set this up before the plan is closed, so that the response can't be missed.
  const stored = page.waitForResponse(/CreateThumbnails/);
  let goOn = () => {};
  const isReady = new Promise<void>((resolve) => (goOn = resolve));
  // The picture of the first plan stays unfinished until `goOn` is called, which leaves time to
  // open the second plan.
  await page.route(/CreateThumbnails/, async (route) => {
    await isReady;
    await route.continue();
  });
  await planner.close();
  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.locator('app-change-sport').getByRole('button', { name: 'Close' }).click();
  await planner.begin('Wednesday', 'Simple');
  goOn();
  await stored;
  await expect(page.locator('ion-modal.thumbsOnly')).toHaveCount(0);
  // When the picture is done, its own modal has to close, but the editor of the second plan has to
  // stay open.
  await expect(planner.editor()).toBeVisible();
});
