/*
 * Checks where the app ends up when something else is opened while a drawing is on the screen: an
 * upload, a search for an attachment, an incoming link or a menu entry. The tests open a drawing,
 * make the jump and then look at the address as well as the viewer, since one can be right while
 * the other is stale. Links arrive as emitted `App.appUrlOpen` events. The races between a link's
 * lookup and a later choice are made repeatable by `holdReply`, which keeps one chosen reply back
 * until the test releases it.
 */
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import type { LocalServer } from '../local-server/server.ts';
import { sketches } from '../local-server/sketches/sketch.ts';
import { CommunityPage } from './pages/community.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { emit } from './support/phone.ts';
import { expect, test } from './support/test.ts';

const PICTURE = join(import.meta.dirname, '../local-server/samples/media/netball-shot.jpg');

/**
 * A viewer that stays in the document but is hidden doesn't match, so a count of 0 means that none
 * is seen, not that none exists.
 */
const viewer = (page: Page) => page.locator('app-virtual-content-swiper:visible');
const linkTo = (server: LocalServer, title: string) => {
  // The title must belong to a drawing in the server's store: without a match, reading the id
  // throws and the test fails here, before a link is made.
  const drawing = sketches(server.store).find((sketch) => sketch.title === title)!;
  return `${server.origin}/drills/OCB.do?id=s_${drawing.customPracticeId}`;
};

/**
 * Each jump stops at the step that should move the app, and leaves it to the test to check where
 * it went. The keys become part of the test titles.
 */
const JUMPS: Record<string, (page: Page) => Promise<void>> = {
  'an upload': async (page) => {
    await new FramePage(page).pressMenu();
    await page.getByRole('button', { name: 'Create', exact: true }).click();
    await page.getByRole('button', { name: 'Upload Video' }).click();
    await page.getByLabel('Files', { exact: true }).setInputFiles(PICTURE);
    await page.getByRole('button', { name: 'Upload', exact: true }).click();
  },
  'a search for an attachment': async (page) => {
    const frame = new FramePage(page);
    await frame.pressMenu();
    await frame.choose('Answers');
    await frame.foldMenu();
    await page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
    await new WritingPage(page).attachFrom('Folders');
  },
};

for (const [name, jump] of Object.entries(JUMPS)) {
  test(`on a phone, ${name} leads to the list of folders, not to the item that was open there`, async ({
    openApp,
  }) => {
    const page = await openApp('/app/folders/990004', { menu: true });
    await new FramePage(page).foldMenu();
    const folders = new FoldersPage(page);
    await folders.card('Board 2').click();
    // Shows that the viewer is open before the jump. Without this, the later count of 0 could pass
    // because nothing had been opened yet.
    await expect(viewer(page)).toContainText('Board 2');
    await jump(page);
    // The `$` matters: the address at the start, /app/folders/990004, would match without it.
    await expect(page).toHaveURL(/\/app\/folders$/);
    await expect(viewer(page)).toHaveCount(0);
    await expect(folders.heading).toHaveText('Home');
  });
}

test('in the phone app, a link to the community leads to its list, not to the drawing that was open there', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  const page = await openApp('/app/community', { phone: true });
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  const community = new CommunityPage(page);
  // The first round goes from an open drawing straight to the community link. The second passes
  // through a drills page first, so the drawing was left open one section further back.
  for (const section of ['community', 'drills']) {
    await community.cards.first().click();
    await expect(viewer(page)).toHaveCount(1);
    if (section === 'drills') {
      await emit(page, 'App.appUrlOpen', { url: `${server.origin}/app/drills/Hockey/shooting` });
      await expect(page).toHaveURL(/\/shooting$/);
    }
    await emit(page, 'App.appUrlOpen', { url: `${server.origin}/app/community/Hockey` });
    await expect(page).toHaveURL(/\/community\/Hockey$/);
    await expect(viewer(page)).toHaveCount(0);
    await expect(community.cards.first()).toBeInViewport();
  }
  // Some drawings have no prebuilt list of related items, and requesting it fails.
  expectedErrors();
});

