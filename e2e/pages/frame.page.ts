import type { Page } from '@playwright/test';

/** The bars and menus around every signed-in page, on wide windows and on phones. */
export class FramePage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  /** Opens a section from the tab bar or from the phone's round menu. */
  async choose(section: string): Promise<void> {
    const sections = this.page.getByRole('navigation', { name: 'Sections' });
    await sections.getByRole('button', { name: section, exact: true }).click();
  }

  async pressMenu(): Promise<void> {
    await this.page.getByRole('button', { name: 'Menu', exact: true }).click();
  }

  /** Closes the round menu, if it is open, as scrolling does. */
  async foldMenu(): Promise<void> {
    await this.page.locator('app-circular-menu .cover').dispatchEvent('wheel');
  }

  shortcut(name: string) {
    return this.page.locator('app-circular-menu').getByText(name, { exact: true });
  }

  async openSideMenu(): Promise<void> {
    await this.page.getByRole('button', { name: 'Open the menu' }).click();
  }

  sideMenu() {
    return this.page.locator('app-side-menu');
  }

  /**
   * Signs out from the open side menu. Except for school accounts, the button is in the settings.
   */
  async logOut(): Promise<void> {
    const [own, settings] = ['Log Out', 'Settings'].map((name) =>
      this.sideMenu().getByRole('button', { name }),
    );
    await own.or(settings).waitFor();
    if (await own.isVisible()) return own.click();
    await settings.click();
    const menu = this.page.locator('app-user-modal, app-edit-modal-nav-desktop');
    await menu.getByRole('button', { name: /^Log ?out$/i }).click();
  }

  clipboard() {
    return this.page.locator('app-clipboard');
  }

  async pressClipboard(): Promise<void> {
    await this.page.getByRole('button', { name: /^Clipboard/ }).click();
  }

  searchBox() {
    return this.page.getByRole('searchbox', { name: 'Search', exact: true });
  }

  /** Waits until the page has handled the latest reply or press, and nothing moves any more. */
  async settled(): Promise<void> {
    await this.page.evaluate(async () => {
      const idle = () => new Promise((resolve) => requestIdleCallback(resolve));
      await idle();
      const moves = document
        .getAnimations()
        .filter((one) => one.effect?.getComputedTiming().endTime !== Infinity)
        .map((one) => one.finished.catch(() => undefined));
      await Promise.all(moves);
      await idle();
    });
  }

  /** Returns the address after the host. */
  path(): string {
    const { pathname, search } = new URL(this.page.url());
    return pathname + search;
  }
}
