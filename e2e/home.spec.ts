/*
 * Tests of the home page: its trending feed, the column beside it, the activity feed and the team
 * tab. Many of them open a card in the viewer, disturb the page with a resize, another sport, a
 * late reply or Back, and then check that the user is still at the same place. Where timing
 * matters, a test holds replies back or moves the page's clock forward instead of waiting. Tests
 * that expect failed requests call expectedErrors at their end.
 */
import type { Locator } from '@playwright/test';
import { findAccount } from '../local-server/samples/accounts.ts';
import { FramePage } from './pages/frame.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import { expect, dropReplies, sendEmptyReplies, test } from './support/test.ts';

// Registers the test twice, once for a phone's width and once for a wide window.
for (const width of [390, 1280]) {
  test(`every kind of card opens at ${width} px, and the feed is where it was afterwards`, async ({
    openApp,
    expectedErrors,
  }) => {
    const page = await openApp('/app/home', { width });
    const viewer = page.locator('app-virtual-content-swiper');
    // A drill, a drawing, a question and a plan.
    for (const kind of [
      'app-drill-item',
      'app-community-item',
      'app-answer-item',
      'top-session-item',
    ]) {
      const card = page.locator('app-trending .slot', { has: page.locator(kind) }).first();
      const opener = card.locator('.open');
      // Read before the card is opened, because the viewer is recognised by this title. Upper and
      // lower case may differ between the two.
      const title = await opener.getAttribute('aria-label');
      // The author's name lies on top of the card's button, and pressing it opens nothing.
      for (const author of await card.locator('app-community-profile').all()) await author.click();
      await opener.click();
      await expect(viewer).toContainText(title!, { ignoreCase: true });
      const back = viewer.getByRole('button', { name: /^(Back|Close)$/ });
      // More than one button can match Back or Close. Those inside an inert part of the page and
      // those that are not visible are left out, and the first of the rest is pressed.
      await back.and(page.locator(':not([inert] *)')).locator('visible=true').first().click();
      await expect(viewer).toHaveCount(0);
      // This check doesn't scroll, so it passes only if the feed itself is still at the card.
      await expect(opener).toBeInViewport();
    }
    // Some drills have no prebuilt list of related items, and requesting it fails.
    expectedErrors();
  });
}

test('the column beside the feed is where it was when an item in it is closed', async ({
  openApp,
}) => {
  const page = await openApp('/app/drills', { width: 1280 });
  // The sessions of the week arrive while the item is open.
  let release = () => {};
  // A promise runs its function at once, so release is already the real resolver before any
  // request arrives. All matching requests wait for this one promise.
  const isOpen = new Promise<void>((resolve) => (release = resolve));
  await page.route(/buildFoldersSports/, (route) => isOpen.then(() => route.continue()));
  // The test starts on the drills page so that the route is in place before the home page asks for
  // the sessions.
  await new FramePage(page).choose('Home');
  const column = page.locator('app-desktop-home');
  const recent = column.locator('app-recent-drills-slider .drill').first();
  await expect(recent).toBeVisible();
  const level = column.getByText('Level up your profile!');
  // This is the scroll position that has to survive the opening and closing of the item.
  await level.scrollIntoViewIfNeeded();
  const drill = page.locator('app-trending .open').first();
  await drill.click();
  await expect(column).toBeHidden();
  // Released only once the column is hidden, so that the sessions are added while it can't be
  // seen. For the same reason the next check asks for an attached element and not a visible one.
  release();
  await expect(column.locator('.session').first()).toBeAttached();
  await page.getByRole('button', { name: 'Close' }).first().click();
  await expect(level).toBeInViewport();
  // The drill just opened has become the first of the recent ones, so the column was renewed and
  // still kept its position.
  await expect(recent).toContainText((await drill.getAttribute('aria-label'))!);
});

test("opening the clipboard or another size for a moment doesn't close the item beside the feed", async ({
  openApp,
}) => {
  // The clock is under the test's control, which lets it run the page's timers further down.
  const page = await openApp('/app/home', { width: 1366, clock: true });
  await page.locator('app-trending .open').first().click();
  const viewer = page.locator('app-virtual-content-swiper');
  await expect(viewer).toBeVisible();
  await page.getByRole('button', { name: 'Clipboard' }).first().click();
  await expect(page.locator('app-clipboard')).toBeVisible();
  await expect(viewer).toBeVisible();

  // As on a tablet, when the user changes to another app and back.
  const opened = await viewer.elementHandle();
  for (const width of [1000, 1366]) {
    await page.setViewportSize({ width, height: 800 });
    // The page notices the new size before this observer does.
    await page.evaluate(
      () => new Promise((resolve) => new ResizeObserver(resolve).observe(document.body)),
    );
  }
  // Lets 1.5 seconds of the page's timers pass, so that a closing that was merely delayed would
  // have happened by now.
  await page.clock.runFor(1500);
  expect(await opened?.isVisible()).toBe(true);
});