test('in the phone app, a link tapped twice opens its drawing, and of two links or tabs the last one wins', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  const page = await openApp('/app/community', { phone: true, menu: true });
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  const frame = new FramePage(page);
  await frame.foldMenu();
  const community = new CommunityPage(page);
  const tap = (title: string) => emit(page, 'App.appUrlOpen', { url: linkTo(server, title) });
  // The second tap comes while the link is looked up, or while a drawing loads that isn't listed.
  for (const [request, title] of [
    [1, 'Pass and press'],
    [2, 'Runner on the post'],
  ] as const) {
    // The hold has to be in place before the tap, or the request could slip past it.
    const reply = await holdReply(page, request);
    await tap(title);
    await reply.isHeld;
    await tap(title);
    await reply.release();
    await expect(community.shown()).toContainText(title);
    await frame.settled();
    // The same text is checked again once the page has settled, because a late effect of the
    // second tap could still close or replace the drawing.
    await expect(community.shown()).toContainText(title);
    await community.viewer.getByRole('button', { name: 'Back', exact: true }).click();
    await expect(community.viewer).toHaveCount(0);
  }

  // The link finds the drawing, but then the drawing itself does not load.
  let requests = 0;
  // Request 1 passes, 2 is aborted, and 3 and later pass again, so the second tap can succeed
  // while this route is still in place.
  await page.route(/OCB\.do/, (route) => (++requests === 2 ? route.abort() : route.continue()));
  await tap('Stick-side saves');
  await expect(page.getByText('This drawing did not load')).toBeVisible();
  await tap('Stick-side saves');
  await expect(community.shown()).toContainText('Stick-side saves');
  // Takes the counting route away before `holdReply` puts its own on the same address.
  await page.unrouteAll();

  // Another link or a tab is chosen before the first link has been looked up.
  let reply = await holdReply(page);
  await tap('Pass and press');
  await reply.isHeld;
  await emit(page, 'App.appUrlOpen', { url: `${server.origin}/app/drills/Hockey/shooting` });
  // The new page has to be reached before the old reply is released; otherwise the order of the
  // two would be left to chance.
  await expect(page).toHaveURL(/\/shooting$/);
  await reply.release();
  await frame.settled();
  await expect(page).toHaveURL(/\/shooting$/);

  reply = await holdReply(page);
  await tap('Pass and press');
  await reply.isHeld;
  await frame.pressMenu();
  await frame.choose('Plans');
  await expect(page).toHaveURL(/\/plans$/);
  await reply.release();
  await frame.settled();
  // The late reply has arrived by now and must not have pulled the app away from the tab.
  await expect(page).toHaveURL(/\/plans$/);
  expectedErrors();
});

/** Holds the reply to one of the next requests for a drawing: the first looks up its link. */
async function holdReply(page: Page, request = 1) {
  // `held` opens when the chosen reply has been fetched, `free` when the test lets it go, and
  // `done` when the page has been given it.
  const [held, free, done] = [gate(), gate(), gate()];
  let count = 0;
  await page.route(/OCB\.do/, async (route) => {
    const isHeld = ++count === request;
    // The request reaches the server at once and just its reply is late. Requests with another
    // number pass through without waiting.
    const response = await route.fetch();
    if (isHeld) {
      held.open();
      await free.opened;
    }
    await route.fulfill({ response });
    if (isHeld) done.open();
  });
  // The order counts: free the reply, wait until it is delivered, then remove the routes. If the
  // chosen request is never made, `done` stays shut and this waits until the test times out, so
  // callers await `isHeld` first.
  const release = async () => {
    free.open();
    await done.opened;
    await page.unrouteAll({ behavior: 'wait' });
  };
  return { isHeld: held.opened, release };
}

function gate() {
  let open = (): void => undefined;
  // A promise runs its function at once, so `open` is already the real resolver when it is
  // returned. Opening a gate twice does no harm, and waiting at an open one ends immediately.
  const opened = new Promise<void>((resolve) => (open = resolve));
  return { open, opened };
}
