import type { Page } from '@playwright/test';

export interface NewCoach {
  name: string;
  email: string;
  password: string;
}

/** The pages for visitors who are not signed in. */
export class EntryPage {
  readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  path(): string {
    return new URL(this.page.url()).pathname;
  }

  field(label: string) {
    return this.page.getByRole('textbox', { name: label, exact: true });
  }

  button(name: string) {
    return this.page.getByRole('button', { name, exact: true });
  }

  async logIn(email: string, password: string): Promise<void> {
    await this.field('EMAIL').fill(email);
    await this.field('PASSWORD').fill(password);
    await this.button('Log In').click();
  }

  async fillRegistration({ name, email, password }: NewCoach): Promise<void> {
    await this.field('FULL NAME').fill(name);
    await this.field('EMAIL ADDRESS').fill(email);
    await this.field('PASSWORD').fill(password);
    await this.page.getByLabel('WHO?').selectOption('Coach');
    await this.page.getByLabel('WHERE?').click();
    await this.page.getByRole('radio', { name: 'Kenya' }).check();
    await this.button('Ok').click();
  }

  /** Opens the terms and accepts them, which also registers the user if the form is complete. */
  async acceptTerms(): Promise<void> {
    await this.page.getByRole('button', { name: 'Terms of Service' }).click();
    await this.page.getByRole('heading', { name: 'Privacy Policy' }).waitFor();
    await this.button('Agree and Continue').click();
  }

  /** Chooses a sample person in the window that a social network opens. */
  signInBy(network: string, person: string): Promise<void> {
    return this.chooseIn(person, () => this.button(`Sign In With ${network}`).click());
  }

  /** Opens a social network's window by calling `open`, and chooses a person there. */
  async chooseIn(person: string, open: () => Promise<void>): Promise<void> {
    const [chooser] = await Promise.all([this.page.waitForEvent('popup'), open()]);
    // The window closes at once, so the test can't wait for the click to end.
    const button = chooser.getByRole('button', { name: person });
    await button.evaluate((element: HTMLElement) => void setTimeout(() => element.click()));
  }

  /** Returns the text of the open alert. */
  alert(): Promise<string> {
    return this.page.getByRole('alertdialog').innerText();
  }
}