test('cards and the round menu open sections from a home page without tabs, each only once', async ({
  openApp,
}) => {
  const page = await openApp('/home', { menu: true });
  const frame = new FramePage(page);
  await frame.foldMenu();
  await page.getByRole('button', { name: 'GO TO DRILLS' }).click();
  await expect(page).toHaveURL(/\/app\/drills\/Hockey$/);
  await frame.pressMenu();
  await frame.choose('Plans');
  await expect(page).toHaveURL(/\/app\/plans$/);
  await frame.foldMenu();
  // If a section had been opened twice, one step back would still show the plans. Two steps must
  // lead through drills to the first page.
  await page.goBack();
  await expect(page).toHaveURL(/\/app\/drills\/Hockey$/);
  await page.goBack();
  // The character before the slash must not be a p, which rules out /app/home and accepts the home
  // page without tabs.
  await expect(page).toHaveURL(/[^p]\/home$/);
  await frame.pressMenu();
  await frame.choose('Home');
  await expect(page).toHaveURL(/\/app\/home$/);
  await frame.settled();
  // The same address is checked again after the frame has settled, because a second navigation
  // could follow late.
  await expect(page).toHaveURL(/\/app\/home$/);
});

test('choosing another sport closes the open item and reloads the feed', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const cards = page.locator('app-trending .open');
  // This label stands for the old feed. The viewer must show it before the change of sport, and
  // the first card must have lost it afterwards.
  const former = await cards.first().getAttribute('aria-label');
  await cards.first().click();
  const viewer = page.locator('app-virtual-content-swiper');
  await expect(viewer).toContainText(former!);
  await page.getByRole('button', { name: 'Change sport' }).click();
  await page.getByRole('button', { name: 'Netball' }).click();
  await expect(viewer).toHaveCount(0);
  await expect(cards.first()).not.toHaveAttribute('aria-label', former!);
  await page.getByRole('tab', { name: 'Activity' }).click();
  await expect(page.locator('app-activity-segment')).toContainText('Netball');
  // The check for Netball comes first, because an activity list that is still empty would also
  // contain no Hockey.
  await expect(page.locator('app-activity-segment')).not.toContainText('Hockey');
});

test('a coach invites a colleague, who accepts and later removes the coach', async ({
  control,
  openApp,
}) => {
  await sendEmptyReplies(control, 'UpdateRoleLinks');
  const coach = await openApp('/app/home/myTeam');
  await coach.getByRole('button', { name: 'Add', exact: true }).click();
  await coach.getByLabel('Email').fill('staff@kestrova.test');
  await coach.getByLabel('Name', { exact: true }).fill('Iris');
  await coach.getByRole('button', { name: 'INVITE' }).click();
  await expect(coach.getByText('Invite Sent')).toBeVisible();
  await coach.getByRole('button', { name: /Manage/ }).click();
  await expect(coach.getByText('staff@kestrova.test')).toBeVisible();

  // The second page belongs to the invited colleague and shares the server with the first. It is
  // opened only after the invitation is shown as sent, so that the request is there when the page
  // loads.
  const staff = await openApp('/app/home/myTeam', { user: 'staff@kestrova.test' });
  await staff.getByRole('button', { name: /Manage/ }).click();
  // The tab itself shows the number of requests.
  await expect(staff.getByRole('button', { name: 'My Team 1 request' })).toBeAttached();
  await staff.getByRole('button', { name: 'Accept' }).click();
  // A locator is looked up at each use, so the same one finds the coach after the invitation is
  // accepted and later shows that the entry has gone.
  const colleague = staff.getByRole('button', { name: 'Remove Robin Ashdown' });
  await colleague.click();
  await staff.getByRole('button', { name: 'Yes' }).click();
  await expect(staff.getByText('has been removed from My Team')).toBeVisible();
  await expect(colleague).toHaveCount(0);
});

