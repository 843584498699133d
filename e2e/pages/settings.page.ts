/*
 * Drives the settings in a browser test. `open` has to come first, because it leaves the details
 * modal in view, where `openPage` looks for its buttons. The methods that change the password or
 * email open their own page and then send its form. They return after the last click, without
 * waiting for a result.
 */
import type { Locator, Page } from '@playwright/test';
import { FramePage } from './frame.page.ts';

/** The settings of the user's account. */
export class SettingsPage {
  readonly page: Page;
  readonly details: Locator;
  readonly toast: Locator;
  readonly alert: Locator;

  constructor(page: Page) {
    this.page = page;
    this.details = page.locator('app-details-modal');
    this.toast = page.locator('ion-toast.success-toast');
    // An earlier alert may still be fading out below the open one.
    this.alert = page.getByRole('alertdialog').last();
  }

  /** Opens the settings from the side menu of any page. */
  async open(): Promise<void> {
    const frame = new FramePage(this.page);
    await frame.openSideMenu();
    await frame.sideMenu().getByRole('button', { name: 'Settings' }).click();
    const details = this.page.getByRole('button', { name: 'My Details' });
    // Wait for whichever comes first, because `isVisible` below answers at once. `first` keeps
    // this to one element if both are there.
    await details.or(this.details).first().waitFor();
    if (await details.isVisible()) await details.click();
    await this.details.waitFor();
  }

  button(name: string | RegExp): Locator {
    // Playwright ignores `exact` for a regular expression.
    return this.page.getByRole('button', { name, exact: typeof name === 'string' });
  }

  field(label: string): Locator {
    // Without `exact`, "new password" would also find "confirm new password".
    return this.page.getByRole('textbox', { name: label, exact: true });
  }

  /** Opens a page of the settings, such as "Email" or "Password". */
  async openPage(name: string): Promise<void> {
    // Only the start has to match, so the button may hold more text after its name.
    await this.details.getByRole('button', { name: new RegExp(`^${name}`) }).click();
  }

  async changePassword(from: string, to: string): Promise<void> {
    await this.openPage('Password');
    await this.field('current password').fill(from);
    await this.field('new password').fill(to);
    await this.field('confirm new password').fill(to);
    await this.button('RESET PASSWORD').click();
  }

  async changeEmail(to: string, password: string): Promise<void> {
    await this.openPage('Email');
    await this.field('new email').fill(to);
    await this.field('confirm new email').fill(to);
    await this.field('confirm password').fill(password);
    await this.button('RESET EMAIL').click();
  }

  async deleteAccount(phrase: string): Promise<void> {
    await this.button('Delete Account').click();
    await this.alert.getByRole('textbox').fill(phrase);
    await this.alert.getByRole('button', { name: 'Confirm' }).click();
  }
}
