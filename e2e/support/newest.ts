import type { Locator, Page } from '@playwright/test';

/**
 * Finds the menu or dialog that was opened last. An earlier one of the same kind may still be
 * closing.
 */
export const newest = (page: Page, kind: string): Locator => page.locator(kind).last();
