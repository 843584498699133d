import { expect, type Page } from '@playwright/test';

/** Goes through what new users are shown first, to its last slide, and on to the drills. */
export async function leaveIntroduction(page: Page): Promise<void> {
  const introduction = page.locator('app-onboarding-slides');
  const drills = introduction.getByRole('button', { name: 'DRILLS' });
  await expect(async () => {
    await introduction.getByRole('button', { name: 'NEXT' }).click({ timeout: 2000 });
    await expect(drills).toBeInViewport({ timeout: 500 });
  }).toPass();
  await drills.click();
}
