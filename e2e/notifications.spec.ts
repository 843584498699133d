/*
 * Checks the notifications in the app's menu: opening and reading them, loading more, trying again
 * after a failure, and keeping the focus in place. The tests open the menu and then the list, and
 * some change the server's answers by routing requests for `UnviewedNotifications`. What was read
 * is checked again after a reload, so that it has to be stored and not just shown.
 */
import { untilQuiet } from './support/quiet.ts';
import { expect, test } from './support/test.ts';

test('a user sees what colleagues did and opens it, and read notifications stay read', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  const rows = page.locator('app-notification-item');
  const rated = rows.filter({ hasText: 'Maya Thornbury has rated your Hockey drill' });
  await expect(rated.first()).toBeVisible();
  // More than 8 rows with 8 unread means that read ones are listed too. Waiting for them keeps the
  // count below from being taken too early.
  await expect.poll(() => rows.count()).toBeGreaterThan(8);
  const unread = () => page.locator('app-notification-item').getByText('Unread').count();
  expect(await unread()).toBe(8);
  await rated.first().click();
  await page.waitForURL(/\/app\/drills\/Hockey\/passing-and-receiving\/give-and-go/);

  await page.reload();
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await expect(rows.first()).toBeVisible();
  // One less than before, because opening the rated drill has marked its notification as read.
  await expect.poll(unread).toBe(7);
  await page.getByRole('button', { name: 'Mark all as read' }).click();
  await expect.poll(unread).toBe(0);
  // A reload could cut off the request that stores the marks, so it waits until the requests have
  // ended.
  await untilQuiet(requests);
  await page.reload();
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  // Before the list is drawn the number of unread ones is 0 as well, so a row has to be there
  // first.
  await expect(rows.first()).toBeVisible();
  expect(await unread()).toBe(0);
});

test('a long list of notifications is drawn as far as the user scrolls', async ({ openApp }) => {
  const page = await openApp('/app/home');
  await page.route(/UnviewedNotifications/, async (route) => {
    // The real reply is kept and just its list is replaced, by 100 copies of the first entry. They
    // get the ids 1 to 100, so that the app can tell them apart.
    const response = await route.fetch();
    const reply = await response.json();
    const [first] = reply.notifications;
    const copy = (_: unknown, index: number) => ({
      ...first,
      interactionNotificationId: index + 1,
    });
    reply.notifications = Array.from({ length: 100 }, copy);
    await route.fulfill({ json: reply });
  });
  await page.reload();
  await page.getByRole('button', { name: 'Open the menu' }).click();
  await page.getByRole('button', { name: /notifications/i }).click();
  const rows = page.locator('app-notification-item');
  await rows.nth(9).waitFor();
  // The tenth row is there, but far fewer than 100 may be drawn before the user scrolls.
  expect(await rows.count()).toBeLessThan(40);
  // Each try scrolls to the row that is last at that moment, which makes the app draw more. It
  // ends when there are more than 100: the copies and at least one older notification.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded();
    // Those that were read before follow by themselves.
    expect(await rows.count()).toBeGreaterThan(100);
  }).toPass({ intervals: [100] });
});

test('older notifications can be loaded even if there are no new ones', async ({ openApp }) => {
  const page = await openApp('/app/home', { user: 'editor@kestrova.test', width: 1280 });
  await page.getByRole('button', { name: 'Open the menu' }).click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await expect(page.getByText('You have no notifications')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Load older notifications' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Mark all as read' })).toBeDisabled();
});

test('notifications that did not load can be loaded again', async ({ openApp, expectedErrors }) => {
  const page = await openApp('/app/home', { clock: true });
  const action = /UnviewedNotifications/;
  await page.route(action, (route) => route.fulfill({ status: 503 }));
  // The first request comes from the menu button, the second from the list.
  for (const ask of [
    () => page.reload(),
    async () => {
      await page.getByRole('button', { name: 'Open the menu' }).click();
      await page.getByRole('button', { name: /notifications/i }).click();
    },
  ]) {
    // The wait is set up before the request is caused, or a quick response could be missed.
    const refusal = page.waitForResponse(action);
    await ask();
    // Both requests have to be refused before the message is looked for; otherwise a later one
    // could still be on its way.
    await refusal;
  }
  await expect(page.getByText('The notifications did not load.')).toBeVisible();
  await page.unroute(action);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('Maya Thornbury').first()).toBeVisible();

  await page.route(action, (route) => route.fulfill({ status: 500 }));
  // Moves the page's clock on by two minutes, after which the app has asked again by itself. The
  // list is already filled by then, so another message appears than after the first failure.
  await page.clock.fastForward('02:00');
  await expect(page.getByText('New notifications did not load.')).toBeVisible();
  await page.unroute(action);
  const reply = page.waitForResponse(action);
  await page.getByRole('button', { name: 'Try again' }).click();
  // Waits for the new reply, so that the message is checked after the server has answered and not
  // just after the click.
  await reply;
  await expect(page.getByText('New notifications did not load.')).toHaveCount(0);
  // The refused requests must show up among the errors that were collected.
  expect(expectedErrors().join()).toContain('UnviewedNotifications');
});

test('opening a drawing from a notification closes the menu', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const menu = page.locator('app-notifications');
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await menu.getByText('Corner with two runners').click();
  await expect(page.getByRole('heading', { name: 'Corner with two runners' })).toBeVisible();
  // The heading alone is not enough: the drawing could have opened behind a menu that is still
  // there.
  await expect(menu).toBeHidden();
});

test('the focus stays in the menu when the notifications open and close', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const menu = page.getByLabel('Your account');
  // Reads the label of whatever has the focus at that moment. It is polled below, because the
  // focus may move a little after the key.
  const focused = () => page.locator(':focus').getAttribute('aria-label');
  await page.getByRole('button', { name: 'Open the menu' }).press('Enter');
  const bell = menu.getByRole('button', { name: /^Notifications/ });
  await bell.press('Enter');
  await expect(menu.getByRole('heading', { name: 'Notifications' })).toBeFocused();
  await menu.getByRole('button', { name: 'Back' }).press('Enter');
  await expect.poll(focused).toMatch(/^Notifications/);
  await expect(menu.locator('app-notifications')).toHaveCount(0);
  // Pressed without naming a button: the focus is on the bell, so this opens the list again.
  await page.keyboard.press('Enter');
  // A button that is disabled by its own press keeps the focus.
  const read = menu.getByRole('button', { name: 'Mark all as read' });
  await read.press('Enter');
  await expect(read).toBeDisabled();
  await expect(read).toBeFocused();
  await page.keyboard.press('Escape');
  await expect.poll(focused).toBe('Open the menu');
  await page.keyboard.press('Enter');
  // The list was still open when Escape closed the menu, so its Back button is there again as soon
  // as the menu opens.
  await menu.getByRole('button', { name: 'Back' }).press('Enter');
  // The whole label must match now, whereas the earlier check looked just at its beginning; in
  // between, all notifications were marked as read.
  await expect.poll(focused).toBe('Notifications');
});

test('a notification about a rating opens the rated plan', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await page.locator('app-notification-item', { hasText: 'Monday: U12' }).click();
  // The plan opens in a dialog, so its content is looked for there and not in the page behind it.
  await expect(page.locator('ion-modal').getByText('Gates Race').first()).toBeVisible();
});
