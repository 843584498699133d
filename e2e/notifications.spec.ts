import { expect, it } from 'vitest';
import { expectedErrors, openApp } from './support/browser.ts';

it('lists what colleagues did, opens it, and remembers what was read', async () => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  const rows = page.locator('app-notification-item');
  const rated = rows.filter({ hasText: 'Maya Thornbury has rated your Hockey drill' });
  await rated.first().waitFor();
  await expect.poll(() => rows.count()).toBeGreaterThan(8);
  const unread = () => page.locator('app-notification-item').getByText('Unread').count();
  expect(await unread()).toBe(8);
  await rated.first().click();
  await page.waitForURL(/\/app\/drills\/Hockey\/passing-and-receiving\/give-and-go/);

  await page.reload();
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await rows.first().waitFor();
  await expect.poll(unread).toBe(7);
  await page.getByRole('button', { name: 'Mark all as read' }).click();
  await expect.poll(unread).toBe(0);
});

it('offers older ones also where nothing is new', async () => {
  const page = await openApp('/app/home', { user: 'editor@kestrova.test', width: 1280 });
  await page.getByRole('button', { name: 'Open the menu' }).click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await page.getByText('You have no notifications').waitFor();
  await page.getByRole('button', { name: 'Load older notifications' }).waitFor();
  expect(await page.getByRole('button', { name: 'Mark all as read' }).isDisabled()).toBe(true);
});

it('asks again for those that did not load', async () => {
  const page = await openApp('/app/home');
  const action = /UnviewedNotifications/;
  await page.route(action, (route) => route.fulfill({ status: 503 }));
  await page.reload();
  await page.getByRole('button', { name: 'Open the menu' }).click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await page.getByText('The notifications did not load.').waitFor();
  await page.unroute(action);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Maya Thornbury').first().waitFor();
  expect(expectedErrors().join()).toContain('UnviewedNotifications');
});

it('closes the menu under what it opens over the page', async () => {
  const page = await openApp('/app/home', { width: 1280 });
  const menu = page.locator('app-notifications');
  await page.getByRole('button', { name: /menu/i }).first().click();
  await page.getByRole('button', { name: /notifications/i }).click();
  await menu.getByText('Corner with two runners').click();
  await page.getByRole('heading', { name: 'Corner with two runners' }).waitFor();
  await menu.waitFor({ state: 'hidden' });
});

it('keeps the keyboard in the menu, there and back', async () => {
  const page = await openApp('/app/home', { width: 1280 });
  const menu = page.getByLabel('Your account');
  const focused = () => page.locator(':focus').getAttribute('aria-label');
  await page.getByRole('button', { name: 'Open the menu' }).press('Enter');
  const bell = menu.getByRole('button', { name: /^Notifications/ });
  await bell.press('Enter');
  await expect.poll(focused).toBe('Back');
  await page.keyboard.press('Enter');
  await expect.poll(focused).toMatch(/^Notifications/);
  await menu.locator('app-notifications').waitFor({ state: 'detached' });
  await page.keyboard.press('Enter');
  // A button that is disabled by its own press loses the focus.
  await menu.getByRole('button', { name: 'Mark all as read' }).press('Enter');
  await expect.poll(() => page.locator(':focus').count()).toBe(0);
  await page.keyboard.press('Escape');
  await expect.poll(focused).toBe('Open the menu');
});