test('staff remove an item from the feed, and see a message if that fails', async ({
  control,
  openApp,
}) => {
  const page = await openApp('/app/home', { user: 'staff@kestrova.test' });
  const cards = page.locator('app-trending .open');
  const title = await cards.first().getAttribute('aria-label');
  // Works on the first card that has options. After the failed attempt that is still the same
  // card, so the second attempt repeats the removal.
  const remove = async () => {
    await page.getByRole('button', { name: 'Options for staff' }).first().click();
    const item = page.getByRole('button', { name: 'Remove item' });
    await item.click();
    // Wait until the menu has closed, so that the next press can't reach it.
    await expect(item).toHaveCount(0);
  };
  await control('next', { action: 'drills/Trending/RemoveContent.do', body: 'error' });
  await remove();
  await expect(page.getByText('This item could not be removed')).toBeVisible();
  await sendEmptyReplies(control, 'Trending/RemoveContent');
  await remove();
  // The title was read before both attempts, so a different one at the top shows that the item has
  // left the feed.
  await expect(cards.first()).not.toHaveAttribute('aria-label', title!);
});

test("a removed teammate and an unfollowed coach leave the list even if the server's reply is lost", async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home/myTeam');
  await dropReplies(page, /UpdateRoleLinks|UnfollowUser/);
  await page.getByRole('button', { name: /Manage/ }).click();
  await expect(page.getByRole('dialog', { name: 'Team requests' })).toBeVisible();
  // Pressing Manage has brought up the team requests as well, and they have to close before the
  // list can be used.
  await page.keyboard.press('Escape');
  const remove = page.getByRole('button', { name: /^Remove/ });
  // The list can't be used until the requests have closed.
  await remove.first().waitFor();
  // count() doesn't wait, which is why the first button is awaited above. The number is measured
  // and not fixed: with three members, two must remain.
  const members = await remove.count();
  await remove.first().click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByText('has been removed from My Team')).toBeVisible();
  await expect(remove).toHaveCount(members - 1);
  await page.getByRole('tab', { name: 'Following' }).click();
  // Requires a name after the word, so a button labelled only Unfollow is not counted.
  const unfollow = page.getByRole('button', { name: /^Unfollow \w+/ });
  await expect(unfollow).toHaveCount(2);
  await unfollow.first().click();
  // The wait begins before the press, since the response could otherwise arrive unnoticed. It is
  // awaited after the list has become shorter, so the request is finished before the test ends.
  const renewed = page.waitForResponse(/FollowingNotifications/);
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(unfollow).toHaveCount(1);
  await renewed;
  expectedErrors();
});

test('the activity feed opens by itself at the end of the trending feed', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home');
  const card = page.locator('app-trending .open').first();
  await card.click();
  await page.locator('app-virtual-content-swiper').getByRole('button', { name: 'Back' }).click();
  await expect(card).toBeFocused();
  // Cards that load during the scroll make the feed longer, so one scroll may stop short of the
  // end. Each round scrolls again and then waits up to 4 seconds, which is more than the three
  // seconds after which the activity feed opens.
  await expect(async () => {
    await page
      .locator('app-trending ion-content')
      .evaluate((list) =>
        (list as unknown as { scrollToBottom(): Promise<void> }).scrollToBottom(),
      );
    await expect(
      page.locator('app-activity-segment article, app-activity-segment button').first(),
    ).toBeInViewport({ timeout: 4000 });
  }).toPass();
  // One prebuilt file is missing from the samples on purpose.
  expectedErrors();
});

/**
 * Presses a button as soon as the end of the feed is in view. The page does so itself, because the
 * activity feed opens three seconds later and a busy machine might be too slow.
 */
async function pressAtEnd(button: Locator): Promise<void> {
  await button.evaluate(async (element: HTMLElement) => {
    const list = document.querySelector<HTMLElement & { scrollToBottom(): Promise<void> }>(
      'app-trending ion-content',
    )!;
    // Each pass scrolls to the present end and waits for a frame, so that the page can add further
    // cards before the text is looked for again. The loop has no limit of its own and relies on
    // the test's timeout.
    while (!list.textContent!.includes('Loading activity feed...')) {
      await list.scrollToBottom();
      await new Promise(requestAnimationFrame);
    }
    // click() in a script works even on a covered button, so the middle of the button is tested
    // first. With left 100, width 80, top 600 and height 40, the point is (140, 620). A hit on a
    // child of the button counts as well. Outside the window the hit is null, which also raises
    // the error.
    const { left, top, width, height } = element.getBoundingClientRect();
    const hit = document.elementFromPoint(left + width / 2, top + height / 2);
    if (!element.contains(hit)) throw new Error(`The button is under ${hit?.outerHTML}`);
    element.click();
  });
}

