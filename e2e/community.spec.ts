/*
 * These tests open the community section at various widths and in the phone app, and check its
 * list of drawings, the viewer over it and the addresses that lead to a drawing. Some change
 * records in the local server's store directly, as if another user had done so, and then expect
 * the page to catch up. Others hold, replace or fail the replies to the list's requests to reach
 * states that are hard to time. Such changes and interceptions must be in place before the click
 * or navigation that makes the app ask again.
 */
import type { Route } from '@playwright/test';
import type { LocalServer } from '../local-server/server.ts';
import {
  publishIdOf,
  sketchById,
  sketches,
  sketchRecord,
} from '../local-server/sketches/sketch.ts';
import { sketchFlags } from '../local-server/viewer/viewer-actions.ts';
import { CommunityPage } from './pages/community.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { emit } from './support/phone.ts';
import { expect, sendEmptyReplies, test } from './support/test.ts';

/**
 * This returns the store's own record, so assigning to it changes what the server serves. The
 * search runs at each call, so a renamed drawing is no longer found under its old title. An
 * unknown title gives undefined despite the `!`, and the first property access then throws.
 */
const titled = (server: LocalServer, title: string) =>
  sketches(server.store).find((sketch) => sketch.title === title)!;

for (const width of [390, 1280]) {
  test(`a user finds a drawing by its category at ${width} px, opens it and returns to the list`, async ({
    expectedErrors,
    openApp,
  }) => {
    const community = new CommunityPage(await openApp('/app/community', { width }));
    const { page } = community;
    await expect(community.cards.first()).toHaveText('Passing gates for ten');
    await community.category('Passing & Receiving').click();
    // The heading is expected only in the wide layout; the narrow run relies on the check below
    // that a drawing of another category has gone.
    if (width > 768) await expect(community.heading).toHaveText('Passing & Receiving Sketches');
    await expect(community.card('Drag and drive')).toHaveCount(0);
    await community.scroll(900);
    const position = await community.scrollPosition();
    const wanted = 'From the back in the rain';
    await community.card(wanted).click();
    await expect(community.shown()).toContainText('Short, short, and one over the top');
    await expect(community.shownCard).toHaveText([wanted]);
    await community.next().click();
    // Moving on to another drawing must not add a step to the history: one Back below still closes
    // the viewer.
    await expect(community.shownCard).not.toHaveText([wanted]);
    await page.goBack();
    await expect(community.viewer).toHaveCount(0);
    await expect(community.card(wanted)).toBeInViewport();
    // The narrow layout has to return to exactly the same scroll position; for the wide one it is
    // enough that the card is in view.
    if (width < 768) expect(await community.scrollPosition()).toBe(position);
    // After Back, the categories still work.
    if (width > 768) await community.category('Categories').click();
    await community.category('All').click();
    await expect(community.cards.first()).toHaveText('Passing gates for ten');
    // Some drawings have no prebuilt list of related items, and requesting it fails.
    expectedErrors();
  });
}

test('Back closes an open menu and drawing before it leaves the section', async ({
  expectedErrors,
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const community = new CommunityPage(page);
  await new FramePage(page).choose('Community');
  await community.cards.nth(2).click();
  // This drawing is closed with its button, the next one with Back. If the button left an entry in
  // the history, the last Back of this test wouldn't reach the folders.
  await community.viewer.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(community.viewer).toHaveCount(0);
  await community.cards.nth(3).click();
  await community.shown().getByRole('button', { name: 'Use this drill' }).click();
  const menu = page.locator('app-interaction-modal');
  await menu.waitFor();
  // Each Back undoes one layer: first the menu, then the drawing, then the section itself.
  await page.goBack();
  await expect(menu).toHaveCount(0);
  await expect(community.viewer).toHaveCount(1);
  await page.goBack();
  await expect(community.viewer).toHaveCount(0);
  await expect(community.cards.first()).toBeVisible();
  await page.goBack();
  await expect(page.locator('app-folders-home')).toBeVisible();
  expectedErrors();
});

test('a user scrolls to the end of two thousand drawings, and only a few cards are drawn', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/community', { width: 1280 });
  const community = new CommunityPage(page);
  await community.cards.first().waitFor();
  const record = sketchRecord(server.store, titled(server, 'Pass and press'));
  // The copies differ only in id, from 700000 to 701999, and in title, so each one counts as a
  // drawing of its own.
  const many = Array.from({ length: 2000 }, (_, index) => {
    const title = `Drawing ${index}`;
    return { ...record, customPracticeId: 700_000 + index, title };
  });
  const json = { cachedTimestamp: Date.now(), sketches: many };
  // The route must exist before the category is clicked, since that click requests the list.
  await page.route(/media_1001_category_\d+\.html/, (route) => route.fulfill({ json }));
  await community.category('Dribbling').click();
  await expect(community.cards.first()).toHaveText('Drawing 0');
  await community.scroll();
  await expect(community.card('Drawing 1999')).toBeVisible();
  // `count` doesn't wait, so it comes after the last drawing is visible. Fewer than 60 cards for
  // 2000 drawings means that those out of view are not in the page.
  expect(await community.cards.count()).toBeLessThan(60);
});

