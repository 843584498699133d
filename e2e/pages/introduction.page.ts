import { expect, type Page } from '@playwright/test';

/**
 * Goes through the introduction for new users to its last slide, and on to the drills. Also closes
 * the assistant's introduction, which appears some time later.
 */
export async function leaveIntroduction(page: Page): Promise<void> {
  const assistant = page.locator('ion-popover.botIntro');
  await page.addLocatorHandler(assistant, () => page.keyboard.press('Escape'));
  const introduction = page.locator('app-onboarding-slides');
  const drills = introduction.getByRole('button', { name: 'DRILLS' });
  await expect(async () => {
    await introduction.getByRole('button', { name: 'NEXT' }).click({ timeout: 2000 });
    await expect(drills).toBeInViewport({ timeout: 500 });
  }).toPass();
  // The focus moves to the last slide, because the Next button disappears there.
  await expect(introduction.getByRole('heading', { name: 'Where to start...' })).toBeFocused();
  await drills.click();
}

/** Answers the questions that a new user's phone asks at its first start. */
export async function answerFirstQuestions(page: Page, sport: string): Promise<void> {
  const sports = page.locator('app-edit-my-sports');
  await sports.getByRole('button', { name: `Add ${sport}`, exact: true }).click();
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await sports.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'CONTINUE' }).click();
}
