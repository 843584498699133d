/*
 * Checks that Back undoes one thing at a time: whatever lies on top closes first, and only then
 * does the page change. Many tests open an earlier page before the one they examine, so that a
 * Back too many would show up as a wrong page. Things that open over a page get their own entry in
 * the browser's history, marked with `over` in its state, and several tests wait for that mark
 * before they press Back. On a phone, Back is a `backbutton` event on the document, in a browser
 * it is a step in the history.
 */
import type { Locator, Page } from '@playwright/test';
import { plans } from '../local-server/planner/plan-store.ts';
import { sketches } from '../local-server/sketches/sketch.ts';
import { CommunityPage } from './pages/community.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { nativeCalls } from './support/phone.ts';
import { expect, test } from './support/test.ts';

const viewer = (page: Page) => page.locator('app-virtual-content-swiper');
const feed = (page: Page) => page.locator('app-trending .open').first();

/** Something that opens over the page: how to open it, and how to find it. */
type Layer = [open: (page: Page) => Promise<void>, seen: (page: Page) => Locator];

const item: Layer = [(page) => feed(page).click(), viewer];
/**
 * This looks for its button inside the viewer, so it can only be opened after `item`.
 */
const menuOfItem: Layer = [
  (page) => viewer(page).getByRole('button', { name: 'Use this drill' }).first().click(),
  (page) => page.locator('app-interaction-modal'),
];
const account: Layer = [
  (page) => new FramePage(page).openSideMenu(),
  (page) => page.locator('app-side-menu'),
];
/**
 * The button is in the side menu, so `account` has to come before this in a list of layers.
 */
const notifications: Layer = [
  (page) =>
    page
      .locator('app-side-menu')
      .getByRole('button', { name: /^Notifications/ })
      .click(),
  (page) => page.locator('app-notifications'),
];
const search: Layer = [
  (page) =>
    page
      .getByRole('button', { name: /^search/i })
      .first()
      .click(),
  // The panel may still hold its old page for a moment when it opens again.
  (page) => page.locator('app-search-modal').last(),
];

for (const [device, back] of [
  ['browser', (page: Page) => page.goBack().then(() => undefined)],
  [
    'phone',
    (page: Page) => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
  ],
] as const) {
  // Each list runs from the lowest layer to the top one. With two devices and three lists this
  // makes six tests.
  for (const [name, layers] of Object.entries({
    'an item with its menu': [item, menuOfItem],
    'the account menu with the notifications': [account, notifications],
    'the search panel': [search],
  })) {
    test(`Back on a ${device} closes ${name} one by one, before it leaves the home page`, async ({
      expectedErrors,
      openApp,
      server,
    }) => {
      // The folders are loaded first so that the home page has a page before it, which the last
      // Back in a browser must reach.
      const page = await openApp('/app/folders', { phone: device === 'phone' });
      await page.locator('app-folder-card').first().waitFor();
      await page.goto(`${server.origin}/app/home`);
      // On a phone this dialog opens over the home page and has to be answered before anything
      // under it can be pressed.
      if (device === 'phone') await page.getByRole('button', { name: 'CONTINUE' }).click();
      const openAll = async () => {
        for (const [open, seen] of layers) {
          await open(page);
          await expect(seen(page)).toBeVisible();
        }
      };
      await openAll();
      // The entries are numbered before they are reversed, so `index` is still the place in
      // `layers`: for two layers the loop runs with 1 and then 0.
      for (const [index, [, seen]] of [...layers.entries()].reverse()) {
        await back(page);
        await expect(seen(page)).toBeHidden();
        // The layer below must still be there, or one press has closed two. The lowest layer has
        // index 0 and nothing under it to check.
        if (index) await expect(layers[index - 1][1](page)).toBeVisible();
      }
      await expect(feed(page)).toBeVisible();

      // Each press counts, even while the layer above is still closing.
      await openAll();
      if (device === 'phone') {
        // The presses are sent from inside the page, one timer tick apart. Separate calls from the
        // test would take longer and could give a layer the time to finish closing.
        await page.evaluate(async (presses) => {
          for (let press = 0; press < presses; press++) {
            document.dispatchEvent(new Event('backbutton'));
            await new Promise((resolve) => setTimeout(resolve));
          }
        }, layers.length);
      } else {
        for (const index of layers.keys()) {
          await back(page);
          // The next Back waits only until the history stands at the entry of the layer below, not
          // until the upper layer has disappeared. After the last press no such entry is left, so
          // for two layers this waits once.
          if (index < layers.length - 1) await page.waitForFunction(() => history.state?.over);
        }
      }
      for (const [, seen] of layers) await expect(seen(page)).toBeHidden();
      await expect(feed(page)).toBeVisible();
      if (device === 'browser') {
        // With all layers closed, one more Back must leave the page. If a layer had left an entry
        // behind, this press would be used up and the folders would not appear.
        await back(page);
        await expect(page.locator('app-folder-card').first()).toBeVisible();
      }
      // Some drills have no prebuilt list of related items, and requesting it fails.
      expectedErrors();
    });
  }
}

