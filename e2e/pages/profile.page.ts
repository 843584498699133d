/*
 * Finds the name and buttons within the visible settings page, but the bio field and dialogs
 * anywhere in the document.
 */
import type { Locator, Page } from '@playwright/test';

/** The profile of the user or of somebody else. */
export class ProfilePage {
  readonly page: Page;
  readonly shown: Locator;

  constructor(page: Page) {
    this.page = page;
    // Ionic keeps covered pages in the DOM with this class, so a hidden profile could match too.
    this.shown = page.locator('app-settings:not(.ion-page-hidden)');
  }

  button(name: string | RegExp): Locator {
    // Text must match the whole name, including case; Playwright ignores `exact` for patterns.
    return this.shown.getByRole('button', { name, exact: typeof name === 'string' });
  }

  name(): Locator {
    return this.shown.getByRole('heading', { level: 1 });
  }

  bio(): Locator {
    return this.page.getByRole('textbox', { name: 'Your bio' });
  }

  dialogs(): Locator {
    return this.page.locator('ion-modal');
  }
}