test('drawings renamed, hidden or published elsewhere are up to date when the user returns', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/community', { width: 1280 });
  const community = new CommunityPage(page);
  await community.cards.first().waitFor();
  await community.scroll(500);
  await new FramePage(page).choose('Folders');
  // The changes are made while the user is in another section, so the list can learn of them only
  // on returning.
  titled(server, 'Pass and press').title = 'Pass, then press';
  titled(server, 'Midfield carousel').privateContent = true;
  // A fresh modification time puts the newly published drawing at the top of the list.
  Object.assign(titled(server, 'Corner with two runners'), {
    privateContent: false,
    modified: Date.now(),
  });
  await new FramePage(page).choose('Community');
  await expect(community.card('Midfield carousel')).toHaveCount(0);
  await expect(community.card('Pass, then press')).toHaveCount(1);
  await expect(community.cards.first()).toHaveText('Corner with two runners');
});

test('a card opens its own drawing while the list behind it reloads', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/community', { width: 1280 });
  const community = new CommunityPage(page);
  await community.card('Pass and press').waitFor();
  await new FramePage(page).choose('Folders');
  Object.assign(titled(server, 'Corner with two runners'), {
    privateContent: false,
    modified: Date.now(),
  });
  // The handler neither answers nor passes on a request, so the reload of the list hangs until the
  // loop below lets it go.
  const held: Route[] = [];
  await page.route(/media_1001\.html/, (route) => void held.push(route));
  await new FramePage(page).choose('Community');
  // The card may be clicked only once a request is really being held; otherwise the list might
  // already be the new one.
  await expect.poll(() => held.length).toBeGreaterThan(0);
  // These titles are the old list's. The reloaded one gains a drawing at the front, so every old
  // position moves by one, and a card that opened by position would show its neighbour.
  const titles = await community.cards.allInnerTexts();
  await community.card('Pass and press').click();
  const open = page.locator('app-sketch', { hasText: 'Pass and press' }).first();
  await expect(open).toBeInViewport();
  for (const route of held) {
    // The app may have cancelled the request; then there is no reply.
    await route.continue().catch(() => undefined);
    // `response` gives null for a request that failed, hence the `?.`. Waiting for the whole body
    // makes sure the new list has arrived before the next step.
    await (await route.request().response())?.finished();
  }
  await community.next().click();
  // The new drawing went in at the front, so the one after 'Pass and press' is the same in both
  // lists: from index 4, say, it is the old title at index 5.
  await expect(community.shownCard).toHaveText([titles[titles.indexOf('Pass and press') + 1]]);
});

test('a shared link opens its drawing, even one far down the list', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  // The two titles stand for two cases: a drawing that can be shown at its place in the list, and
  // one from further down.
  for (const title of ['Pass and press', 'Stick-side saves']) {
    const id = `s_${titled(server, title).customPracticeId}`;
    const page = await openApp(`/drills/OCB.do?id=${id}`, { width: 1280 });
    const community = new CommunityPage(page);
    await expect(community.shown()).toContainText(title);
    if (title === 'Pass and press') await expect(community.shownCard).toHaveText([title]);
    else {
      await page.reload();
      await expect(community.shown()).toContainText(title);
      // A drawing from further down is put before the list, so the next one is the list's first.
      await community.next().click();
      await expect(community.shownCard).toHaveText(['Passing gates for ten']);
    }
  }
  expectedErrors();
});

test('in the phone app, a link opens its drawing even over another one, and again after Back', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  const linkTo = (title: string) => `/drills/OCB.do?id=s_${titled(server, title).customPracticeId}`;
  const page = await openApp(linkTo('Pass and press'), { phone: true });
  const community = new CommunityPage(page);
  await expect(community.shown()).toContainText('Pass and press');
  // A new phone explains notifications once, and the explanation would cover the next drawing.
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  const openLink = async (title: string) => {
    // The event imitates the phone handing a link to the running app. It carries a full address,
    // whereas `openApp` above takes only a path.
    await emit(page, 'App.appUrlOpen', { url: server.origin + linkTo(title) });
    await expect(community.shown()).toContainText(title);
  };
  await openLink('Passing gates for ten');
  await community.viewer.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(community.viewer).toHaveCount(0);
  // The same link is opened twice in a row on purpose: closing the drawing must not make the app
  // treat the second one as already handled.
  await openLink('Passing gates for ten');

  // The link still works after the user has gone on to another drawing and another section.
  await community.next().click();
  await expect(community.shown()).not.toContainText('Passing gates for ten');
  await emit(page, 'App.appUrlOpen', { url: `${server.origin}/app/drills/Hockey/shooting` });
  await expect(page).toHaveURL(/\/shooting$/);
  await openLink('Passing gates for ten');
  // It may also lead to another sport.
  await openLink('Rondo with an exit');
  expectedErrors();
});