test('Back cancels an item that was tapped and has not appeared yet', async ({ openApp }) => {
  const page = await openApp('/app/plans', { menu: true });
  await new FramePage(page).choose('Home');
  await feed(page).waitFor();
  // Back comes once very soon after the tap and once somewhat later, so that it meets different
  // stages of the opening.
  for (const ms of [50, 400]) {
    // The tap, the pause and Back all run inside the page, which keeps the pause close to the
    // given time.
    await feed(page).evaluate(async (card: HTMLElement, ms) => {
      // A click made by a script doesn't move the focus, so the card is focused by hand. The check
      // below expects the focus there after the item was cancelled.
      card.focus();
      card.click();
      await new Promise((resolve) => setTimeout(resolve, ms));
      history.back();
    }, ms);
    await expect(feed(page)).toBeFocused();
    await expect(viewer(page)).toHaveCount(0);
  }
  // Back was used up by the cancelled item each time, so the app is still at Home. The next Back
  // must then lead straight to the plans, without stopping at a leftover entry.
  await expect(page).toHaveURL(/\/home$/);
  await page.goBack();
  await expect(page).toHaveURL(/\/plans$/);
});

test('Back ends the wait for a plan that loads slowly, and the plan then does not open', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/local/', { width: 1280 });
  let letGo = () => {};
  // The function given to a promise runs at once, so `letGo` is already the real one when the
  // route below is set up.
  const isLetGo = new Promise<void>((resolve) => (letGo = resolve));
  // Holds every request for a plan until `letGo` is called, which keeps the loading overlay on the
  // screen for as long as the test needs.
  await page.route(/Session\.do/, async (route) => {
    await isLetGo;
    await route.continue();
  });
  await page.goto(`${server.origin}/app/home#sessions/Hockey/x/100150`);
  const overlay = page.locator('ion-loading');
  await overlay.waitFor();
  // The request is still held at this point, so the overlay must go because of Back and not
  // because the plan has arrived.
  await page.goBack();
  await expect(overlay).toHaveCount(0);
  await expect(page).toHaveURL(/home/);
  // The wait has to begin before the request is released, or the reply could pass before anyone
  // listens for it.
  const reply = page.waitForResponse(/Session\.do/);
  letGo();
  await reply;
  // Loading another section gives the plan the time to open.
  await new FramePage(page).choose('Community');
  await expect(new CommunityPage(page).cards.first()).toBeVisible();
  await expect(page.locator('ion-loading, lib-planner')).toHaveCount(0);
});

