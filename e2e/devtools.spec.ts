/*
 * Signs in on the page at /not-logged-in and opens parts of the app from its buttons and links.
 * Both tests start signed out and use the same password; one compares the page before and after
 * the sign-in, the other goes through a table of screens and the texts they must show. A shared
 * check after each test looks at the errors that were collected and lets just one known kind pass.
 */
import { expect, test } from './support/test.ts';

test.afterEach(({ expectedErrors }) => {
  // Some drills have no prebuilt list of related items, and requesting it fails.
  const others = expectedErrors().filter((line) => !/jsonImport|returned ?code ?500/.test(line));
  expect(others).toEqual([]);
});

test("the developers' page offers no test accounts, and opens editors after a sign-in", async ({
  openApp,
}) => {
  const page = await openApp('/not-logged-in', { user: null, width: 1280 });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Please Login' })).toBeVisible();
  // A further button whose name begins with "Login" would raise the count, so this is what notices
  // test accounts on offer.
  await expect(page.getByRole('button', { name: /^Login/ })).toHaveCount(1);
  await expect(page.getByRole('link', { name: 'Settings Page' })).toHaveCount(0);
  await page.getByLabel('Password').fill('practice');
  await press('Login');
  await expect(page.getByRole('heading', { name: 'Hey Robin Ashdown' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Settings Page' })).toBeVisible();
  await press('Open Planner');
  await expect(page.getByText('Monday: U12 girls').first()).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().click();
  await press('Open Chalkboard');
  await expect(page.getByText('Corner with two runners').first()).toBeVisible();
});

test("the developers' page opens single screens with sample data", async ({ openApp }) => {
  const page = await openApp('/not-logged-in', { user: null, width: 1280 });
  await page.getByLabel('Password').fill('practice');
  await page.getByRole('button', { name: 'Login', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Hey Robin Ashdown' })).toBeVisible();
  await page.getByRole('link', { name: 'Old Home' }).click();
  // Names match as parts of a button's name, since exact isn't set. The text is looked for in the
  // dialog, which proves that the screen has got its data and not just opened.
  const screens: [button: string, shows: string][] = [
    ['othersProfile', 'Maya Thornbury'],
    ['GO: drill', 'Four-Corner Push Passing'],
    ['GO: sport categories', 'Penalty Corners'],
    ['GO: category page', "Tobren's Category"],
    ['GO: session page', 'Monday: U12 girls'],
    ['GO: competition', 'Club Instagram Page'],
    ['GO: level up', 'Level up your profile!'],
  ];
  for (const [button, text] of screens) {
    await page.getByRole('button', { name: button }).click();
    const dialog = page.locator('ion-modal').last();
    await expect(dialog.getByText(text).filter({ visible: true }).first()).toBeVisible();
    // A click outside closes a dialog only after it has finished opening.
    await expect(async () => {
      // The point is near the left edge, beside the dialog. The short timeout ends a failed
      // attempt after two seconds, so that toPass can click again.
      await page.mouse.click(20, 400);
      await expect(page.locator('ion-modal')).toHaveCount(0, { timeout: 2000 });
    }).toPass();
  }
  // The loop has closed this screen, so it is opened once more. Choosing a drill there must close
  // the dialog and leave the viewer on the page.
  await page.getByRole('button', { name: 'GO: category page' }).click();
  await page.locator('ion-modal').getByText('Zig-Zag under Pressure').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.locator('app-drills').first()).toBeVisible();
});
