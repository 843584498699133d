import { expect, it } from 'vitest';
import { openApp } from './support/browser.ts';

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