test('Back works right after an editor has closed, and a quick second press loses no typed text', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const planner = new PlannerPage(page);
  const goHome = () => page.getByRole('button', { name: 'Home', exact: true }).click();
  await goHome();
  await planner.begin('Corners', 'Simple');
  await planner.button('Close').click();
  // There is no wait between closing the editor and going back, so Back has to work even if the
  // app is still tidying up after the editor.
  await page.goBack();
  await expect(page.locator('app-folder-card').first()).toBeVisible();
  await expect(page).toHaveURL(/\/folders$/);

  await goHome();
  await page.getByRole('button', { name: 'GIVE US FEEDBACK' }).click();
  const box = page.getByPlaceholder('Give us your feedback...');
  await box.fill('More corners, please');
  // Each press causes two `popstate` events, one for Back and one for the app's return to the
  // entry of the dialog, so two presses make four. `history.back()` takes effect later, so a
  // listener added right after it doesn't miss the event.
  await page.evaluate(async () => {
    const step = () =>
      new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
    for (let press = 0; press < 2; press++) {
      history.back();
      await step();
      // The dialog stays open, so the app returns to its history entry.
      await step();
    }
  });
  await expect(box).toHaveValue('More corners, please');
  await expect(page).toHaveURL(/\/home$/);
});

test('Forward returns to the page that was left with Back, even if an item was open before it', async ({
  openApp,
}) => {
  const page = await openApp('/app/search/passing', { width: 1280 });
  await page.locator('app-search app-drill-card').first().click();
  await expect(viewer(page)).toBeVisible();
  await page.getByRole('button', { name: 'Community', exact: true }).click();
  const community = page.locator('app-community-main, app-community').first();
  await expect(community).toBeVisible();
  // Until the search is hidden, Back would close the item that is open there.
  await expect(page.locator('app-search')).toBeHidden();
  await page.goBack();
  await expect(page.locator('app-search')).toBeVisible();
  // Forward works only while the later entry exists. If the app added a new entry in answer to
  // Back, the browser would drop that entry and this step would lead nowhere.
  await page.goForward();
  await expect(community).toBeVisible();
  await expect(page).toHaveURL(/community/);
});

for (const device of ['browser', 'phone']) {
  test(`Back on a ${device} first closes the editor and keeps its text, then closes the page`, async ({
    openApp,
    server,
  }) => {
    // The identifier is looked up by title in the server's store. Only the phone part below uses
    // it.
    const { customPracticeId } = sketches(server.store).find(({ title }) => title === 'Board 2')!;
    const options = { phone: device === 'phone' };
    const back = (page: Page) =>
      device === 'browser'
        ? page.goBack()
        : page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
    // Loads the folders before the address under test, so that Back has an earlier page to go to.
    // On a phone it also answers the dialog that covers the page at the start.
    const begin = async (address: string, width?: number) => {
      const page = await openApp('/app/folders', { ...options, width });
      await page.locator('app-folder-card').first().waitFor();
      await page.goto(server.origin + address);
      if (options.phone) await page.getByRole('button', { name: 'CONTINUE' }).click();
      return page;
    };

    const forum = new WritingPage(await begin('/app/answers/open/52005'));
    await forum.reply();
    await forum.answerText.fill('Half an answer');
    // The first Back may close only the editor. The answer is then opened again to show that its
    // text was kept, and closed again, before another Back closes the question itself.
    await back(forum.page);
    await expect(forum.editor).toHaveCount(0);
    await forum.reply();
    await expect(forum.answerText).toHaveText('Half an answer');
    await back(forum.page);
    await expect(forum.editor).toHaveCount(0);
    await back(forum.page);
    await expect(forum.thread).toHaveCount(0);

    // The phone goes on with the text editor of a sketch and ends there; the planner below is
    // tested in the browser only.
    if (device === 'phone') {
      const folder = await begin(`/app/folders/990004/${customPracticeId}`);
      const texts = folder.locator('app-sketch-edit-text');
      // Slides that are not in use are marked `inert`, so this picks the edit button of the sketch
      // that can be pressed.
      await folder.locator('app-sketch:not([inert]) .edit').click();
      await expect(texts).toBeVisible();
      await back(folder);
      await expect(texts).toHaveCount(0);
      await expect(viewer(folder)).toContainText('Board 2');
      await back(folder);
      await expect(viewer(folder)).toHaveCount(0);
      return;
    }

    const planner = new PlannerPage(await begin('/app/home', 1280));
    await planner.begin('Corners', 'Simple');
    await planner.button('Edit Venue').click();
    const venue = planner.editor().getByRole('textbox', { name: 'Venue' });
    await venue.fill('Pitch 9');
    // This Back closes only the field for the venue, and the typed value must already be part of
    // the plan. The next one reaches the editor itself, which has unsaved changes and therefore
    // asks first.
    await back(planner.page);
    await expect(venue).toHaveCount(0);
    await expect(planner.editor()).toContainText('Pitch 9');
    await back(planner.page);
    await expect(planner.page.getByRole('alertdialog')).toContainText('Save changes?');
  });
}

