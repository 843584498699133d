import { DrillPage } from './pages/drill.page.ts';
import { DrillsPage } from './pages/drills.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { expect, test } from './support/test.ts';

const drillsOfTuesday = ['Give and Go into the Circle', 'Four-Corner Push Passing', 'Gates Race'];

for (const width of [390, 1280]) {
  test(`makes a plan of three drills at ${width} px, and finds it again`, async ({ openApp }) => {
    const page = await openApp('/logged-out/login', { user: null, width, menu: true });
    await new EntryPage(page).logIn('coach@kestrova.test', 'practice');
    await expect(page).toHaveURL(/app\/home/);
    const planner = new PlannerPage(page);
    const drills = new DrillsPage(page);
    await planner.begin('Tuesday, under 14', 'Simple');

    for (const [index, title] of drillsOfTuesday.entries()) {
      if (index) await planner.button('Add Practice').click();
      await planner.lookForDrill(index);
      if (!index) await drills.category('Passing & Receiving').click();
      else if (width < 768)
        await page.locator('app-header-toolbar').getByRole('button', { name: 'Back' }).click();
      await drills.drill(title).click();
      await new DrillPage(page).use('Add to Session Plan');
      await planner.insert();
      await expect(planner.practices()).toHaveCount(index + 1);
      await expect(planner.practices().nth(index)).toContainText(title.toUpperCase());
    }
    await planner.write('Time', '15', planner.practices().first());
    await planner.save();
    await planner.close();

    if (width < 768) await new FramePage(page).pressMenu();
    await page.getByRole('button', { name: 'Recents' }).click();
    await planner.recentPlan('Tuesday, under 14').click();
    const plan = page.locator('lib-planner, app-session-mob');
    // Phones show one picture at a time, with its texts.
    const shown = width < 768 ? drillsOfTuesday.slice(0, 1) : drillsOfTuesday;
    for (const title of shown) {
      await expect(plan).toContainText(title, { ignoreCase: true });
    }
  });
}
