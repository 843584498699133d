/*
 * Drives the app's outer frame in a real browser: section tabs, the phone's round menu, the side
 * menu, the clipboard panel at the right edge, dialogs and the search box. A test gets its page
 * from the `openApp` fixture, which takes a start address and options such as the window size or
 * the user, and many wrap that page in a `FramePage` to press things and read the path. Presses
 * start navigation and animations that end later, so results are mostly awaited with `expect.poll`
 * or retrying matchers. Tests about exact moments plant a script with `addInitScript` and then
 * reload, because such a script runs only in documents loaded after it was added.
 */
import type { Page } from '@playwright/test';
import { FramePage } from './pages/frame.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

test.describe('the tabs', () => {
  test('reopen each section as the user left it, and a second press on Drills opens its start page', async ({
    openApp,
  }) => {
    const page = await openApp('/app/drills/Hockey', { width: 1280 });
    const frame = new FramePage(page);
    // The category is opened first so that Drills has a page other than its start page to restore.
    // Without this step, both presses on Drills below would lead to the same address.
    await page.getByRole('link', { name: 'Dribbling', exact: true }).click();
    await expect.poll(() => frame.path()).toBe('/app/drills/Hockey/dribbling');
    await frame.choose('Plans');
    await expect.poll(() => frame.path()).toBe('/app/plans');
    await frame.choose('Drills');
    // This wait keeps the two presses on Drills apart. The first restores the category, and the
    // second, made while Drills is already showing, goes up to the sport's start page.
    await expect.poll(() => frame.path()).toBe('/app/drills/Hockey/dribbling');
    await frame.choose('Drills');
    await expect.poll(() => frame.path()).toBe('/app/drills/Hockey');
  });

  test('remember the page that was open before a reload', async ({ openApp }) => {
    // The app starts directly on the category page, as it does after a reload. No link inside
    // Drills is pressed, so the tab has to learn the page from the start address.
    const page = await openApp('/app/drills/Hockey/dribbling', { width: 1280 });
    const frame = new FramePage(page);
    // Home must not be pressed before the category page has been shown, or there might be nothing
    // to remember yet.
    await expect(page.getByRole('heading', { name: 'Dribbling' }).first()).toBeVisible();
    await frame.choose('Home');
    await expect.poll(() => frame.path()).toBe('/app/home');
    await frame.choose('Drills');
    await expect.poll(() => frame.path()).toBe('/app/drills/Hockey/dribbling');
  });

  test('reopen a page whose address has brought another sport', async ({ openApp }) => {
    const page = await openApp('/app/home', { width: 1280 });
    const frame = new FramePage(page);
    // Makes sure that the app starts with Hockey, so that Netball further down proves a change.
    await expect(page.getByRole('button', { name: 'Change sport' })).toContainText('Hockey');
    const address = '/app/drills/Netball/shooting';
    // `pushState` fires no event by itself, so the script dispatches `popstate` to make the app
    // read the new address. A `page.goto` would load the app afresh instead. The address is passed
    // as an argument because the function runs in the browser, where it can't see the test's
    // variables.
    await page.evaluate((address) => {
      history.pushState(null, '', address);
      dispatchEvent(new PopStateEvent('popstate'));
    }, address);
    await expect(page.getByRole('button', { name: 'Change sport' })).toContainText('Netball');
    await frame.choose('Plans');
    await expect.poll(() => frame.path()).toBe('/app/plans');
    await frame.choose('Drills');
    await expect.poll(() => frame.path()).toBe(address);
  });

  test('lead to every section on a wide window', async ({ openApp }) => {
    const page = await openApp('/app/home', { width: 1280, height: 900 });
    const frame = new FramePage(page);
    // Home comes last because the test starts there: as the first entry, its path would match
    // before anything had been pressed.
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
      // With a string, `toMatch` looks for a part of the path. "Drills" therefore accepts
      // /app/drills as well as /app/drills/Hockey.
      await expect.poll(() => frame.path()).toMatch(`/app/${name.toLowerCase()}`);
    }
    await page.getByRole('link', { name: 'FAQS TUTORIALS' }).click();
    await expect.poll(() => frame.path()).toBe('/app/helpCenter');
  });
});

