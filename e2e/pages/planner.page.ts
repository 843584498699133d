import type { Locator, Page } from '@playwright/test';

/** The plan editor, and the ways to open it. */
export class PlannerPage {
  readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  editor(): Locator {
    return this.page.locator('lib-planner');
  }

  button(name: string | RegExp): Locator {
    return this.editor().getByRole('button', { name, exact: typeof name === 'string' });
  }

  /** Presses the button for a new plan: "Plan" on wide windows, "Create" on phones. */
  async askForNew(): Promise<void> {
    const plan = this.page.getByRole('button', { name: 'Plan', exact: true });
    const create = this.page.locator('app-circular-menu').getByRole('button', { name: 'Create' });
    await plan.or(create).click();
  }

  async begin(title: string, template: string): Promise<void> {
    await this.askForNew();
    const picker = this.page.locator('app-choose-planner-template');
    const inMenu = this.page.getByRole('button', { name: /^Session Plan/ });
    await picker.or(inMenu).waitFor();
    if (await inMenu.isVisible()) await inMenu.click();
    await picker.getByLabel('Title').fill(title);
    await picker.getByRole('button', { name: template }).first().click();
    // The choice of templates stays open below the editor until the editor has appeared.
    await picker.waitFor({ state: 'detached' });
  }

  /** Switches from viewing the plan to editing it. */
  async edit(): Promise<void> {
    await this.button('Plan menu').click();
    await this.page.getByRole('button', { name: 'Edit Plan' }).first().click();
    await this.editor().getByLabel('Editing').waitFor();
  }

  practices(): Locator {
    return this.editor().locator('lib-planner-practice-row');
  }

  /** Opens the library with the button of an empty practice. */
  async lookForDrill(practice = 0): Promise<void> {
    await this.practices().nth(practice).getByRole('button', { name: 'Add a drill' }).click();
    const sources = this.page.locator('app-insert-diagram');
    await sources.getByRole('button', { name: /^Browse/ }).click();
  }

  /** Inserts an item with the texts that are selected at first. */
  async insert(): Promise<void> {
    await this.page.getByRole('button', { name: 'INSERT' }).click();
  }

  /** Changes a text with its Edit button. */
  async write(name: string, text: string, within: Locator = this.editor()): Promise<void> {
    await within
      .getByRole('button', { name: `Edit ${name}`, exact: true })
      .first()
      .click();
    await this.editor().getByRole('textbox', { name, exact: true }).fill(text);
    await this.editor().getByRole('textbox', { name, exact: true }).press('Escape');
  }

  async save(): Promise<void> {
    await this.button('Save').click();
    await this.button('Save').waitFor({ state: 'detached' });
  }

  async close(): Promise<void> {
    await this.button('Close').click();
    await this.editor().waitFor({ state: 'detached' });
  }

  /** The card of a plan that was closed without saving. */
  waiting(title: string): Locator {
    return this.page.getByRole('button', { name: `Back to your plan: ${title}` });
  }

  recentPlan(title: string): Locator {
    return this.page.locator('app-recent-plans').getByRole('button', { name: title });
  }
}
