/*
 * Checks the viewer that shows drills, plans, answers and drawings one at a time. The address, the
 * counter, the heading and the marked row have to agree while a user swipes, presses the arrows,
 * opens menus or a profile, changes sections or follows a link. The tests act through page objects
 * and wait for one of these signs before the next step, because slides and sections take time to
 * change. For the swipe through a whole category, the expected order comes from the server's own
 * list, with the adverts added.
 */
import type { Page } from '@playwright/test';
import { notify } from '../local-server/notifications/notifications.ts';
import { AnswersPage } from './pages/answers.page.ts';
import { CommunityPage } from './pages/community.page.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlansPage } from './pages/plans.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import { emit } from './support/phone.ts';
import { expect, type OpenApp, type OpenOptions, test } from './support/test.ts';

/**
 * The name is the last part of a drill's address without ".jsp". Waiting for the slide lets
 * callers swipe or read the counter at once.
 */
async function openDrill(openApp: OpenApp, name: string, options?: OpenOptions): Promise<Page> {
  const page = await openApp(`/app/drills/Swimming/front-crawl/${name}.jsp`, options);
  await expect(new ViewerPage(page).shown()).toBeVisible();
  return page;
}

// Runs after each test here and before the fixtures are taken down. Asking for the errors also
// marks failed requests as expected, so one that is reported later doesn't fail the watch.
// Uncaught exceptions are among the returned lines and still fail the test.
test.afterEach(({ expectedErrors }) => {
  // Some drills have no prebuilt list of related items, and requesting it fails.
  const others = expectedErrors().filter((line) => !/jsonImport|returned ?code ?500/.test(line));
  expect(others).toEqual([]);
});

interface ListedDrill {
  /**
   * Has no leading slash; the swipe test puts "/app/" in front to get the drill's address.
   */
  linkHref: string;
  /**
   * May begin with a number and a space, which the heading leaves out.
   */
  pracTitle: string;
}

async function listOf(page: Page): Promise<ListedDrill[]> {
  const address = new URL('/drills/Swimming/front-crawl/jsonIndex.jsp?dec=none', page.url());
  // This request shares the cookies of the page's context, so the server answers it for the same
  // user.
  const reply = await page.request.get(address.href);
  return ((await reply.json()) as { practices: ListedDrill[] }).practices;
}

/** Adds the adverts: one after the second drill, and one after every sixth drill from there. */
const withAdverts = (list: ListedDrill[]): (ListedDrill | undefined)[] =>
  list.flatMap((drill, index) => (index % 6 === 1 ? [drill, undefined] : [drill]));

test('the address and the counter follow while a user swipes through a category', async ({
  openApp,
}) => {
  const page = await openDrill(openApp, 'push-and-glide-S28001');
  const viewer = new ViewerPage(page);
  const drills = new DrillsPage(page);
  // The adverts follow the drills with index 1, 7 and so on. Ten drills thus make twelve slides,
  // with adverts in the third and tenth place.
  const slides = withAdverts(await listOf(page));
  await expect.poll(() => viewer.counter()).toBe('1 / 12');
  for (let index = 1; index < slides.length; index++) {
    // A swipe from right to left goes on to the next slide; from left to right, it goes back.
    await viewer.swipe(300, 90);
    await expect.poll(() => viewer.counter()).toBe(`${index + 1} / 12`);
    const drill = slides[index];
    // An advert has no address of its own, so the last drill's address stays.
    const path = `/app/${(drill ?? slides[index - 1])?.linkHref}`;
    await expect.poll(() => drills.path()).toBe(path);
    const title = drill?.pracTitle.replace(/^\d+ /, '') ?? 'Team management made easy';
    await expect(drills.openDrill()).toHaveText(title);
    // Slides are removed once they have moved out of view.
    await expect.poll(() => viewer.slides().count()).toBeLessThanOrEqual(3);
  }
  // There is no slide after the last one, so this swipe must change nothing. The swipe back then
  // has to reach 11 at once, which shows that the extra one wasn't counted.
  await viewer.swipe(300, 90);
  expect(await viewer.counter()).toBe('12 / 12');
  await viewer.swipe(90, 300);
  await expect.poll(() => viewer.counter()).toBe('11 / 12');
  // The arrows give way to the text that the user scrolls to, but not to the Tab key.
  await viewer.shown().getByRole('heading').first().hover();
  // One round of scrolling may not be enough to move the arrow away. The short timeout ends a
  // failed round soon, and toPass() then scrolls another 90 px.
  await expect(async () => {
    for (let turn = 0; turn < 3; turn++) await page.mouse.wheel(0, 30);
    await expect(viewer.next()).not.toBeInViewport({ timeout: 500 });
  }).toPass();
  // From the previous arrow, one Tab leads to the next one. It has to come back into view when it
  // gets the focus, and Enter then turns from 11 to 12.
  await viewer.previous().focus();
  await page.keyboard.press('Tab');
  await expect(viewer.next()).toBeInViewport({ ratio: 0.9 });
  await page.keyboard.press('Enter');
  await expect.poll(() => viewer.counter()).toBe('12 / 12');
});