test('Back first closes the menu on a page that was opened by its address', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders');
  await page.locator('app-folder-card').first().waitFor();
  await page.goto(`${server.origin}/app/plans`);
  const [open, seen] = account;
  await open(page);
  await expect(seen(page)).toBeVisible();
  // The menu can be visible before it has its own history entry. Back at that moment would leave
  // the plans for the folders.
  await page.waitForFunction(() => history.state?.over);
  await page.goBack();
  await expect(seen(page)).toBeHidden();
  await expect(page).toHaveURL(/\/plans$/);
});

for (const device of ['browser', 'phone']) {
  test(`Back on a ${device} closes the round menu before the question under it`, async ({
    openApp,
  }) => {
    const page = await openApp('/app/answers/open/52005', {
      phone: device === 'phone',
      menu: true,
    });
    if (device === 'phone') {
      // This dialog has closed the menu.
      await page.getByRole('button', { name: 'CONTINUE' }).click();
      await new FramePage(page).pressMenu();
    }
    // The menu may stay in the page when it is closed, so the class is what tells whether it is
    // open.
    const menu = page.locator('app-circular-menu.active');
    const back = async () => {
      // Both devices wait here until the thing on top has its history entry; without it, Back
      // could act on what lies below.
      await page.waitForFunction(() => history.state?.over);
      if (device === 'browser') await page.goBack();
      else await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
    };
    await expect(menu).toHaveCount(1);
    await back();
    await expect(menu).toHaveCount(0);
    await expect(viewer(page)).toBeVisible();

    await new FramePage(page).pressMenu();
    await page.getByRole('button', { name: 'Recents' }).click();
    const recents = page.locator('app-recent-plans');
    await expect(recents).toBeVisible();
    await back();
    await expect(recents).toBeHidden();
    // The recent plans were opened from the menu, so closing them must uncover the menu again and
    // not close both.
    await expect(menu).toHaveCount(1);
  });
}

for (const [name, list] of Object.entries({ 'a question': 'answers', 'a plan': 'plans' })) {
  test(`Back on a phone closes ${name} that was opened by a link, and shows the list`, async ({
    openApp,
    server,
  }) => {
    const plan = plans(server.store).find(
      ({ publicTitle }) => publicTitle === 'Corners, Both Ends',
    );
    // Turns the public address of the plan into the one inside the app: a path that starts with
    // `/drills/` starts with `/app/plans/` afterwards, and the rest stays the same.
    const ofPlan = plan!['publishedSessionUrl'].replace('/drills/', '/app/plans/');
    const address = list === 'plans' ? ofPlan : '/app/answers/open/52005';
    const page = await openApp(address, { phone: true, menu: true });
    await page.getByRole('button', { name: 'CONTINUE' }).click();
    await new FramePage(page).foldMenu();
    await expect(viewer(page).first()).toBeVisible();
    await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
    // The `$` makes sure that the address is that of the list, with no item named after it.
    await expect(page).toHaveURL(new RegExp(`/app/${list}$`));
    // The app was started by the link, so there is no earlier page in it. Back must still lead to
    // the list and not send the app to the background.
    expect(await nativeCalls(page)).not.toContain('App.minimizeApp');
  });
}