test("the phone's round menu starts open and leads to every section", async ({ openApp }) => {
  const page = await openApp('/app/home', { menu: true });
  const frame = new FramePage(page);
  for (const name of ['Drills', 'Plans', 'Community', 'Answers', 'Home']) {
    await frame.choose(name);
    await expect.poll(() => frame.path()).toMatch(`/app/${name.toLowerCase()}`);
  }
  // These places are written out because they can't all be derived from the labels: FAQs leads to
  // helpCenter.
  const shortcuts = { Favourites: 'favourites', Folders: 'folders', FAQs: 'helpCenter' };
  for (const [name, place] of Object.entries(shortcuts)) {
    await frame.shortcut(name).click();
    await expect.poll(() => frame.path()).toBe(`/app/${place}`);
    // The menu is pressed after the last shortcut too, so that the Recents button is there for the
    // checks after the loop.
    await frame.pressMenu();
  }
  const recents = page.getByRole('button', { name: 'Recents' });
  await expect(recents).toBeVisible();
  await page.setViewportSize({ width: 844, height: 390 });
  // Turned sideways, the phone has no round menu in the document at all. Waiting for that matters:
  // without it, Recents could pass the last check simply because the app had not yet reacted to
  // the first turn.
  await expect(page.locator('app-circular-menu nav')).toHaveCount(0);
  await page.setViewportSize({ width: 390, height: 844 });
  await expect(recents).toBeVisible();
});

/**
 * Each key completes a test's title, and its value is a script that runs in the browser, so it
 * can't use anything declared outside itself. The first one fires `pointerdown` on the window
 * every 100 ms from the start of the document; `void` drops the timer's number, so that both
 * functions return nothing.
 */
const pressing = {
  'is already pressing the page': () =>
    void setInterval(() => dispatchEvent(new Event('pointerdown')), 100),
  'presses the page as the menu opens': () => {
    // The menu doesn't exist yet when this script starts, so the whole document is observed until
    // `app-circular-menu` carries `inert`.
    const press = new MutationObserver(() => {
      if (!document.querySelector('app-circular-menu[inert]')) return;
      // Stops at the first match, so that there is one press and not one for each later change.
      press.disconnect();
      // Finds the topmost element at the point and keeps it only if it belongs to the page's
      // content. If something else covers the point, nothing is pressed. The event bubbles, so
      // listeners further up hear it as they would hear a real press.
      const below = document.elementFromPoint(300, 300)?.closest('#main-content');
      below?.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    });
    press.observe(document, { subtree: true, childList: true, attributes: true });
  },
};
for (const [who, press] of Object.entries(pressing)) {
  test(`the round menu closes by itself when the user ${who}`, async ({ openApp }) => {
    const page = await openApp('/app/drills', { menu: true });
    await page.addInitScript(press);
    // The first load happened before the script was added; only this second load runs it.
    await page.reload();
    const menu = page.getByRole('button', { name: 'Menu', exact: true });
    // The matcher retries until the menu is closed, so the test needs no number for how long it
    // stays open.
    await expect(menu).toHaveAttribute('aria-expanded', 'false');
  });
}

test('a double tap opens the round menu, although its button moves away', async ({ openApp }) => {
  const page = await openApp('/app/drills', { menu: true });
  // Folds the menu first, so that the double tap begins with a closed one.
  await new FramePage(page).foldMenu();
  // The delay holds each press for 200 ms, which gives the button time to move away from under the
  // pointer between the two taps.
  await page.getByRole('button', { name: 'Menu', exact: true }).dblclick({ delay: 200 });
  // The menu's buttons, such as "Plans", can be pressed only while the menu is open.
  await page.getByRole('button', { name: 'Plans', exact: true }).click();
  await expect(page).toHaveURL(/plans$/);
});

