/*
 * Plays the part of a phone's notification service: the tests emit the events that the native side
 * would send, and read the calls that the app makes to it. The order matters, because the app asks
 * for permission only after the user agrees, and sends a token to the server only after a
 * registration event. The taps come last, with a menu and an item left open for them to clear
 * away.
 */
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import { emit, nativeCalls } from './support/phone.ts';
import { expect, test } from './support/test.ts';

test('a phone registers for notifications at each sign-in, and a tap on one opens its page', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/app/home', { phone: true });
  await expect(page.getByRole('heading', { name: 'Don’t Miss Out!' })).toBeVisible();
  expect(await nativeCalls(page)).not.toContain('PushNotifications.requestPermissions');
  await expect.poll(() => nativeCalls(page)).toContain('SplashScreen.hide');
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  await expect.poll(() => nativeCalls(page)).toContain('PushNotifications.register');
  // No real device answers the registration, so the token is supplied here.
  await emit(page, 'PushNotifications.registration', { value: 'sample:token' });
  const registered = async () =>
    (await requests()).filter(({ address }) => address.includes('RegisterToken.do')).length;
  await expect.poll(registered).toBe(1);
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await frame.logOut();
  const entry = new EntryPage(page);
  await expect.poll(() => entry.path()).toBe('/welcome');
  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('coach@kestrova.test', 'practice');
  await expect.poll(() => nativeCalls(page)).toContain('PushNotifications.register');
  await emit(page, 'PushNotifications.registration', { value: 'next:token' });
  // The count covers the whole test, so 2 means one more registration after the second sign-in.
  await expect.poll(registered).toBe(2);
  const tap = (ch: string) =>
    emit(page, 'PushNotifications.pushNotificationActionPerformed', {
      notification: { data: { ch } },
    });
  const viewer = new ViewerPage(page);
  await page.locator('app-trending .open').first().click();
  await expect(viewer.shown()).toBeVisible();
  // The menu is left open above the item, so the tap has to close it as well as change the page.
  await frame.openSideMenu();
  await expect(frame.sideMenu()).toBeVisible();
  await tap('public/Hockey');
  await expect.poll(() => page.url()).toContain('/app/community');
  await expect(frame.sideMenu()).toBeHidden();
  // The item that is still open at Home must not cover the team.
  await tap('myTeam');
  await expect(page.getByRole('button', { name: /^Manage/ })).toBeInViewport();
  await expect(viewer.slides()).toHaveCount(0);
});
