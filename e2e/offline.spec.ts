import { expect, it } from 'vitest';
import { DrillsPage } from './pages/drills.page.ts';
import { control, expectedErrors, openApp } from './support/browser.ts';

it('tells inside the app that the connection is gone, and when it is back', async () => {
  const page = await openApp('/app/home');
  await page.getByRole('heading').first().waitFor();
  const bar = page.locator('app-off-line');
  await bar.waitFor({ state: 'attached' });
  const height = () => bar.evaluate((element) => element.getBoundingClientRect().height);
  expect(await height()).toBe(0);
  await page.context().setOffline(true);
  await bar.getByText('Offline').waitFor();
  await expect.poll(height).toBe(60);
  await bar.getByRole('button', { name: 'Retry' }).click();
  await bar.getByText('No Internet').waitFor();
  await page.context().setOffline(false);
  await expect.poll(height).toBe(0);
});

it('lets a remembered user in while the server is in trouble', async () => {
  const page = await openApp('/logged-out/login', { user: null });
  await page.getByRole('textbox', { name: 'Email' }).fill('coach@kestrova.test');
  await page.locator('input[type=password]').fill('practice');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect.poll(() => page.url()).toMatch(/\/app\/home$/);
  await page.reload();
  await page.getByRole('heading').first().waitFor();
  const action = 'drills/iphone/app2010/properties.jsp';
  await control('next', { action, status: 500, times: 20 });
  await page.reload();
  await page.getByRole('heading').first().waitFor();
  expect(page.url()).toMatch(/\/app\/home$/);
  expect(expectedErrors().join()).toContain('500');
});

it('shows the drills that were read before where no server is in reach, also after a new start', async () => {
  const page = await openApp('/app/drills/Hockey', { width: 1280 });
  const drills = new DrillsPage(page);
  await drills.category('Passing & Receiving').click();
  await drills.drill('Five Against Two').click();
  await drills.heading('Five Against Two').first().waitFor();
  await page.waitForLoadState('networkidle');
  // The app's own files are on the phone.
  const isAsked = ({ pathname }: URL) => /^\/+(drills|ltad|Login)/.test(pathname);
  await page.route(isAsked, (route) => route.abort('internetdisconnected'));
  await page.reload();
  await drills.drill('Five Against Two').waitFor();
  await drills.heading('Five Against Two').first().waitFor();
  await page.getByText('The five keep the ball with two touches').last().waitFor();
  expectedErrors();
});
