import { describe, expect, it } from 'vitest';
import { FramePage } from './pages/frame.page.ts';
import { control, expectedErrors, openApp } from './support/browser.ts';

describe('the tabs', () => {
  it('keep each section where it was left, and lead back to the start of the drills', async () => {
    const page = await openApp('/app/drills/Hockey', { width: 1280 });
    const frame = new FramePage(page);
    await page.getByRole('link', { name: 'Dribbling', exact: true }).click();
    await expect.poll(() => frame.place()).toBe('/app/drills/Hockey/dribbling');
    await frame.choose('Plans');
    await expect.poll(() => frame.place()).toBe('/app/plans');
    await frame.choose('Drills');
    await expect.poll(() => frame.place()).toBe('/app/drills/Hockey/dribbling');
    await frame.choose('Drills');
    await expect.poll(() => frame.place()).toBe('/app/drills/Hockey');
  });

  it('remember the page that a reload began with', async () => {
    const page = await openApp('/app/drills/Hockey/dribbling', { width: 1280 });
    const frame = new FramePage(page);
    await page.getByRole('heading', { name: 'Dribbling' }).first().waitFor();
    await frame.choose('Home');
    await expect.poll(() => frame.place()).toBe('/app/home');
    await frame.choose('Drills');
    await expect.poll(() => frame.place()).toBe('/app/drills/Hockey/dribbling');
  });

  it('reach every section on a wide window', async () => {
    const page = await openApp('/app/home', { width: 1280, height: 900 });
    const frame = new FramePage(page);
    for (const name of [
      'Drills',
      'Plans',
      'Community',
      'Answers',
      'Folders',
      'Favourites',
      'Home',
    ]) {
      await frame.choose(name);
      await expect.poll(() => frame.place()).toMatch(`/app/${name.toLowerCase()}`);
    }
    await page.getByRole('link', { name: 'FAQS TUTORIALS' }).click();
    await expect.poll(() => frame.place()).toBe('/app/helpCenter');
  });
});

it('the round menu of phones starts open and reaches every section', async () => {
  const page = await openApp('/app/home', { menu: true });
  const frame = new FramePage(page);
  for (const name of ['Drills', 'Plans', 'Community', 'Answers', 'Home']) {
    await frame.choose(name);
    await expect.poll(() => frame.place()).toMatch(`/app/${name.toLowerCase()}`);
  }
  const shortcuts = { Favourites: 'favourites', Folders: 'folders', FAQs: 'helpCenter' };
  for (const [name, place] of Object.entries(shortcuts)) {
    await frame.shortcut(name).click();
    await expect.poll(() => frame.place()).toBe(`/app/${place}`);
    await frame.pressMenu();
  }
});

describe('the side menu', () => {
  it('opens over the page, and gives the focus back when it closes', async () => {
    const page = await openApp('/app/home');
    const frame = new FramePage(page);
    await frame.openSideMenu();
    await frame.sideMenu().getByText('Robin Ashdown').waitFor();
    await page.keyboard.press('Escape');
    await frame.sideMenu().waitFor({ state: 'hidden' });
    const focused = page.locator(':focus');
    await expect.poll(() => focused.getAttribute('aria-label')).toBe('Open the menu');
  });

  it('says when the server did not log out, and tries again', async () => {
    const page = await openApp('/app/home', { width: 1280 });
    const frame = new FramePage(page);
    await control('next', { action: 'drills/LogoutAction.do', status: 503, times: 1 });
    await frame.openSideMenu();
    await frame.sideMenu().getByRole('button', { name: 'Log Out' }).click();
    const alert = page.getByRole('alertdialog');
    await alert.getByText('You are still signed in').waitFor();
    expect(expectedErrors().join()).toContain('LogoutAction');
    await alert.getByRole('button', { name: 'Try again' }).click();
    await expect.poll(() => frame.place()).toBe('/welcome');
    await page.goto(new URL('/app/home', page.url()).href);
    await expect.poll(() => frame.place()).toBe('/welcome');
  });
});

describe('the panel at the right edge', () => {
  it('shows the clipboard beside a wide page, which stays in use, until another page opens', async () => {
    const page = await openApp('/app/drills/Hockey', { width: 1400 });
    const frame = new FramePage(page);
    await frame.pressClipboard();
    await frame.clipboard().waitFor();
    expect(await page.locator('html.clipboardOpen').count()).toBe(1);
    await frame.searchBox().fill('3 v 2 / what? #1 (50%)');
    await page.keyboard.press('Enter');
    await expect
      .poll(() => decodeURIComponent(frame.place()))
      .toBe('/app/search/3 v 2 / what? #1 (50%)');
    await frame.clipboard().waitFor({ state: 'hidden' });
    expect(await page.locator('html.clipboardOpen').count()).toBe(0);
  });

  it('opens by itself without taking the text of who types', async () => {
    const clipboard = 'drills/Planner/Open.do';
    await control('next', { action: clipboard, delayMs: 1500, times: 1 });
    const page = await openApp('/app/home', { width: 1280, user: 'colleague@kestrova.test' });
    const frame = new FramePage(page);
    await frame.searchBox().click();
    await page.keyboard.type('reverse ');
    await frame.clipboard().waitFor();
    await page.keyboard.type('stick');
    await page.locator('app-right-menu .open').waitFor();
    await page.keyboard.type('s');
    expect(await frame.searchBox().inputValue()).toBe('reverse sticks');
  });

  it('gives the round menu back also when the phone was turned meanwhile', async () => {
    const page = await openApp('/app/home', { user: 'colleague@kestrova.test' });
    const roundMenu = page.getByRole('button', { name: 'Menu', exact: true });
    await page.locator('app-right-menu .open').waitFor();
    await roundMenu.waitFor({ state: 'hidden' });
    await page.setViewportSize({ width: 844, height: 390 });
    await page.locator('app-clipboard').getByRole('button', { name: 'Close' }).click();
    await new FramePage(page).clipboard().waitFor({ state: 'hidden' });
    await page.setViewportSize({ width: 390, height: 844 });
    await roundMenu.waitFor();
  });

  it('closes by the second of two quick presses', async () => {
    const page = await openApp('/app/home', { width: 1280 });
    const frame = new FramePage(page);
    await frame.pressClipboard();
    await frame.pressClipboard();
    await frame.clipboard().waitFor({ state: 'hidden' });
    await expect.poll(() => page.locator('html.clipboardOpen').count()).toBe(0);
  });
});

it('popular searches open as one search, whatever they hold', async () => {
  const page = await openApp('/app/home', { width: 1280 });
  const frame = new FramePage(page);
  await frame.searchBox().click();
  await page.getByRole('button', { name: '1v1 / 2v1' }).click();
  await expect.poll(() => frame.place()).toBe('/app/search/1v1%20%2F%202v1');
});

it('a picture from a folder is cropped, kept and shown everywhere at once', async () => {
  const page = await openApp('/app/home', { width: 1280, user: 'facebook-559012' });
  const portraits = () =>
    page.locator('app-profile-thumb .portrait').evaluateAll((pictures: HTMLImageElement[]) => {
      const names = pictures.map(({ src, naturalWidth }) => naturalWidth && src.split(/-\d+_/)[0]);
      return [...new Set(names)].join();
    });
  await page.getByRole('button', { name: 'Change your picture' }).click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'From Folder' }).click();
  await (await chooser).setFiles('src/assets/gfx/bg1.jpg');
  await page.getByRole('button', { name: 'Done' }).click();
  await expect.poll(portraits).toMatch(/^[^,]+\/users\/4106\/profile\/[^,]+$/);
});
