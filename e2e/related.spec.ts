/*
 * Checks that profiles named in the address stack up inside a single dialog, and that one click
 * beside it closes them all.
 */
import { expect, test } from './support/test.ts';

test('a profile named in the address opens over the page, and the next one over the first', async ({
  openApp,
}) => {
  const page = await openApp('/app/home?profile=42');
  const pages = page.locator('ion-modal.relatedModal ion-nav#relatedModal > .ion-page');
  await expect(pages).toHaveCount(1);
  await page.evaluate(() => {
    history.pushState(history.state, '', 'app/home?dt=1&profile=43');
    // `pushState` fires no event by itself, so the app is told of the new address by hand.
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await expect(pages).toHaveCount(2);
  await expect(page.locator('ion-modal')).toHaveCount(1);
  // A click outside the dialog counts only after the dialog has finished opening.
  const tapBeside = async () => {
    await page.mouse.click(200, 10);
    return page.locator('ion-modal').count();
  };
  await expect.poll(tapBeside, { intervals: [500] }).toBe(0);
});
