import { expect, type Page } from '@playwright/test';

type Popover = HTMLElement & { dismiss(): Promise<boolean> };

/**
 * Goes through the introduction for new users to its last slide, and on to the drills. "Close"
 * leads back to the page that they had opened instead, unless that is the home page. Also closes the
 * assistant's introduction, which appears some time later.
 */
export async function leaveIntroduction(page: Page, way = 'DRILLS'): Promise<void> {
  // An introduction that can't open yet is already on the page, but hidden.
  const assistant = page.locator('ion-popover.botIntro').filter({ visible: true });
  // Don't press Escape here, because it could close a dialog that the test has just opened.
  await page.addLocatorHandler(assistant, async () => {
    await assistant.evaluateAll(([popover]) => (popover as Popover | undefined)?.dismiss());
  });
  const introduction = page.locator('app-onboarding-slides');
  const end = introduction.getByRole('button', { name: way });
  const next = introduction.getByRole('button', { name: 'NEXT' });
  await expect(introduction).toBeVisible();
  await expect(async () => {
    // The last slide has no Next button. It may still be sliding in, so check again without a press.
    if (await next.isVisible()) await next.click({ timeout: 2000 });
    await expect(end).toBeInViewport({ timeout: 500 });
  }).toPass();
  // The focus moves to the last slide, because the Next button disappears there.
  await expect(introduction.getByRole('heading', { name: 'Where to start...' })).toBeFocused();
  await end.click();
}

/** Answers the questions that a new user's phone asks at its first start. */
export async function answerFirstQuestions(page: Page, sport: string): Promise<void> {
  const sports = page.locator('app-edit-my-sports');
  await sports.getByRole('button', { name: `Add ${sport}`, exact: true }).click();
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await sports.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'CONTINUE' }).click();
}