test('drawings that did not load can be loaded again', async ({
  control,
  expectedErrors,
  openApp,
}) => {
  // Both actions are made to fail, so the drawings can't arrive by one while the other is down.
  const fail = async (times: number) => {
    for (const action of ['drills/jsonImport.jsp', 'drills/Sketches/FindPublic.do'])
      await control('next', { action, status: 500, times });
  };
  await fail(1);
  const page = await openApp('/app/community', { width: 1280 });
  const community = new CommunityPage(page);
  const again = page.locator('app-community').getByRole('button', { name: 'Try again' });
  await again.click();
  await community.cards.first().waitFor();
  // This second failure hits the loading of further drawings while the first ones are already on
  // the page.
  await fail(1);
  await community.scroll();
  await community.scroll();
  await again.click();
  // One scroll may not reach the drawing, as more are loaded on the way. The short timeout ends
  // each attempt quickly, so that the next one scrolls again.
  await expect(async () => {
    await community.scroll();
    await expect(community.card('Stick-side saves')).toBeVisible({ timeout: 500 });
  }).toPass();
  expectedErrors();
});

test('a reload keeps the sport, even one with another name in the address', async ({
  expectedErrors,
  openApp,
}) => {
  // The address uses the sport's displayed name and an id without a drawing. The app must still
  // find the sport, and then replace the address with one that says Soccer and, as the `$` in the
  // pattern demands, has no id.
  const page = await openApp('/app/community/Football/s_1', { width: 1280 });
  const community = new CommunityPage(page);
  const categories = page.locator('app-community-cats');
  await expect(categories).toContainText('Football Community Drills');
  await expect(page.getByText('This drawing is not here any more')).toBeVisible();
  await expect(page).toHaveURL(/\/community\/Soccer$/);
  await community.cards.first().click();
  await page.getByRole('button', { name: 'Close', exact: true }).click();
  // Closing a drawing has to restore the same address, because the reload below has only that to
  // tell it the sport.
  await expect(page).toHaveURL(/\/community\/Soccer$/);
  await page.reload();
  await expect(categories).toContainText('Football Community Drills');
  expectedErrors();
});

test('a user opens and closes a drawing by keyboard', async ({ expectedErrors, openApp }) => {
  const community = new CommunityPage(await openApp('/app/community', { width: 1280 }));
  const { keyboard } = community.page;
  await community.cards.first().focus();
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await expect(community.viewer).toHaveCount(1);
  // The title is read from the viewer, so the test needn't know which card the arrow key reached.
  const opened = await community.shownCard.innerText();
  // The focus is on the drawing's title; the Close button comes before it.
  await expect(community.viewer.getByRole('heading', { name: opened.trim() })).toBeFocused();
  // Each attempt goes back by one focus stop and fails until the Close button is reached. The
  // interval of 0 retries without a pause.
  await expect(async () => {
    await keyboard.press('Shift+Tab');
    const name = await community.page.evaluate(() => document.activeElement?.ariaLabel);
    expect(name).toBe('Close');
  }).toPass({ intervals: [0] });
  await keyboard.press('Enter');
  await expect(community.viewer).toHaveCount(0);
  // After closing, the focus must return to the card that was opened, so that the user can go on
  // from there.
  await expect(community.card(opened.trim())).toBeFocused();
  expectedErrors();
});

test("staff change a drawing's quality and clear its flags, even if the server's reply is empty", async ({
  control,
  expectedErrors,
  openApp,
  server,
}) => {
  // This is the record in the store, so its `poorQuality` can be read again at the end without
  // another lookup.
  const reported = sketchById(server.store, 600_016)!;
  await sendEmptyReplies(control, 'Sketches/ClearFlags', 'ToggleChalkBoardQuality');
  const page = await openApp('/app/community', { user: 'staff@kestrova.test', width: 1280 });
  const community = new CommunityPage(page);
  const { customPracticeId } = reported;
  await page.goto(`${server.origin}/app/community/Hockey/${publishIdOf(reported)}`);
  // The drawing must have flags to begin with, or finding none at the end would prove nothing.
  expect(sketchFlags(server.store, customPracticeId)).toMatchObject({ customPracticeId });
  for (const [option, answer] of [
    ['Toggle Quality', 'Quality Updated'],
    ['Clear Flags', 'The flags have been deleted.'],
  ]) {
    await community.shown().getByRole('button', { name: 'Staff options' }).click();
    await page.getByRole('button', { name: option }).click();
    // Only deleting the flags asks for confirmation; the quality changes at once.
    if (option === 'Clear Flags') await page.getByRole('button', { name: 'Yes' }).click();
    await expect(page.getByText(answer)).toBeVisible();
    // The next menu has the same buttons.
    await expect(page.locator('app-sketch-options')).toHaveCount(0);
  }
  // No polling is needed here, because the loop has already waited for the message that confirms
  // each action.
  expect(reported.poorQuality).toBe(true);
  expect(sketchFlags(server.store, customPracticeId)).toEqual({});
  expectedErrors();
});