test('after a profile was open, the address, the counter and a reload still show the same drill', async ({
  openApp,
}) => {
  const page = await openApp(
    '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle-H21001.jsp',
  );
  const viewer = new ViewerPage(page);
  const drills = new DrillsPage(page);
  const footer = page.locator('app-virtual-content-swiper .foot');
  // Going on to the second drill matters: on the first, a viewer that fell back to its start would
  // go unnoticed.
  await viewer.next().click();
  const title = 'Four-Corner Push Passing';
  await expect(drills.openDrill()).toHaveText(title);
  await expect(page).toHaveURL(/four-corner-push-passing/);
  // Read after the address has changed, or it would still be the first drill's path.
  const path = drills.path();
  await viewer.shown().getByText('Jonas Weir').first().click();
  await expect(page).toHaveURL(/\?profile=/);
  await page.locator('app-settings').getByRole('button', { name: 'Close' }).click();
  await expect(page).not.toHaveURL(/\?profile=/);
  expect(drills.path()).toBe(path);
  await expect(footer).toBeInViewport();
  // The space after the 2 keeps numbers such as 20 from matching.
  expect(await viewer.counter()).toMatch(/^2 /);
  await page.reload();
  await expect(drills.openDrill()).toHaveText(title);
});

test('the counter of an open drawing comes back with its section', async ({ openApp }) => {
  // With this option, openApp() waits until the round menu has opened by itself and leaves folding
  // it to the test, which presses the menu again below.
  const page = await openApp('/app/community', { menu: true });
  const frame = new FramePage(page);
  await frame.foldMenu();
  const footer = page.locator('app-virtual-content-swiper .foot');
  await new CommunityPage(page).cards.first().click();
  await expect(footer).toBeInViewport();
  // Leaves the section and returns to it. Each name is both the menu entry and, in any case of
  // letters, a part of the address to wait for.
  for (const section of ['Home', 'Community']) {
    await frame.pressMenu();
    await frame.choose(section);
    await page.waitForURL(new RegExp(section, 'i'));
    await frame.foldMenu();
  }
  await expect(footer).toBeInViewport();
});

test('in the phone app, a link leads back to the first drill after the user has gone on to the next', async ({
  openApp,
  server,
}) => {
  const first = '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle-H21001.jsp';
  const page = await openApp(first, { phone: true });
  const drills = new DrillsPage(page);
  await page.getByRole('button', { name: 'Continue' }).click();
  await new ViewerPage(page).next().click();
  await expect(page).toHaveURL(/four-corner-push-passing/);
  // The link is the address at which the page was first opened. The app must follow it all the
  // same, since the viewer has moved on since then.
  await emit(page, 'App.appUrlOpen', { url: server.origin + first });
  await expect(drills.openDrill()).toHaveText('Give and Go into the Circle');
});

test('a notification leads back to its item after the user has gone on to the next and to another tab', async ({
  openApp,
  server,
}) => {
  const coach = 4101;
  const by = [4103];
  // Both notifications are stored before the page opens, so they are there when it first asks. The
  // drill's notification isn't added here and has to come from the sample records.
  notify(server.store, coach, { did: 'rated', contentType: 'SessionEntity', by, planId: 100_111 });
  notify(server.store, coach, { did: 'posted', contentType: 'Thread', by, threadId: 52_005 });
  const page = await openApp('/app/home', { width: 1280 });
  const frame = new FramePage(page);
  const items = [
    [new DrillsPage(page).openDrill(), 'Give and Go into the Circle'],
    [new PlansPage(page).heading, 'Treasure for Under-Tens'],
    [new AnswersPage(page).heading, 'How Do You Teach a Press'],
  ] as const;
  // The side menu, when opened again, still shows the notifications.
  await frame.openSideMenu();
  await page.getByRole('button', { name: /^notifications/i }).click();
  await page.keyboard.press('Escape');
  for (const [heading, title] of items) {
    const news = page.locator('app-notification-item', { hasText: new RegExp(title, 'i') });
    // Used twice for each item: first to open it, then to return to it. The second time, the
    // section was left at the next item, so showing its last place again would be wrong.
    const tapNews = async () => {
      await frame.openSideMenu();
      await news.first().click();
      await expect(heading).toContainText(title);
    };
    await tapNews();
    const path = page.url();
    const next = page.locator('.foot:visible').getByRole('button', { name: 'Next' });
    // The page that is being left may still be visible.
    await next.last().click();
    await expect(heading).not.toContainText(title);
    // The test leaves for Home only after both the heading and the address have moved on, so the
    // section really was at another item.
    await expect(page).not.toHaveURL(path);
    await frame.choose('Home');
    await expect(page).toHaveURL(/home/);
    await tapNews();
  }
});

