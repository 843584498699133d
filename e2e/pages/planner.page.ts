import type { Locator, Page } from '@playwright/test';

/** The plan editor, with the ways into it. */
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

  /** By the button of the frame: wide windows have one, phones choose in the menu of all that can be made. */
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
  }

  /** Goes from looking at the plan to working on it. */
  async edit(): Promise<void> {
    await this.button('Plan menu').click();
    await this.page.getByRole('button', { name: 'Edit Plan' }).first().click();
    await this.editor().getByLabel('Editing').waitFor();
  }

  practices(): Locator {
    return this.editor().locator('lib-planner-practice-row');
  }

  /** Leaves for the library by the button of an empty block. */
  async lookForDrill(practice = 0): Promise<void> {
    await this.practices().nth(practice).getByRole('button', { name: 'Add a drill' }).click();
    const sources = this.page.locator('app-insert-diagram');
    await sources.getByRole('button', { name: /^Browse/ }).click();
  }

  /** Takes an item with the texts that are offered first. */
  async insert(): Promise<void> {
    await this.page.getByRole('button', { name: 'INSERT' }).click();
  }

  /** Writes a text of the page by its pencil, wherever its editor opens. */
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

  /** The card of a plan that was left without a save. */
  waiting(title: string): Locator {
    return this.page.getByRole('button', { name: `Back to your plan: ${title}` });
  }

  recentPlan(title: string): Locator {
    return this.page.locator('app-recent-plans').getByRole('button', { name: title });
  }
}