test('the first scroll closes the open round menu, and the second scrolls the page', async ({
  openApp,
}) => {
  const page = await openApp('/app/drills/Hockey/passing-and-receiving', { menu: true });
  const menu = page.getByRole('button', { name: 'Menu', exact: true });
  const list = page.locator('app-category-page .rows');
  // Without rows there would be nothing to scroll, and the last check would fail for the wrong
  // reason.
  await expect(list.getByRole('link').first()).toBeVisible();
  await menu.click();
  await expect(menu).toHaveAttribute('aria-expanded', 'true');
  // This point is below the list of recent plans, which may open by itself and would scroll instead.
  const isCovered = () => !!document.elementFromPoint(330, 620)?.matches('.cover');
  // The wheel acts on whatever lies under the pointer, so the cover has to be in place before the
  // first turn.
  await page.waitForFunction(isCovered);
  await page.mouse.move(330, 620);
  await page.mouse.wheel(0, 200);
  // Keeps the two turns apart. The second may come only when the menu has closed, or it would hit
  // the cover as well.
  await expect(menu).toHaveAttribute('aria-expanded', 'false');
  await page.mouse.wheel(0, 200);
  // `mouse.wheel` returns before the scrolling has finished, so the position is polled.
  await expect.poll(() => list.evaluate((rows) => rows.scrollTop)).toBeGreaterThan(0);
});

test('an unknown address opens the home page', async ({ openApp }) => {
  const page = await openApp('/app/nowhere');
  await expect(page).toHaveURL(/\/app\/home$/);
});

test.describe('the side menu', () => {
  test('opens over the page, and returns the focus when it closes', async ({ openApp }) => {
    const page = await openApp('/app/home', { width: 1366, height: 657 });
    const frame = new FramePage(page);
    await frame.openSideMenu();
    await expect(frame.sideMenu().getByText('Robin Ashdown')).toBeVisible();
    // It is below the list of plans, which is longer than this window.
    await expect(frame.sideMenu().getByText('Monday: U12 girls')).toBeVisible();
    // A ratio of 1 asks for the whole entry inside the window. `toBeVisible` alone would also
    // accept an entry that lies outside it.
    await expect(frame.sideMenu().getByText('Settings')).toBeInViewport({ ratio: 1 });
    // Impatient users press twice while the menu still moves.
    for (const press of ['Escape', 'Escape']) await page.keyboard.press(press);
    await expect(frame.sideMenu()).toBeHidden();
    // The locator is resolved again at each poll, so it follows the focus until that reaches the
    // button that opens the menu.
    const focused = page.locator(':focus');
    await expect.poll(() => focused.getAttribute('aria-label')).toBe('Open the menu');
  });

  test('says when signing out has failed, and offers to try again', async ({
    openApp,
    control,
    expectedErrors,
  }) => {
    const page = await openApp('/app/home', { width: 1280 });
    const frame = new FramePage(page);
    // Only the next sign-out gets the 503. With `times: 1`, the press on "Try again" reaches the
    // normal reply.
    await control('next', { action: 'drills/LogoutAction.do', status: 503, times: 1 });
    await frame.openSideMenu();
    await frame.logOut();
    const alert = page.getByRole('alertdialog');
    await expect(alert.getByText('You are still signed in')).toBeVisible();
    expect(expectedErrors().join()).toContain('LogoutAction');
    await alert.getByRole('button', { name: 'Try again' }).click();
    await expect.poll(() => frame.path()).toBe('/welcome');
    // Opening the home page directly shows that the session has really ended, and not just that
    // the welcome page is on the screen. The address is built from the current one to keep the
    // same origin.
    await page.goto(new URL('/app/home', page.url()).href);
    await expect.poll(() => frame.path()).toBe('/welcome');
  });
});