test("an item opened by an address doesn't come back after a reload once it is closed", async ({
  openApp,
  server,
}) => {
  const { customPracticeId } = sketches(server.store).find(({ title }) => title === 'Board 2')!;
  const address = `/app/folders/990004/${customPracticeId}`;
  const page = await openApp(address);
  const list = page.locator('app-folder-card').first();
  // The round menu doesn't open by itself if something is pressed while the page loads.
  const pressOften = () => {
    // Only the events are sent, on the window and at no particular place, so they count as a press
    // without pressing a button.
    const press = () =>
      ['pointerdown', 'pointerup'].map((eventType) => dispatchEvent(new Event(eventType)));
    setInterval(press, 20);
  };
  // The init script runs in documents loaded from now on, and the call after it covers the one
  // that is already open. Both are needed, because the test loads several pages.
  await page.addInitScript(pressOften);
  await page.evaluate(pressOften);
  // Go back before the item has appeared.
  await page.evaluate(async () => {
    // Checks on every timer tick for the history entry of the item and goes back as soon as it
    // exists, without waiting for the item to show.
    while (!history.state?.over) await new Promise((resolve) => setTimeout(resolve));
    history.back();
  });
  await expect(page).toHaveURL(/\/folders\/990004$/);
  await page.goto(server.origin + address);
  await expect(viewer(page)).toContainText('Board 2');
  await page.goBack();
  await expect(viewer(page)).toHaveCount(0);
  await expect(page).toHaveURL(/\/folders\/990004$/);
  // The reload starts the app from the address alone, so the item stays away only if closing it
  // also took it out of the address.
  await page.reload();
  await expect(list).toBeVisible();

  await page.goto(`${server.origin}/app/home?profile=2`);
  const profile = page.locator('app-settings');
  await expect(profile).toBeVisible();
  // Back closes the profile only after it has got its own entry in the browser's history.
  await page.waitForFunction(() => history.state?.over);
  await page.goBack();
  await expect(profile).toHaveCount(0);
  await expect(page).toHaveURL(/\/home$/);
  // One Back closed the profile, and a second must reach the folder. An extra entry left by the
  // profile would hold it at Home.
  await page.goBack();
  await expect(list).toBeVisible();
});

for (const [name, address, group] of [
  ['the help centre', '/app/helpCenter', 'Most Read'],
  ['a search', '/app/search/passing', 'SKETCHES'],
  ['the favourites', '/app/favourites', 'SESSIONS'],
]) {
  test(`Back leads from one group of ${name} to all groups, at the same scroll position`, async ({
    openApp,
    server,
    expectedErrors,
  }) => {
    const page = await openApp('/app/folders');
    const folder = page.locator('app-folder-card').first();
    await folder.waitFor();
    await page.goto(server.origin + address);
    const whole = page.getByRole('button', { name: `View All: ${group}` }).last();
    await whole.click();
    // The button must be gone before Back is pressed. Otherwise the check after it could pass on
    // the old view, before the group has opened.
    await expect(whole).toHaveCount(0);
    await page.goBack();
    // Unlike a check for visibility, this fails if the button exists but is scrolled out of sight,
    // so it covers the scroll position too.
    await expect(whole).toBeInViewport();
    await page.goBack();
    await expect(folder).toBeVisible();
    // One of the watched questions no longer exists, and requesting it fails.
    expectedErrors();
  });
}

test('Back leads from a question to its list, and then to the start of the forum', async ({
  openApp,
}) => {
  const page = await openApp('/app/answers');
  const whole = page.getByRole('button', { name: 'View All: Newest' });
  const questions = page.locator('app-answer-search button');
  await whole.click();
  await questions.first().click();
  // The slides next to it may still be active for a moment.
  await expect(page.locator('app-answers:not([inert])').first()).toBeVisible();
  await page.getByRole('button', { name: 'Back', exact: true }).first().click();
  // The start of the forum has this same address, so the questions below are what show that the
  // app is at the list.
  await expect(page).toHaveURL(/\/app\/answers$/);
  await expect(questions.first()).toBeInViewport();
  // The button in the app led from the question to the list; the browser's own Back must now lead
  // from the list to the start.
  await page.goBack();
  await expect(whole).toBeVisible();
});
