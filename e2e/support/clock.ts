import { expect, type Locator, type Page } from '@playwright/test';

/**
 * Moves the page's clock until something appears that the app shows only after a while. Open the
 * app with `clock: true`.
 */
export async function advanceClockUntil(page: Page, target: Locator): Promise<void> {
  await expect(async () => {
    await page.clock.fastForward(5000);
    await expect(target).toBeVisible({ timeout: 300 });
  }).toPass();
}
