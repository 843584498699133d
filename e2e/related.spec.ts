import { expect, it } from 'vitest';
import { openApp } from './support/browser.ts';

it('opens a profile that the address names over the page, and the next one upon it', async () => {
  const page = await openApp('/app/home?profile=42');
  const pages = page.locator('ion-modal.relatedModal ion-nav#relatedModal > .ion-page');
  await expect.poll(() => pages.count()).toBe(1);
  await page.evaluate(() => {
    history.pushState(null, '', 'app/home?dt=1&profile=43');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await expect.poll(() => pages.count()).toBe(2);
  expect(await page.locator('ion-modal').count()).toBe(1);
  // A tap beside the dialog counts once it has come to rest.
  const tapBeside = async () => {
    await page.mouse.click(200, 10);
    return page.locator('ion-modal').count();
  };
  await expect.poll(tapBeside, { interval: 500 }).toBe(0);
});