/** After a reload, presses something when the clipboard is about to slide in by itself. */
async function pressBeforeClipboard(page: Page, place: string): Promise<void> {
  // The selector travels as an argument, because the script runs in the browser. The caller has to
  // reload afterwards for it to take effect.
  await page.addInitScript((pressed) => {
    // A scripted `click()` doesn't move the focus as a real press does, so `focus()` comes first.
    const press = () => {
      const element = document.querySelector<HTMLElement>(pressed);
      element?.focus();
      element?.click();
    };
    const follower = new MutationObserver(() => {
      // The page takes this class two frames before the panel begins to move.
      if (!document.documentElement.classList.contains('clipboardOpen')) return;
      // The press can itself change classes, so the observer stops before it and can't press
      // twice.
      follower.disconnect();
      // The frame callback runs just before the next paint and the timer after it. The press thus
      // falls one frame after the class appears, inside the gap of two frames.
      requestAnimationFrame(() => setTimeout(press));
    });
    follower.observe(document, { attributes: true, subtree: true, attributeFilter: ['class'] });
  }, place);
}

test.describe('the panel at the right edge', () => {
  test('shows the clipboard beside a page that stays usable, and closes when another page opens', async ({
    openApp,
  }) => {
    const page = await openApp('/app/drills/Hockey', { width: 1400 });
    const frame = new FramePage(page);
    await frame.pressClipboard();
    await expect(frame.clipboard()).toBeVisible();
    // The `html` element always exists, so a count of 1 or 0 tells whether it has the class.
    await expect(page.locator('html.clipboardOpen')).toHaveCount(1);
    // The panel must not take the focus from the field when it has slid in.
    await frame.searchBox().click();
    await expect(page.locator('app-right-menu .open')).toBeVisible();
    // Slash, question mark, hash and percent sign each have a meaning in an address. The text
    // comes back whole from the decoded path only if they were encoded: a bare "?" would start the
    // query, and a bare "#" the fragment.
    await page.keyboard.type('3 v 2 / what? #1 (50%)');
    await page.keyboard.press('Enter');
    await expect
      .poll(() => decodeURIComponent(frame.path()))
      .toBe('/app/search/3 v 2 / what? #1 (50%)');
    await expect(frame.clipboard()).toBeHidden();
    await expect(page.locator('html.clipboardOpen')).toHaveCount(0);
  });

  test("doesn't close the side menu that the user opens just before it appears", async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { width: 1280, user: 'colleague@kestrova.test' });
    const frame = new FramePage(page);
    await pressBeforeClipboard(page, '[aria-label="Open the menu"]');
    await page.reload();
    // The side menu is awaited first. The two checks after it ask for something absent, and would
    // also pass before anything had happened.
    await expect(frame.sideMenu()).toBeVisible();
    await expect(page.locator('html.clipboardOpen')).toHaveCount(0);
    await expect(frame.clipboard()).toBeHidden();
  });

  test('leaves the focus in a field that the user presses just before it appears', async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { width: 1280, user: 'colleague@kestrova.test' });
    await pressBeforeClipboard(page, 'app-search-box input');
    await page.reload();
    await expect(page.locator('app-right-menu .open')).toBeVisible();
    await expect(new FramePage(page).searchBox()).toBeFocused();
  });

  test('leaves the focus in a field that the user presses at the moment when it has opened', async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { width: 1400 });
    const frame = new FramePage(page);
    // The listener is installed before the clipboard is pressed, and `once` limits it to this
    // opening. The nested microtask runs behind those already queued when the event fires, so the
    // field takes the focus after them.
    await frame.searchBox().evaluate((field) => {
      // Ionic still works on the focus right after this event. A press can come as soon as that ends.
      const press = () => queueMicrotask(() => queueMicrotask(() => field.focus()));
      document.addEventListener('ionDidOpen', press, { once: true });
    });
    await frame.pressClipboard();
    await expect(page.locator('app-right-menu .open')).toBeVisible();
    await expect(frame.searchBox()).toBeFocused();
  });

  test('opens by itself without interrupting a user who is typing', async ({
    openApp,
    control,
  }) => {
    const clipboard = 'drills/Planner/Open.do';
    // Holds back the clipboard's reply for 1.5 seconds, which leaves time to type the first word
    // before the panel comes. It has to be set before the app opens, since the app asks for the
    // clipboard by itself.
    await control('next', { action: clipboard, delayMs: 1500, times: 1 });
    const page = await openApp('/app/home', { width: 1280, user: 'colleague@kestrova.test' });
    const frame = new FramePage(page);
    await frame.searchBox().click();
    // The text is typed in three parts: before the panel shows, once it is visible, and after it
    // has opened. "reverse ", "stick" and "s" make "reverse sticks" only if the field kept the
    // focus throughout.
    await page.keyboard.type('reverse ');
    await expect(frame.clipboard()).toBeVisible();
    await page.keyboard.type('stick');
    await expect(page.locator('app-right-menu .open')).toBeVisible();
    await page.keyboard.type('s');
    await expect(frame.searchBox()).toHaveValue('reverse sticks');
    // The panel closes with the page, and doesn't cover the results.
    await page.keyboard.press('Enter');
    await expect(page).toHaveURL(/\/search\//);
    await expect(frame.clipboard()).toBeHidden();
    await expect(page.getByText('Popular searches').first()).toBeHidden();
  });

  test('leaves the page usable when it opens by itself, and closes when keys lead there', async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { width: 1280, user: 'colleague@kestrova.test' });
    await expect(page.locator('app-right-menu .open')).toBeVisible();
    // Reads the property and not the attribute, since an element that isn't inert has no such
    // attribute to compare.
    await expect(page.locator('#tab-content')).toHaveJSProperty('inert', false);
    // The first Tab reaches the skip link at the top of the page, which shows that the panel has
    // not drawn the focus to itself.
    await page.keyboard.press('Tab');
    await expect(page.getByText('Skip to the content')).toBeFocused();
    await page.keyboard.press('Enter');
    await expect(new FramePage(page).clipboard()).toBeHidden();
    await expect(page.getByRole('heading', { name: 'Home' })).toBeFocused();
  });

  test('leaves the search usable after the phone was turned sideways, and then shows the round menu again', async ({
    openApp,
  }) => {
    const page = await openApp('/app/home', { user: 'colleague@kestrova.test' });
    const frame = new FramePage(page);
    const roundMenu = page.getByRole('button', { name: 'Menu', exact: true });
    await expect(page.locator('app-right-menu .open')).toBeVisible();
    await expect(roundMenu).toBeHidden();
    await page.setViewportSize({ width: 844, height: 390 });
    await frame.searchBox().click();
    await page.keyboard.type('goal');
    await expect(frame.searchBox()).toHaveValue('goal');
    await page.keyboard.press('Escape');
    await page.locator('app-clipboard').getByRole('button', { name: 'Close' }).click();
    await expect(new FramePage(page).clipboard()).toBeHidden();
    // The panel was opened upright and closed sideways. Turning back checks that the round menu,
    // hidden while the panel was open, returns all the same.
    await page.setViewportSize({ width: 390, height: 844 });
    await expect(roundMenu).toBeVisible();
  });

  test('closes at the second of two quick presses', async ({ openApp }) => {
    const page = await openApp('/app/home', { width: 1280 });
    const frame = new FramePage(page);
    // The wait starts before the presses and is awaited after them, because the panel may be
    // visible only briefly. Without it, the check for a hidden panel could pass before the panel
    // had ever appeared.
    const opened = frame.clipboard().waitFor();
    await frame.pressClipboard();
    await frame.pressClipboard();
    await opened;
    await expect(frame.clipboard()).toBeHidden();
    await expect(page.locator('html.clipboardOpen')).toHaveCount(0);
  });
});

