/*
 * Tests how plans are edited and read, above all where the focus goes and what stays in view. New
 * plans start with `begin`, while the sample plan is opened through its folder with `open` and
 * `view`. Tests that need a special plan change the objects in `server.store` directly, either
 * before the app loads them or, to act as another device, while the plan is open. Layouts differ
 * at 768 px, so some tests expect different controls on either side of it.
 */
import { planById } from '../local-server/planner/plan-store.ts';
import { DrillPage } from './pages/drill.page.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

/** Id of the sample plan “Monday: U12 girls”. */
const MONDAY = 100_150;
/** Id of an upright sample drawing. */
const UPRIGHT = 600_005;

for (const width of [390, 1280]) {
  test(`in a long plan at ${width} px, the view and the focus follow to what was added`, async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { width, menu: true });
    const planner = new PlannerPage(page);
    await planner.begin('Tuesday', 'Simple');
    // A simple plan begins with one practice, so the count after the first click is 2. Six clicks
    // make seven practices, enough for the last one to need scrolling.
    for (let count = 2; count <= 7; count++) {
      await planner.button('Add Practice').click();
      await expect(planner.practices()).toHaveCount(count);
    }
    const last = planner.practices().last();
    const title = last.getByRole('button', { name: 'Edit Practice Title' });
    await expect(title).toBeFocused();
    // `ratio: 1` asks for the whole button in view, not just its edge.
    await expect(last.getByRole('button', { name: 'Add a drill' })).toBeInViewport({ ratio: 1 });
    for (const [name, text] of [
      ['Time', '15 min'],
      ['Practice Title', 'Shots'],
    ]) {
      // The first letter follows the press without a pause.
      await last.getByRole('button', { name: `Edit ${name}` }).press('Enter');
      await page.keyboard.type(text);
      // Escape ends the editing but keeps the text, as the next line checks.
      await page.keyboard.press('Escape');
      await expect(last).toContainText(text, { ignoreCase: true });
    }
    // The title was edited last, so its button has to get the focus back.
    await expect(title).toBeFocused();

    // On wide windows, a block with text has a smaller button for drills.
    if (width < 768) await planner.write('Text', 'Six gates', last);

    // The plan opens again with the drill in view.
    await planner.lookForDrill(6);
    // After a change of page, the focus belongs on the new heading, because the element that had
    // it is gone.
    await expect(page.locator('h1:focus')).toHaveText(/drills/i);
    const drills = new DrillsPage(page);
    await drills.category('Passing & Receiving').click();
    await drills.drill('Gates Race').click();
    await new DrillPage(page).use('Add to Session Plan');
    await planner.insert();
    // The drill, the button below it and the focus are checked together: the plan has to come back
    // at the seventh practice and not at its top.
    await expect(last.locator('lib-session-practice')).toBeInViewport({ ratio: 1 });
    await expect(planner.button('Add Practice')).toBeInViewport({ ratio: 1 });
    await expect(title).toBeFocused();

    await last.getByRole('button', { name: 'Add new block' }).click();
    await page.getByLabel('New Block Heading').fill('Variation');
    await page.getByRole('button', { name: 'Add block' }).click();
    const heading = last.getByRole('button', { name: 'Edit Note Heading' });
    // The new block's heading takes the focus, so that the user can go on typing there without
    // looking for it.
    await expect(heading).toBeFocused();
    await expect(heading).toBeInViewport();
    for (const name of ['Move diagram “Gates Race”', 'Delete diagram “Gates Race”'])
      await expect(last.getByRole('button', { name })).toBeVisible();

    // On wide windows, the title is edited where the section's buttons are.
    await planner.button('Edit Section Header').click();
    await expect(planner.button('Delete section')).toHaveCount(width < 768 ? 1 : 0);
  });
}

test('a text that is edited below the page keeps the cursor at a second tap, and is not deleted without a question', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { menu: true });
  const planner = new PlannerPage(page);
  await planner.begin('Tuesday', 'Simple');
  for (const name of ['Text', 'Venue']) {
    const pencil = planner.button(`Edit ${name}`);
    await pencil.click();
    await page.keyboard.type('North pitch');
    // The second press must leave the cursor at the end. If it went to the start, the result would
    // be ", half twoNorth pitch", and the check below would fail.
    await pencil.click();
    await page.keyboard.type(', half two');
    if (name === 'Text') {
      await planner.button('Delete text block').click();
      // Cancelling the question has to leave the text as it was.
      await page.getByRole('button', { name: 'Cancel' }).click();
    } else await page.keyboard.press('Escape');
    // Each round leaves one more copy of the text: one in the text block, then a second one in the
    // venue.
    await expect(planner.editor().getByText('North pitch, half two')).toHaveCount(
      name === 'Text' ? 1 : 2,
    );
  }
});