test("Back returns to the feed's last card after the user has opened it", async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { clock: true });
  const card = page.getByRole('button', { name: 'GO TO DRILLS' });
  await pressAtEnd(card);
  await expect(page).toHaveURL(/drills/);
  // The card must be seen to disappear first. Otherwise the check after Back could be met by the
  // view that was being left.
  await expect(card).toBeHidden();
  await page.goBack();
  await expect(card).toBeInViewport();
  // Skips the three seconds after which the activity feed would open. The loading text must then
  // be gone and Trending still chosen, which shows that the earlier countdown has no effect after
  // the return.
  await page.clock.fastForward(3000);
  await expect(page.getByText('Loading activity feed...')).toHaveCount(0);
  const shown = page.getByRole('tab', { name: 'Trending' });
  await expect(shown).toHaveAttribute('aria-selected', 'true');
  await expect(card).toBeInViewport();
  // One prebuilt file is missing from the samples on purpose.
  expectedErrors();
});

test('choosing another sport at the end of the feed keeps the activity feed from opening', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { clock: true });
  await expect(page.locator('app-trending .slot').first()).toBeVisible();
  // The list of sports is opened before the scroll because pressAtEnd needs its button in place.
  // The feed is scrolled by script beneath the open list, and Netball is pressed the moment the
  // end appears.
  await page.getByRole('button', { name: 'Change sport' }).click();
  await pressAtEnd(page.getByRole('button', { name: 'Netball' }));
  await expect(page.getByRole('button', { name: 'Change sport: Netball' })).toBeVisible();
  // A card of Netball's feed.
  await expect(page.getByRole('button', { name: 'One-Two Landing' }).first()).toBeVisible();
  // The countdown began in the former sport's feed, so it must not switch tabs in the new one.
  await page.clock.fastForward(3000);
  await expect(page.getByText('Loading activity feed...')).toHaveCount(0);
  const shown = page.getByRole('tab', { name: 'Trending' });
  await expect(shown).toHaveAttribute('aria-selected', 'true');
  // One prebuilt file is missing from the samples on purpose.
  expectedErrors();
});

test('arrow keys choose a tab, and screen readers can use only the upper of two dialogs, then the page again', async ({
  openApp,
}) => {
  const page = await openApp('/app/home/myTeam', { user: 'editor@kestrova.test' });
  const tab = (name: string) => page.getByRole('tab', { name });
  // The Home key goes to the first tab. ArrowLeft from there wraps round to My Team, where the
  // Manage button is.
  await tab('My Team').press('Home');
  await expect(tab('Trending')).toBeFocused();
  await expect(page.getByRole('tabpanel', { name: 'Trending' })).toBeInViewport();
  await page.keyboard.press('ArrowLeft');
  await page.getByRole('button', { name: /Manage/ }).click();
  // Searching by role passes over whatever is hidden from screen readers, so the count tells what
  // they can reach. It is 1 while the first dialog is on top, and 0 once the second lies over it.
  await expect(tab('Following')).toHaveCount(1);
  await page.getByRole('button', { name: 'ADD TEAMMATE' }).click();
  const dialogs = page.locator('ion-modal.show-modal');
  await expect(page.getByLabel('Email')).toBeVisible();
  await expect(tab('Following')).toHaveCount(0);
  const hidden = page.locator('ion-router-outlet[aria-hidden]');
  await expect(hidden).toHaveCount(1);
  // Both dialogs are dismissed in one call, so their closings overlap. Even then the page behind
  // them must lose its aria-hidden, or screen readers could no longer use it.
  await dialogs.evaluateAll((all) =>
    Promise.all(all.map((one) => (one as unknown as { dismiss(): unknown }).dismiss())),
  );
  await expect(dialogs).toHaveCount(0);
  await expect(hidden).toHaveCount(0, { timeout: 3000 });
});

