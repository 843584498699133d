import { expect, type Page } from '@playwright/test';

/**
 * Goes through what new users are shown first, to its last slide, and on to the drills. The assistant
 * introduces itself some time later: that is closed when it comes.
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
  await drills.click();
}

/** Answers what a new account's phone asks at its first start, in whatever order it asks. */
export async function answerFirstQuestions(page: Page, sport: string): Promise<void> {
  const button = (name: string) =>
    page.locator('ion-modal').getByRole('button', { name, exact: true });
  await button('CONTINUE').waitFor();
  await button(`Add ${sport}`).waitFor();
  await expect(async () => {
    for (const name of ['CONTINUE', `Add ${sport}`, 'Close']) {
      const press = button(name).click({ timeout: 500 });
      await press.catch(() => undefined);
    }
    await expect(page.locator('ion-modal')).toHaveCount(0, { timeout: 500 });
  }).toPass();
}