test('on a tablet, a tap on a drawing or video of a plan shows the buttons that move and delete it', async ({
  openApp,
  server,
}) => {
  // The comma skips the first practice, so this is the second one.
  const [, { columns }] = planById(server.store, MONDAY)!['sections'][0].practices;
  const [diagram] = columns[0].notes[0].sessionPractices;
  delete diagram.practiceVariant;
  // These are the server's own objects, so the app gets a video here when it loads the plan. The
  // first practice keeps its drawing, and the test has one of each kind.
  Object.assign(diagram, { externalFileType: 'youtube', externalFile: 'abc' });
  const page = await openApp('/app/folders', { width: 1024, touch: true });
  const coach = new SharingPage(page);
  await coach.open('Monday: U12 girls');
  await coach.view();
  const planner = new PlannerPage(page);
  await planner.edit();
  // A mouse over the row would show them, too.
  await page.mouse.move(0, 0);
  for (const kind of ['drawing', 'video']) {
    const one = planner
      .editor()
      .locator('lib-session-practice')
      .nth(kind === 'video' ? 1 : 0);
    const buttons = one.getByRole('button', { name: /^(Move|Delete) diagram/ });
    // The buttons must be absent first, or finding them after the tap would prove nothing.
    await expect(buttons).toHaveCount(0);
    const { x, y, width, height } = await boxOf(one);
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    // The kind is given as a message, so that a failure tells which round it was.
    await expect(buttons, kind).toHaveCount(2);
  }
});

test('an open plan shows all its pictures on a phone that has lost the network', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders');
  const coach = new SharingPage(page);
  await coach.open('Monday: U12 girls');
  await coach.view();
  const plan = page.locator('app-session-mob');
  const next = plan.getByRole('button', { name: 'Next practice' });
  await expect(next).toBeEnabled();
  const titles = ['Gates Race', 'Around the Back', 'Over the Press', 'End-Zone Targets'];
  // This function runs in the page, so it can't use variables of the test, such as `titles`.
  const loadedPictures = () =>
    performance.getEntriesByType('resource').filter(({ name }) => name.includes('/thumbs/')).length;
  // Four titles need four pictures. The network may go only when they have been loaded, including
  // those of slides that haven't been in view yet.
  await expect.poll(() => page.evaluate(loadedPictures)).toBe(titles.length);
  await page.context().setOffline(true);
  const picture = plan.locator('.pictures .slide.active app-picture.shown');
  for (const title of titles) {
    await next.press('Enter');
    // The text and the picture are separate rows of slides, and both have to follow the button.
    await expect(plan.locator('.texts .slide.active')).toContainText(title, { ignoreCase: true });
    await expect(picture, title).toBeVisible();
  }
  expectedErrors();
});

test('a phone that wakes up shows what was changed in the open plan on another device', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders');
  const coach = new SharingPage(page);
  await coach.open('Monday: U12 girls');
  await coach.view();
  const plan = page.locator('app-session-mob');
  await plan.getByRole('button', { name: 'Next practice' }).press('Enter');
  const text = plan.locator('.texts .slide.active');
  await expect(text).toContainText('Gates Race', { ignoreCase: true });
  const { practices } = planById(server.store, MONDAY)!['sections'][0];
  // This changes the stored plan without the app's knowledge, as a save on another device would.
  practices[0].title = 'Hall: no gates';
  // The page doesn't really sleep in the test, so the event of a wake-up is sent by hand.
  const wakeUp = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await wakeUp();
  await expect(text).toContainText('Hall: no gates');
  // The new practice goes in above the one in view, which moves from the second slide to the
  // third. If the app kept only the slide's number, it would now show "Added above". The copy gets
  // its own id, because it would otherwise share that of the practice it was made from.
  practices.unshift({ ...practices[1], sectionPracticeId: 1, title: 'Added above' });
  await wakeUp();
  // Texts and pictures have to move to the new place together.
  for (const slide of [text, plan.locator('.pictures .slide.active')])
    await expect(slide).toHaveAttribute('aria-label', '3 of 7');
  await expect(text).toContainText('Hall: no gates');
});