test('pages and menus leave room for the notch of a phone held sideways', async ({ openApp }) => {
  const page = await openApp('/app/folders', { width: 844, height: 390 });
  const device = await page.context().newCDPSession(page);
  // Playwright has no option for safe areas, so they are set through Chromium's own protocol. With
  // 44 pixels at each side of an 844-pixel window, content may reach from 44 to 800.
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets: { left: 44, right: 44 } });
  const sections = page.getByRole('navigation', { name: 'Sections' });
  await expect.poll(async () => (await boxOf(sections)).x).toBe(44);
  // The last card of the first row has its menu at the right edge.
  const options = page.locator('app-folder-card').nth(2).getByRole('button').last();
  // Measured before the press, as the reference for the menu's place.
  const button = await boxOf(options);
  await options.click();
  const menu = await boxOf(page.locator('ion-popover').getByRole('button').first());
  expect(menu.x + menu.width).toBeLessThanOrEqual(800);
  // The upper limit alone would also accept a menu far to the left. Its right edge must lie beyond
  // the left edge of its button too.
  expect(menu.x + menu.width).toBeGreaterThan(button.x);
});

test("Tab stays within a dialog, and the page behind it doesn't scroll", async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  // The sixth heading shows that the news has loaded, so the page has content that could scroll.
  // It need not be inside the window.
  await expect(page.locator('app-newsfeed').getByRole('heading').nth(5)).toBeAttached();
  await page.getByRole('button', { name: 'Change sport' }).click();
  const dialog = page.locator('ion-modal');
  await expect(dialog.getByRole('heading').first()).toBeFocused();
  // The focus is on the dialog's first heading, so going backwards has to wrap round to its last
  // button.
  await page.keyboard.press('Shift+Tab');
  await expect(dialog.getByRole('button').last()).toBeFocused();
  // `ion-content` scrolls an inner element, which it hands out through a promise. All contents in
  // the outlet are asked, as more than one page can be kept there.
  const scrolled = page.locator('ion-router-outlet ion-content').evaluateAll(async (contents) => {
    type Scrolling = Element & { getScrollElement(): Promise<HTMLElement> };
    const areas = contents.map((one) => (one as unknown as Scrolling).getScrollElement());
    return (await Promise.all(areas)).map(({ scrollTop }) => scrollTop);
  });
  // The largest position is 0 only if no page has scrolled. With no contents at all, `Math.max()`
  // gives -Infinity, and the test fails too.
  expect(Math.max(...(await scrolled))).toBe(0);
});

