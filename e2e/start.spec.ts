import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { EntryPage } from './pages/entry.page.ts';
import { expectedErrors, openApp } from './support/browser.ts';

const APP = join(import.meta.dirname, '../dist/kestrova/browser');
/** What the built part with the sign-in by social networks holds, and no other part. */
const SIGN_IN = 'async autoSocial(';

it.each(['/', '/kv/'])('opens below %s and again after a reload', async (base) => {
  const page = await openApp(`${base}app/home`);
  for (const _ of ['first', 'reload']) {
    await page.getByRole('heading').first().waitFor();
    expect(new URL(page.url()).pathname).toBe(`${base}app/home`);
    await page.reload();
  }
});

it.each(['/no/such/page', '/kv/nowhere', '/app/home%E0%A4%A', '/app/home%E0;jsessionid=AB?a=1'])(
  'leads home from %s',
  async (address) => {
    const page = await openApp(address);
    await expect.poll(() => page.url()).toMatch(/\/app\/home$/);
    await page.getByRole('heading').first().waitFor();
  },
);

it('leads a visitor to the welcome page, and shows nothing of the signed-in app', async () => {
  const page = await openApp('/', { user: null });
  await page.getByRole('link', { name: 'Log in' }).waitFor();
  expect(new URL(page.url()).pathname).toBe('/welcome');
  expect(await page.locator('ion-menu').count()).toBe(0);
});

it('loads anew when a part of the app is gone, as after the publication of a new version', async () => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('button', { name: /menu/i }).first().click();
  const notifications = page.getByRole('button', { name: /notifications/i });
  await notifications.waitFor();
  await page.route('**/*.js', (route) => route.fulfill({ status: 404 }), { times: 1 });
  await Promise.all([page.waitForEvent('load'), notifications.click()]);
  await page.getByRole('heading').first().waitFor();
  expect(expectedErrors().join()).toContain('Failedtofetchdynamicallyimported');
});

it('lets in a user of a social network whose sign-in does not load, while the session lives', async () => {
  const entry = new EntryPage(await openApp('/logged-out/login', { user: null }));
  await entry.signInBy('Google', 'Robin Ashdown');
  await expect.poll(() => entry.path()).toBe('/app/home');
  await entry.page.waitForLoadState('networkidle');
  const signIn = readdirSync(APP).find(
    (name) => name.endsWith('.js') && readFileSync(join(APP, name), 'utf8').includes(SIGN_IN),
  );
  await entry.page.route(`**/${signIn}`, (route) => route.fulfill({ status: 404 }));
  await entry.page.reload();
  await entry.page.getByRole('heading').first().waitFor();
  expect(entry.path()).toBe('/app/home');
  expect(expectedErrors().join()).toContain('startuploginfailed');
});