test('a title keeps the focus and each letter while the message about loading is still fading', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const coach = new SharingPage(page);
  await coach.open('Monday: U12 girls');
  await page.evaluate(() => {
    // Keep the browser's own method, which the replacement below still has to call.
    const { animate } = Element.prototype;
    Element.prototype.animate = function (frames, options) {
      // Only animations inside the loading message last a minute, and only if their options are an
      // object that can take a new duration. Others run as usual, so menus don't slow the test
      // down.
      const isSlow = !!this.closest('ion-loading') && typeof options === 'object';
      return animate.call(this, frames, isSlow ? { ...options, duration: 60_000 } : options);
    };
  });
  /** Ends the slow animation that is running, first the one that shows the message. */
  const finishFade = () =>
    page.evaluate(() => {
      const parts = [...document.querySelectorAll('ion-loading, ion-loading *')];
      for (const part of parts) for (const one of part.getAnimations()) one.finish();
      // The number falls to 0 when the message has left the page. A poll can therefore end one
      // animation after another and also see when there are none left.
      return parts.length;
    });
  // Without a wait, there is no message.
  await page.route('**/Planner/Open.do*', async (route) => {
    await page.locator('ion-loading').first().waitFor({ state: 'attached' });
    await route.continue();
  });
  await coach.view();
  const planner = new PlannerPage(page);
  // Keys reach a button even if the message lies over it, while `click` would wait until nothing
  // covers the button.
  await planner.button('Plan menu').press('Enter');
  // The menu moves the focus to its first entry when it has opened.
  await expect(page.locator('ion-popover :focus')).toHaveCount(1);
  await page.getByRole('button', { name: 'Edit Plan' }).press('Enter');
  await planner.button('Edit Title').press('Enter');
  const title = planner.editor().getByRole('textbox', { name: 'Title', exact: true });
  await expect(title).toBeFocused();
  await page.keyboard.type(' on Thurs');
  // More than 0 means that the message was still there while the first letters were typed.
  expect(await finishFade()).toBeGreaterThan(0);
  // It begins to close. On a busy machine, there is another one for the plan's latest version.
  await expect(page.locator('ion-loading').first()).toHaveCSS('pointer-events', 'none');
  await page.keyboard.type('day');
  await expect.poll(finishFade).toBe(0);
  await expect(title).toBeFocused();
  // " on Thurs" was typed under the message and "day" while it closed. A lost letter or a moved
  // cursor would show here.
  await expect(title).toHaveValue('Monday: U12 girls on Thursday');
});

test('on a phone, a plan can be read and mailed with keys alone', async ({ openApp, server }) => {
  const [practice] = planById(server.store, MONDAY)!['sections'][0].practices;
  const [diagram] = practice.columns[0].notes[0].sessionPractices;
  delete diagram.practiceVariant;
  // The upright drawing replaces the first practice's diagram before the app loads the plan.
  diagram.customPractice = { customPracticeId: UPRIGHT };
  const page = await openApp('/app/folders');
  const coach = new SharingPage(page);
  const name = 'Monday: U12 girls';
  await coach.open(name);
  // A screen reader reads the text that an element has when it gets the focus.
  await page.evaluate(() => {
    // `focusin` bubbles, unlike `focus`, so one listener on the document is enough. It stores the
    // text at that moment, and a title that is filled in later doesn't count.
    document.addEventListener('focusin', ({ target }) => {
      document.body.dataset['read'] = (target as Element).textContent;
    });
  });
  await coach.view();
  await expect(page.locator('body')).toHaveAttribute('data-read', name);
  const plan = page.locator('app-session-mob');
  const focused = plan.locator('.texts :focus');
  const next = plan.getByRole('button', { name: 'Next practice' });
  await next.press('Enter');
  await expect(focused).toHaveText(/Gates Race/i);
  await page.keyboard.press('ArrowRight');
  await expect(focused).toHaveText(/Around the Back/i);
  await page.keyboard.press('ArrowLeft');
  await expect(focused).toHaveText(/Gates Race/i);
  // The text has enough room beside the picture when the phone is turned, even if its card was
  // moved down.
  await plan.locator('.texts .slide.active .grip').click();
  await expect(plan.locator('main')).toHaveClass('shrunk');
  await page.setViewportSize({ width: 844, height: 390 });
  const text = plan.locator('.texts .slide.active .content');
  // The turned window is only 390 px high, and the text has to get more than 250 of them. The poll
  // gives the layout time to settle.
  await expect.poll(async () => (await text.boundingBox())?.height).toBeGreaterThan(250);
  await expect(plan.locator('.pictures .slide.active .picture')).toBeInViewport({ ratio: 1 });
  await page.setViewportSize({ width: 390, height: 844 });

  await coach.press('Plan menu');
  await coach.press('Share Plan');
  await page.getByText('Send via Email').click();
  const dialog = page.locator('app-mail-my-team');
  const field = dialog.getByRole('textbox', { name: 'Enter Name or Email' });
  await field.fill('maya');
  // Wait for the suggestion, because the arrow key would have nothing to move to before it is
  // there.
  await expect(dialog.getByRole('status')).toHaveText('1 suggestion');
  await field.press('ArrowDown');
  await page.keyboard.press('Enter');
  const recipients = dialog.getByRole('list', { name: 'Recipients' });
  await expect(recipients).toHaveText('colleague@kestrova.test');
  // The focus has to return to the field, so that the next name can be typed at once.
  await expect(field).toBeFocused();
  await page.setViewportSize({ width: 802, height: 293 });
  // A low window alone must not push the foot out of view. Only the open keyboard may hide it.
  await expect(dialog.locator('app-dialog-foot')).toBeInViewport({ ratio: 1 });
  // As the phone's app does while its keyboard is open.
  await page.locator('html').evaluate(({ classList }) => classList.add('keyboardOpen'));
  await expect(dialog.locator('app-dialog-foot')).toBeHidden();
});