test('a popular search with a slash in it opens as one search', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const terms = [{ searchQuery: '1v1 / 2v1', weight: 20 }];
  await page.route('**/searchCloud.jsp*', (route) => route.fulfill({ json: terms }));
  // The first load has already fetched its terms; the reload asks again and gets the list from the
  // route.
  await page.reload();
  const frame = new FramePage(page);
  await frame.searchBox().click();
  await page.getByRole('button', { name: '1v1 / 2v1' }).click();
  // The path is compared without decoding: "%2F" keeps the slash inside one segment, where a bare
  // one would split the search in two.
  await expect.poll(() => frame.path()).toBe('/app/search/1v1%20%2F%202v1');
});

test('a new profile picture is cropped, saved and shown everywhere at once', async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { width: 1280, user: 'facebook-559012' });
  // Joins the distinct addresses of all portraits on the page. One shared picture gives one
  // address, and two different ones give a text with a comma.
  const portraits = () =>
    page.locator('app-profile-thumb .portrait').evaluateAll((pictures: HTMLImageElement[]) => {
      // A picture that hasn't loaded has a `naturalWidth` of 0 and contributes "0" instead of its
      // address. A loaded one is cut before the first hyphen, digits and underscore, so that
      // variants differing only after that count as the same.
      const names = pictures.map(({ src, naturalWidth }) => naturalWidth && src.split(/-\d+_/)[0]);
      return [...new Set(names)].join();
    });
  await page.getByRole('button', { name: 'Change your picture' }).click();
  // Not awaited here, because the chooser comes only with the next press; awaiting it now would
  // block the test.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'From Folder' }).click();
  await (await chooser).setFiles('src/assets/gfx/bg1.jpg');
  await page.getByRole('button', { name: 'Done' }).click();
  // The pattern allows no comma, so it matches only when every portrait has loaded and shows the
  // same saved picture.
  await expect.poll(portraits).toMatch(/^[^,]+\/users\/4106\/profile\/[^,]+$/);
});

test('the page stays usable while the recent plans are shown for a moment', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const plans = page.locator('app-recent-plans').first();
  const tab = page.getByRole('tab', { name: 'My Team' });
  await plans.waitFor();
  // Asks which element is topmost at the centre of the tab. It is measured once, without retrying:
  // a later try could succeed merely because the plans had gone.
  const isFree = await tab.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isFree).toBe(true);
  await expect(plans).toBeHidden();
});