test('the activity feed marks the item shown in the viewer, and keeps it in view', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  // Has to happen before the page loads. Without this entry the account has no record of having
  // opened the activity, and the last check shows that the tab still has no badge.
  delete findAccount(server.store, 'coach@kestrova.test')?.actions['hasOpenedActivity'];
  const page = await openApp('/app/home/activity', { width: 1280 });
  const rows = page.locator('app-activity-segment app-notification-item');
  const viewer = new ViewerPage(page);
  await rows.nth(1).getByRole('button').click();
  // The item at index 1 is open at the start. Each round checks the present row and then moves on,
  // so after eleven presses the row at index 12 is shown, and it must be completely in view.
  for (let shown = 1; shown < 12; shown += 1) {
    await expect(rows.nth(shown)).toHaveAttribute('aria-current', 'true');
    await viewer.next().click();
  }
  await expect(rows.nth(12)).toBeInViewport({ ratio: 1 });
  // The tab's badge is only for users who have not seen the activity for days.
  await expect(page.getByRole('tab', { name: 'Activity' })).toHaveText('Activity');
  // One prebuilt file is missing from the samples on purpose.
  expectedErrors();
});

test('on a phone, Back returns from the viewer to the item shown last in the activity feed', async ({
  expectedErrors,
  openApp,
}) => {
  const page = await openApp('/app/home/myTeam');
  const rows = page.locator('app-team-segment app-notification-item');
  // Waits until the team's list has drawn its rows. They use the same element as the activity
  // feed's, so every locator here names its own segment.
  await expect(rows.first()).toBeVisible();
  await page.getByRole('tab', { name: 'Activity' }).click();
  const general = page.locator('app-activity-segment app-notification-item');
  const viewer = new ViewerPage(page);
  await general.nth(1).getByRole('button').click();
  // Eight presses lead from index 1 to index 9, the row that Back must return to.
  for (let shown = 1; shown < 9; shown += 1) await viewer.next().click();
  await page.goBack();
  await expect(general.nth(9)).toBeInViewport({ ratio: 1 });
  // With the viewer closed, no row may still be marked as the current one.
  await expect(page.locator('app-activity-segment [aria-current]')).toHaveCount(0);
  expectedErrors();
});

test('a notification about the team closes the card that is open over the feed, and is followed only once', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home');
  await page.locator('app-trending .open').first().click();
  await expect(new ViewerPage(page).shown()).toBeVisible();
  await page.getByRole('button', { name: 'Open the menu' }).click();
  await page.getByRole('button', { name: /^Notifications/ }).click();
  await page.getByText('accepted your MyTeam invite').click();
  await expect(page.getByRole('button', { name: /^Manage/ })).toBeInViewport();
  await expect(new ViewerPage(page).slides()).toHaveCount(0);
  // The feed is drawn anew when a tablet is turned.
  const trending = page.getByRole('tab', { name: 'Trending' });
  await trending.click();
  // If the notification were followed again when the feed is redrawn, My Team would replace the
  // tab just chosen. The desktop column is awaited first, so that the tab is checked after the
  // redraw.
  await page.setViewportSize({ width: 1133, height: 744 });
  await expect(page.locator('app-desktop-home')).toBeVisible();
  await expect(trending).toHaveAttribute('aria-selected', 'true');
  expectedErrors();
});

test('a team that did not load can be loaded again', async ({ openApp, expectedErrors }) => {
  const page = await openApp('/app/folders', { width: 1280 });
  // Set up while the folders are open, so that the very first request for the team already fails
  // as if the network were down.
  await page.route(/User\.do.*team/, (route) => route.abort());
  await new FramePage(page).choose('Home');
  await page.getByRole('tab', { name: 'My Team' }).click();
  const errorMessage = page.getByText('Your team could not be loaded');
  await expect(errorMessage).toBeVisible();
  // The route has to go before the next press, or the second attempt would fail like the first.
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('button', { name: /^Manage/ })).toBeVisible();
  await expect(errorMessage).toBeHidden();
  expectedErrors();
});

test('coaches who have no team and follow nobody see how to begin', async ({ openApp }) => {
  const page = await openApp('/app/home/myTeam', { user: 'editor@kestrova.test' });
  await page.getByRole('button', { name: /Manage/ }).click();
  await expect(page.getByRole('button', { name: 'ADD TEAMMATE' })).toBeVisible();
  await page.getByRole('tab', { name: 'Following' }).click();
  // The heading can occur more than once, and the last one is what must be visible.
  await expect(page.getByRole('heading', { name: 'Top Coaches' }).last()).toBeVisible();
});