// The keys name the tests and are also the menu entries that are pressed later. Answers starts
// without an open item, so its test opens a thread first.
for (const [section, address] of Object.entries({
  Drills: '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle-H21001.jsp',
  Plans: '/app/plans/Hockey/sessionPlans/treasure-for-under-tens-100111.jsp',
  Answers: '/app/answers',
})) {
  test(`${section} shows the last item again, however the menus over it were closed`, async ({
    openApp,
  }) => {
    const page = await openApp(address, { width: 1280, user: 'jonas@kestrova.test' });
    const frame = new FramePage(page);
    // The locator is evaluated anew at each reading, so title() follows the slides. Hidden
    // headings are left out.
    const shown = new ViewerPage(page).shown().locator('visible=true').getByRole('heading');
    const title = () => shown.first().innerText();
    if (section === 'Answers') {
      const forum = new AnswersPage(page);
      await forum.viewAll('Most Read');
      await forum.open(/How Do You Teach a Press/);
    }
    const openMenu = async () => {
      await frame.openSideMenu();
      await expect(frame.sideMenu()).toBeVisible();
      // The open menu has its own state in the history. Going back before that is set would leave
      // the item instead of closing the menu.
      await page.waitForFunction(() => history.state?.over);
      // Wait until the focus is in the menu. Before that, the Escape key doesn't close it.
      await page.waitForFunction(() => document.activeElement?.closest('ion-menu'));
    };
    // The menu is closed in two ways, first with Escape and then by going back. Between them the
    // viewer moves on, so a wrong step in the history would show up as another address.
    await openMenu();
    await page.keyboard.press('Escape');
    await expect(frame.sideMenu()).toBeHidden();
    const before = [await title(), page.url()];
    await new ViewerPage(page).next().click();
    await expect.poll(title).not.toBe(before[0]);
    await expect(page).not.toHaveURL(before[1]);
    // Taken once both the heading and the address have changed. These values belong to the second
    // item, which has to return at the end.
    const [last, path] = [await title(), page.url()];
    await openMenu();
    await page.goBack();
    await expect(frame.sideMenu()).toBeHidden();
    await expect(page).toHaveURL(path);
    await frame.choose('Home');
    await expect(page).toHaveURL(/home/);
    await frame.choose(section);
    await expect(page).not.toHaveURL(/home/);
    await expect.poll(title).toBe(last);
  });
}

test('quick swipes each turn one slide, without a jump', async ({ openApp }) => {
  // From here, five drills follow each other without an advert.
  const page = await openDrill(openApp, 'catch-up-S28003');
  const viewer = new ViewerPage(page);
  // Watching has to begin before the first swipe; the returned function then gives the jumps seen
  // so far.
  const leaps = await viewer.watchLeaps();
  await viewer.swipe(250, 190, 3);
  // Catch-Up is the fourth slide, after two drills and an advert. Three swipes lead to 7, and
  // three back lead to 4 again.
  await expect.poll(() => viewer.counter()).toBe('7 / 12');
  expect(await leaps()).toEqual([]);
  await viewer.swipe(190, 250, 3);
  await expect.poll(() => viewer.counter()).toBe('4 / 12');
});

test('on a wide screen, the list marks the drill that is shown', async ({ openApp }) => {
  const page = await openDrill(openApp, 'push-and-glide-S28001', { width: 1280 });
  const drills = new DrillsPage(page);
  const viewer = new ViewerPage(page);
  const next = viewer.next();
  // The advert after the second drill doesn't change the marked row.
  for (const title of ['Kick on the Side', 'Kick on the Side', 'Catch-Up', 'Fingertip Drag']) {
    // The counter tells when a press has taken effect. On the advert, the marked row stays the
    // same, so waiting for the row alone would succeed before the slide has turned.
    const before = await viewer.counter();
    await next.click();
    await expect.poll(() => viewer.counter()).not.toBe(before);
    await expect.poll(() => drills.marked()).toBe(title);
  }
  await drills.drill('One Arm').click();
  await expect(drills.openDrill()).toHaveText('One Arm');
  // The narrowest width is 768 px, where the wide layout begins.
  for (const width of [1400, 1024, 768]) {
    await page.setViewportSize({ width, height: 768 });
    // Gives null if the slide isn't visible. Its height then counts as infinite below, so the
    // check fails instead of comparing with 0. A slide at 60 px that is 500 px high needs an arrow
    // at 560 px or lower.
    const slide = await viewer.shown().boundingBox();
    const arrow = await next.boundingBox();
    // The arrow lies below the slide, however far the slide's texts have scrolled.
    expect(arrow?.y).toBeGreaterThanOrEqual((slide?.y ?? 0) + (slide?.height ?? Infinity));
  }
});
