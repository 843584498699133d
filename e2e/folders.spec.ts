/*
 * Checks the folders page from the user's side: creating, filling, sharing, moving and deleting,
 * with one or two users and at phone and desktop widths. The tests open pages through a fixture
 * and act on them through page objects, while the local server keeps the data that several pages
 * of one test share. Failures are staged by intercepting requests in the browser or by preparing
 * the server's next reply, and this has to happen before the action that sends the request.
 * Changes from elsewhere are staged by editing the server's store while a page is already showing
 * older data. Waits between steps are part of the tests: many of them make sure that a later check
 * cannot pass too early.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { folders } from '../local-server/folders/folder-tree.ts';
import { sketches } from '../local-server/sketches/sketch.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SearchPage } from './pages/search.page.ts';
import { SketchPage } from './pages/sketch.page.ts';
import { newest } from './support/newest.ts';
import { expect, dropReplies, sendEmptyReplies, test } from './support/test.ts';
import { translateLikeChrome } from './support/translation.ts';

test('nothing can be added to the name of a folder while it is sent, and the user can type on if that fails', async ({
  expectedErrors,
  openApp,
}) => {
  const folders = new FoldersPage(await openApp('/app/folders'));
  const { page } = folders;
  // The empty function only satisfies the compiler. A promise runs its executor at once, so refuse
  // already holds the real resolve when the next statement starts.
  let refuse = () => {};
  const refused = new Promise<void>((resolve) => (refuse = resolve));
  await page.route('**/CreateFolder.do*', async (route) => {
    // Holds the request open until the test calls refuse, which gives it time to type while the
    // name is being sent. The body 'false' then stands for a server that did not create the
    // folder.
    await refused;
    await route.fulfill({ body: 'false' });
  });
  await folders.openNewFolder();
  const name = page.getByLabel('FOLDER NAME');
  await name.click();
  await page.keyboard.type('Rain');
  await page.keyboard.press('Enter');
  // Without this wait, ' lost' could be typed before the request has started, when the field still
  // rightly accepts text.
  await page.locator('app-busy-text ion-spinner').waitFor();
  await page.keyboard.type(' lost');
  refuse();
  // Keys go to whatever has the focus, so the field has to have it back before the typing goes on.
  await expect(name).toBeFocused();
  await page.keyboard.type(' & mud');
  // 'Rain' was typed before sending, ' lost' during it and ' & mud' after the refusal. The middle
  // part has to be missing.
  await expect(name).toHaveValue('Rain & mud');
  expectedErrors();
});

for (const width of [390, 1280]) {
  test(`a coach creates, fills, renames and deletes a folder at ${width} px`, async ({
    control,
    openApp,
  }) => {
    // Gives MyStuff/CreateFolder, MyStuff/UpdateFolder and MyStuff/DeleteFolder, which join the
    // two actions for saving and moving in the next call.
    const actions = ['Create', 'Update', 'Delete'].map((verb) => `MyStuff/${verb}Folder`);
    await sendEmptyReplies(control, 'SaveCustomPractice', 'MyStuff/MoveSession', ...actions);
    const page = await openApp('/app/folders', { width });
    const folders = new FoldersPage(page);
    await folders.addFolder('Rain & mud');
    // The other cards move when the new folder appears.
    await folders.card('Rain & mud').waitFor();
    // The dialog has to be gone first, as it would lie over the cards that the move needs to
    // reach.
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await folders.moveInto('Autosave 12', 'Rain & mud');
    await expect(folders.card('Autosave 12')).toHaveCount(0);
    await folders.card('Rain & mud').click();
    await expect(folders.heading).toHaveText('Rain & mud');
    await expect(folders.cards).toHaveText(['Autosave 12']);
    await folders.setting('Edit');
    await page.getByLabel('FOLDER NAME').fill('Rain only');
    await folders.inDialog('UPDATE').click();
    await expect(folders.heading).toHaveText('Rain only');
    // Keeps the deletion from reaching the server for 1.5 seconds, so that the steps after 'Okay'
    // run while it is still pending. The create and update requests do not match the pattern.
    await page.route(/DeleteFolder/, async (route) => {
      await page.waitForTimeout(1500);
      await route.continue();
    });
    await folders.setting('Delete');
    await folders.inDialog('Okay').click();
    await folders.closeMenu();
    await expect(folders.heading).toHaveText('Home');
    // This drawing was inside the deleted folder. It has to turn up at Home again instead of being
    // lost with the folder.
    await expect(folders.card('Autosave 12')).toBeVisible();
    await expect(folders.card('Rain only')).toHaveCount(0);
  });

  test(`an item opens beside or over the list at ${width} px`, async ({ openApp }) => {
    const page = await openApp('/app/folders/990004', { width });
    const folders = new FoldersPage(page);
    await folders.card('Board 2').click();
    const viewer = page.locator('app-virtual-content-swiper');
    await expect(viewer).toContainText('Board 2');
    // At 1280 px the list stays usable beside the open item, so a second card can be clicked. At
    // 390 px the item covers the list, and the way out is its Back button.
    if (width > 768) {
      // Keeps the cards that are themselves marked as current. An array with one text also demands
      // that there is exactly one such card.
      await expect(folders.cards.and(page.locator('[aria-current]'))).toHaveText(['Board 2']);
      await folders.card('Board 1').click();
      // The second item has to replace the first in the same viewer, not open another on top.
      await expect(viewer).toHaveCount(1);
      // The item's own Close button replaces the list's.
      const wayOut = viewer.getByRole('button', { name: 'Close', exact: true });
      await wayOut.first().click();
    } else await viewer.getByRole('button', { name: 'Back' }).first().click();
    await expect(viewer).toHaveCount(0);
    await expect(folders.card('Board 2')).toBeVisible();
  });

  test(`deleting an open plan at ${width} px also closes its page`, async ({ openApp }) => {
    const page = await openApp('/app/folders', { width });
    const folders = new FoldersPage(page);
    await folders.shown.getByLabel('Search this folder').fill('cup match');
    await expect(folders.cards).toHaveText(['Before the cup match']);
    await folders.cards.click();
    const summary = page.locator('app-session-summary');
    await summary.getByRole('button', { name: 'VIEW', exact: true }).click();
    // The user also presses the page's own menu, which must not stay open over the plan.
    await summary.getByLabel('Plan menu').dispatchEvent('click');
    // Waits for the menu to appear before waiting for it to go. The second wait alone would pass
    // at once if the menu had not been added yet.
    await page.locator('ion-popover.sessionOptions').waitFor({ state: 'attached' });
    await page.locator('ion-popover.sessionOptions').waitFor({ state: 'detached' });
    await folders.inDialog('Plan menu').click();
    await folders.inDialog('Delete').click();
    await folders.inDialog('Okay').click();
    await expect(summary).toHaveCount(0);
    // The search text is still in place and had matched this plan alone, so an empty list shows
    // that the plan is gone.
    await expect(folders.cards).toHaveCount(0);
  });
}

test('a folder shows what was just added, and keeps the chosen size of its cards', async ({
  openApp,
}) => {
  // Opened by a link, it has a name and settings, too.
  const folders = new FoldersPage(await openApp('/app/folders/990001', { width: 1280 }));
  await expect(folders.heading).toHaveText('Set pieces');
  await folders.shown.getByLabel('Search this folder').fill('free hits');
  await expect(folders.cards).toHaveCount(1);
  await folders.shown.getByRole('button', { name: /^Filters/ }).click();
  // Together with the search text, this narrows the list in two ways that would both hide a new
  // folder called 'Rain'. Its card has to appear nevertheless.
  await folders.page.getByLabel('Folders', { exact: true }).uncheck();
  await folders.inDialog('Apply').click();
  await folders.addFolder('Rain');
  await expect(folders.card('Rain')).toBeVisible();
  // The search is typed anew because the file uploaded next, 'logo', should also have to show up
  // against a text that it does not contain.
  await folders.shown.getByLabel('Search this folder').fill('free hits');
  await expect(folders.cards).toHaveCount(1);
  await folders.button('Add to this folder').click();
  await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
  // Built from the folder of this spec, so the path holds whatever directory the tests are started
  // from.
  const picture = join(import.meta.dirname, '../src/assets/gfx/logo.png');
  await folders.page.getByLabel('Files', { exact: true }).setInputFiles(picture);
  await folders.inDialog('Upload').click();
  await expect(folders.card('logo')).toBeVisible();

  // Reads the column widths that are set on the first row at the moment of the call. Being a
  // function, it can be handed to expect.poll, which calls it until the layout has settled.
  const columns = () =>
    folders.shown
      .locator('.row')
      .first()
      .evaluate((row) => row.style.gridTemplateColumns);
  await folders.button('Smaller cards').click();
  const chosen = await columns();
  await folders.card('Free hits').click();
  // An open item takes room from the list and changes its columns. Without this step the last
  // check could pass simply because nothing had changed yet.
  await expect.poll(columns).not.toBe(chosen);
  await folders.page.goBack();
  await expect.poll(columns).toBe(chosen);
});

test('a folder that is looked at without a connection shows the latest changes once it is back', async ({
  expectedErrors,
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders');
  const own = new FoldersPage(page);
  await own.card('Set pieces').waitFor();
  await page.context().setOffline(true);
  // Being offline concerns the browser alone, so the test can still rename the folder in the
  // server's store while the page cannot learn of it.
  folders(server.store).find(({ folderName }) => folderName === 'Set pieces')!.folderName =
    'Corners';
  // Starts listening before the event that causes the request. If it started later, a request that
  // fails quickly would be missed and the test would hang until its timeout.
  const failed = page.waitForEvent('requestfailed');
  // A focus event on the window stands for the user coming back to the tab, which makes the page
  // ask for its folder again.
  await page.evaluate(() => dispatchEvent(new Event('focus')));
  await failed;
  await page.context().setOffline(false);
  // The test presses no Refresh here. The page has to catch up by itself once the connection
  // returns.
  await expect(own.card('Corners')).toBeVisible();
  expectedErrors();
});

test('a page that the browser translates shows which plan is gone, and what a search found', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  await folders.card('Autosave 12').waitFor();
  // Runs inside the page, after the cards are there, and puts their texts into font elements as
  // Chrome's translation does. From then on the app works with text nodes it did not create.
  await page.evaluate(translateLikeChrome);
  const translation = folders.card('Autosave 12').locator('font');
  await expect(translation).toHaveText('Autosave 12');
  // People find a shared folder by its name, so it is not translated.
  await expect(folders.card('Open training').locator('font')).toHaveCount(0);
  // Remembered before the deletion for comparison afterwards. If the app removed the wrong element
  // or updated text that is no longer shown, the last card would be gone or would carry another
  // text.
  const last = await folders.cards.last().innerText();
  await folders.use('Autosave 12', 'Delete');
  await folders.inDialog('Okay').click();
  await expect(folders.card('Autosave 12')).toHaveCount(0);
  await expect(folders.cards.last()).toHaveText(last);

  const search = new SearchPage(page);
  // Two searches are needed because the second has to replace a summary that is already
  // translated.
  for (const term of ['passing', 'corner']) {
    await search.find(term);
    await expect(search.summary).toHaveText(new RegExp(`We found .* your search: ${term}`));
    // Waits until this summary is translated too, so that the next search meets translated text
    // instead of getting ahead of the translation.
    await search.summary.locator('font', { hasText: 'We found' }).waitFor();
  }
});

// The same pair the other way round: first the owner on a phone and the colleague at a desktop,
// then the reverse.
for (const [width, other] of [
  [390, 1280],
  [1280, 390],
]) {
  test(`a colleague at ${other} px can do only what the owner at ${width} px allows`, async ({
    openApp,
  }) => {
    // Triples the time limit, as this test works with two pages and changes the access four times.
    test.slow();
    const own = new FoldersPage(await openApp('/app/folders/990001', { width }));
    const user = 'jonas@kestrova.test';
    const plan = 'Free hits outside the circle';
    await own.share('Jonas', 'Can View');
    const theirs = new FoldersPage(await openApp('/app/folders', { width: other, user }));
    await theirs.card('Set pieces').click();
    await expect(theirs.shown).toContainText('view only');
    // With 'Can View', the buttons for adding and for settings are absent, not merely disabled.
    await expect(theirs.button('Add to this folder')).toHaveCount(0);
    await expect(theirs.button('Folder settings')).toHaveCount(0);

    await own.share('Jonas', 'Can Contribute');
    await theirs.page.reload();
    await theirs.addFolder('From Jonas');
    await expect(theirs.card('From Jonas')).toBeVisible();
    // Someone who contributes may add a folder but gets no action on the owner's plan. The list is
    // read once here, after the new card has shown that the folder is loaded.
    expect(await theirs.allowedActions(plan)).toEqual([]);
    await theirs.setting('Edit');
    await expect(theirs.page.getByText('No Edit Access!')).toBeVisible();

    await own.share('Jonas', 'Can Edit');
    await theirs.page.reload();
    // Asked repeatedly, because right after the reload the actions may not reflect the new right
    // yet.
    await expect.poll(() => theirs.allowedActions(plan)).toEqual(['Move', 'Delete']);
    await theirs.setting('Edit');
    await theirs.page.getByLabel('FOLDER NAME').fill('Set pieces, all');
    await theirs.inDialog('UPDATE').click();
    await theirs.setting('Delete');
    // The right to edit covers renaming the folder and deleting what is in it, but not deleting
    // the folder itself, which stays with its owner.
    await expect(theirs.page.getByText('you are not the owner')).toBeVisible();
    await theirs.inDialog('Okay').click();
    await theirs.closeMenu();
    await own.page.reload();
    await expect(own.heading).toHaveText('Set pieces, all');
    await expect(own.card('From Jonas')).toBeVisible();

    await own.share('Jonas', 'No Access');
    // Uses the page's own button instead of a reload: a folder that is already on screen has to
    // empty itself once the right to see it is gone.
    await theirs.button('Refresh').click();
    await expect(theirs.shown).toContainText('not shared with you');
    await expect(theirs.cards).toHaveCount(0);
  });
}

test("a folder with a colleague's subfolder can be deleted once the colleague has no access", async ({
  openApp,
}) => {
  test.slow();
  const own = new FoldersPage(await openApp('/app/folders/9', { width: 1280 }));
  await own.share('Jonas', 'Can Contribute');
  const options = { user: 'jonas@kestrova.test' };
  const theirs = new FoldersPage(await openApp('/app/folders/9', options));
  await theirs.addFolder('From Jonas');
  await expect(theirs.card('From Jonas')).toBeVisible();
  // The subfolder was made on the colleague's page, so the owner's list is brought up to date
  // before the deletion is tried.
  await own.button('Refresh').click();
  await expect(own.card('From Jonas')).toBeVisible();
  await own.setting('Delete');
  // The first attempt is refused, and the message names both the subfolder and its owner. The
  // 'Okay' that follows closes this message, whereas the later one confirms a deletion.
  await expect(own.page.getByText('“From Jonas” belongs to Jonas')).toBeVisible();
  await own.inDialog('Okay').click();
  await own.closeMenu();
  await own.share('Jonas', 'No Access');
  await own.button('Refresh').click();
  await own.setting('Delete');
  await own.inDialog('Okay').click();
  await expect(own.heading).toHaveText('Home');
  // Resolves the path against the current address, which keeps the host and port of the running
  // app.
  await theirs.page.goto(new URL('/app/folders', theirs.page.url()).href);
  // The colleague's folder outlives the one that contained it and is now found at the colleague's
  // Home.
  await expect(theirs.card('From Jonas')).toBeVisible();
});

test("the owner of a plan sees a colleague's changes after a refresh", async ({ openApp }) => {
  test.slow();
  const options = { width: 1280 };
  // The owner is the user named here, while the second page is opened without a user and so
  // belongs to the default one. In the other tests with two users, the roles of the variables are
  // the same but the accounts differ.
  const own = new FoldersPage(
    await openApp('/app/folders/990103', { ...options, user: 'colleague@kestrova.test' }),
  );
  await own.page.locator('app-clipboard').getByRole('button', { name: 'Close' }).click();
  const theirs = new FoldersPage(await openApp('/app/folders/990103', options));
  // The plan is open on both pages before it is edited, so the owner is looking at the old title
  // when Refresh is pressed.
  for (const folder of [own, theirs]) await folder.card('Club warm-up').click();
  const planner = new PlannerPage(theirs.page);
  await theirs.page.getByRole('button', { name: 'VIEW' }).click();
  await planner.edit();
  await planner.write('Title', 'Warm in ten minutes');
  await planner.save();
  await planner.close();
  await expect(theirs.card('Warm in ten minutes')).toBeVisible();
  await own.button('Refresh').click();
  // Leaves out summaries that are switched off by the inert attribute, since a page may keep more
  // than one and the heading has to come from the active one.
  const shown = own.page.locator('app-session-summary:not([inert])');
  await expect(shown.getByRole('heading', { level: 1 })).toHaveText('Warm in ten minutes');
});

test('a colleague who loses the right to edit can keep the changes as a new plan', async ({
  openApp,
}) => {
  test.slow();
  const own = new FoldersPage(await openApp('/app/folders/9', { width: 1280 }));
  await own.share('Jonas', 'Can Edit');
  const options = { width: 1280, user: 'jonas@kestrova.test' };
  const theirs = new FoldersPage(await openApp('/app/folders/9', options));
  await theirs.card('Pressing in pairs').click();
  const planner = new PlannerPage(theirs.page);
  // Goes further than a plain check for inert: a summary inside an inert element is skipped too,
  // because it does not carry the attribute itself.
  const summary = theirs.page.locator('app-session-summary:not([inert], [inert] *)');
  await summary.getByRole('button', { name: 'VIEW' }).click();
  await planner.edit();
  await planner.write('Title', 'Pressing in threes');
  // The right is withdrawn after the title was typed and before Save is pressed, so the page finds
  // out only from the failed save.
  await own.share('Jonas', 'Can View');
  await planner.button('Save').click();
  await expect(theirs.page.getByText('You may only view this plan now.')).toBeVisible();
  await theirs.inDialog('Keep it').click();
  // Closing has to wait until the copy is stored and the editor has left its editing state, which
  // the missing Save button shows.
  await planner.button('Save').waitFor({ state: 'detached' });
  await planner.close();
  // Opens Home afresh for the colleague. The copy has to be there, outside the shared folder where
  // the original lies.
  const home = new FoldersPage(await openApp('/app/folders', options));
  await expect(home.card('Pressing in threes')).toBeVisible();
  await expect(own.card('Pressing in pairs')).toBeVisible();
});

test('coaches find a folder that was shared with their group', async ({ openApp }) => {
  const options = { width: 1280, user: 'staff@kestrova.test' };
  const own = new FoldersPage(await openApp('/app/folders/990041', options));
  await own.button('Share folder').click();
  const dialog = own.page.locator('app-share-modal');
  const league = dialog.locator('.offer', { hasText: 'Southern Coaches’ League (2 members)' });
  await league.getByRole('button', { name: 'SHARE' }).click();
  // Given an array, this passes if one of the listed people matches, so further entries do no
  // harm. Sharing with the group has to list its members by name.
  await expect(dialog.locator('.person')).toContainText(['Marcus Oyelaran']);
  await dialog.getByRole('button', { name: 'INVITE' }).click();
  await own.page.getByPlaceholder('Enter Name or Email').fill('priya@kestrova.test');
  await own.inDialog('SHARE').click();
  await expect(own.page.getByText('Folder Shared')).toBeVisible();
  // Opened a second time to check that the invitation was kept and not just confirmed by a
  // message.
  await own.button('Share folder').click();
  await expect(dialog.locator('.person', { hasText: 'Priya' })).toBeVisible();
  // Marcus was not invited by address. He can find the folder only through the group.
  const theirs = new FoldersPage(await openApp('/app/folders', { user: 'marcus@kestrova.test' }));
  await theirs.card('Larkfield Hockey Club').click();
  await expect(theirs.card('How we warm up')).toBeVisible();
});

test('everybody with the address can open a public folder until it is private again', async ({
  openApp,
}) => {
  const own = new FoldersPage(await openApp('/app/folders/9', { width: 1280 }));
  // Changes the folder through its settings menu, confirms and waits for the message, so the next
  // step starts after the server has agreed.
  const turn = async (entry: string) => {
    await own.setting(entry);
    await own.inDialog('Okay').click();
    // A message from an earlier call may still be on screen, and a locator that matches two
    // elements would fail this check. Hence the last one is taken.
    await expect(own.page.getByText('Folder Updated!').last()).toBeVisible();
  };
  await turn('Make Public');
  const theirs = new FoldersPage(await openApp('/app/folders/9', { user: 'priya@kestrova.test' }));
  await expect(theirs.card('Pressing in pairs')).toBeVisible();
  // Public means readable: a visitor can open the folder but gets neither the button for adding
  // nor any action on a plan.
  await expect(theirs.button('Add to this folder')).toHaveCount(0);
  expect(await theirs.allowedActions('Pressing in pairs')).toEqual([]);
  await turn('Make Private');
  // The visitor's page still holds the folder from before, so it has to ask again to be turned
  // away.
  await theirs.page.reload();
  await expect(theirs.shown).toContainText('not shared with you');
});

test('a folder is created only once, even if the connection fails and the user tries again', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  // The list has to be loaded before FolderSearch is cut off below, because it could not be filled
  // afterwards.
  await folders.card('Set pieces').waitFor();
  // The server creates the folder, but neither its reply nor a check gets through.
  await dropReplies(page, '**/CreateFolder.do*');
  await page.route('**/FolderSearch.do*', (route) => route.abort());
  await folders.addFolder('Rainy days');
  await expect(page.getByText('could not confirm that your folder was saved')).toBeVisible();
  // Lets the check through again, so that the second attempt can discover the folder that the
  // first one has already created.
  await page.unroute('**/FolderSearch.do*');
  // A double click sends two quick presses, which must not lead to a second folder either.
  await folders.inDialog('CREATE').dblclick();
  await expect(page.getByText('Your new folder has been created!')).toBeVisible();
  await page.reload();
  // Counted after a reload, so the number comes from what the server stores and not from what the
  // page had assumed.
  await expect(folders.cards.filter({ hasText: 'Rainy days' })).toHaveCount(1);
  expectedErrors();
});

test("a deleted folder or drawing disappears even if the server's reply is lost", async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  // One pattern for both deletions: it matches DeleteCustomPractice.do for the drawing and
  // DeleteFolder.do for the folder. Creating the folder is not affected.
  await dropReplies(page, /\/Delete(CustomPractice|Folder)\.do/);
  await folders.addFolder('For a day');
  await folders.card('For a day').click();
  await folders.setting('Delete');
  await folders.inDialog('Okay').click();
  await expect(page.getByText('This folder has been deleted!')).toBeVisible();
  await expect(folders.heading).toHaveText('Home');
  const viewer = page.locator('app-virtual-content-swiper');
  await folders.card('Autosave 12').click();
  await expect(viewer).toContainText('Press on the left');
  await folders.use('Autosave 12', 'Delete');
  await folders.inDialog('Okay').click();
  await expect(page.getByText('This file has been deleted!')).toBeVisible();
  await expect(folders.card('Autosave 12')).toHaveCount(0);
  // The drawing was open when it was deleted from the list, so its viewer has to close along with
  // the card.
  await expect(viewer).toHaveCount(0);
  expectedErrors();
});

test('a drawing that is no longer shared is reported as unavailable, not as deleted', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  // The card has to be on screen before the store changes. Otherwise the drawing would not be
  // listed and could not be chosen for deletion.
  await folders.card('Autosave 12').waitFor();
  const drawing = sketches(server.store).find(({ title }) => title === 'Autosave 12');
  // The drawing stays in the store but gets another author and another folder number, so the user
  // loses access without anything being deleted.
  Object.assign(drawing!, { authorId: 4102, sessionFolderId: -1 });
  await folders.use('Autosave 12', 'Delete');
  await folders.inDialog('Okay').click();
  await expect(page.getByText('This file is no longer available to you.')).toBeVisible();
  await expect(folders.card('Autosave 12')).toHaveCount(0);
});

test('a drawing that was deleted on another device closes when its folder is loaded again', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  const viewer = page.locator('app-virtual-content-swiper');
  await folders.card('Autosave 12').click();
  await expect(viewer).toBeVisible();
  const drawing = sketches(server.store).find(({ title }) => title === 'Autosave 12');
  // The record is handed to another author instead of being removed. For this user the result is
  // the same: the next load of the folder no longer contains it.
  Object.assign(drawing!, { authorId: 4102, sessionFolderId: -1 });
  await folders.button('Refresh').click();
  await expect(page.getByText('This drawing is no longer here.')).toBeVisible();
  await expect(viewer).toHaveCount(0);
});

test('a click opens the card that was pressed, even if the list changes before the release', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  await folders.card('Club plans').hover();
  // Press and release are sent apart, so that the list can change in between. An ordinary click
  // would leave no gap.
  await page.mouse.down();
  // Sets the text by script and announces it with an input event. The mouse button stays down on
  // the card meanwhile, and the field does not take the focus.
  await page.getByPlaceholder('Search this folder').evaluate((field: HTMLInputElement) => {
    field.value = 'Set pieces';
    field.dispatchEvent(new Event('input'));
  });
  await expect(folders.cards.first()).toHaveText('Set pieces');
  // If press and release hit different elements, browsers send the click to their nearest common
  // ancestor. The page therefore has to remember which card was pressed: 'Club plans' must open,
  // not 'Set pieces', which now comes first.
  await page.mouse.up();
  await expect(folders.heading).toHaveText('Club plans');
});

test("the cards stay in place when the sport's free plan loads late", async ({
  openApp,
  control,
}) => {
  // Holds the free plan back for a second, long enough for the other cards to be shown and
  // recorded without it.
  await control('next', { action: 'drills/JSON/Session.do', delayMs: 1000 });
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  // Starts listening before the cards are awaited, so the delayed response cannot slip by
  // unnoticed.
  const loaded = page.waitForResponse(/JSON\/Session\.do/);
  await expect(folders.cards.first()).toBeVisible();
  const before = await folders.cards.allTextContents();
  await loaded;
  // Gives the page time to finish whatever the late plan sets off. Comparing right after the
  // response could miss a card that moves a moment later.
  await page.waitForLoadState('networkidle');
  expect(await folders.cards.allTextContents()).toEqual(before);
  const frame = new FramePage(page);
  await frame.choose('Home');
  await frame.choose('Folders');
  // The late plan is not lost. It joins the list when the user comes back, at a time when no card
  // can jump away from under the finger.
  await expect(folders.card('Passes That Beat a Press')).toBeVisible();
});

test('a folder created or described on one device appears so on another', async ({ openApp }) => {
  // The phone loads its list first, so the folder made at the desk is missing from it.
  const phone = new FoldersPage(await openApp('/app/folders'));
  const desk = new FoldersPage(await openApp('/app/folders', { width: 1280 }));
  await desk.addFolder('Made at the desk');
  await expect(desk.card('Made at the desk')).toBeVisible();
  await phone.card('Set pieces').click();
  // Returning from a folder has to bring the list at Home up to date, as the phone is not reloaded
  // at any point.
  await phone.button('Back').click();
  // The phone opens the folder while it has no new description yet. The dialog further down
  // therefore has to show what the server holds, not what was known on opening.
  await phone.card('Made at the desk').click();
  await desk.card('Made at the desk').click();
  await desk.setting('Edit');
  await desk.page.getByLabel('DESCRIPTION').fill('For rainy days');
  await desk.inDialog('UPDATE').click();
  await expect(desk.page.getByText('Your new folder has been updated!')).toBeVisible();
  await phone.setting('Edit');
  await expect(phone.page.getByLabel('DESCRIPTION')).toHaveValue('For rainy days');
});

for (const network of ['a usual network', 'a network without a live connection']) {
  test(`uploaded files appear in the open folder at once on ${network}`, async ({ openApp }) => {
    const page = await openApp('/app/folders/9');
    if (network !== 'a usual network') {
      // The pattern matches any address, so new sockets are closed at once. The page had loaded
      // before this was set up, which is why it is reloaded.
      await page.routeWebSocket(/./, (socket) => socket.close());
      await page.reload();
    }
    const folders = new FoldersPage(page);
    await folders.button('Add to this folder').click();
    await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
    const files = ['src/assets/gfx/logo.png', 'local-server/samples/media/season-overview.pdf'];
    const paths = files.map((file) => join(import.meta.dirname, '..', file));
    await page.getByLabel('Files', { exact: true }).setInputFiles(paths);
    await folders.inDialog('Upload').click();
    // The card carries the file's name without its ending: season-overview.pdf becomes
    // 'season-overview'.
    await expect(folders.card('season-overview')).toBeVisible();
    await folders.card('logo').click();
    await expect(page.locator('app-virtual-content-swiper')).toContainText('logo');
  });
}

test('the list stays at the uploaded photos while an older item is open', async ({ openApp }) => {
  const page = await openApp('/app/folders', { width: 1280, clock: true });
  const folders = new FoldersPage(page);
  await folders.card('Week 2').click();
  const list = folders.shown.locator('.rows');
  const top = () => list.evaluate(({ scrollTop }) => scrollTop);
  // Opening this item scrolls the list down to it. Only because the list was clearly away from its
  // top does the zero at the end mean anything.
  await expect.poll(top).toBeGreaterThan(200);
  await folders.button('Add to this folder').click();
  await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
  const photo = readFileSync(join(import.meta.dirname, '../src/assets/gfx/logo.png'));
  // Enough files to move the open item to another row.
  const files = [1, 2, 3, 4].map((index) => ({
    name: `photo ${index}.png`,
    mimeType: 'image/png',
    buffer: photo,
  }));
  await page.getByLabel('Files', { exact: true }).setInputFiles(files);
  await folders.inDialog('Upload').click();
  // Moves to the top as a user would to see the new photos. From here on the list must not return
  // to the open item.
  await list.evaluate((rows) => rows.scrollTo(0, 0));
  for (const { name } of files) await expect(folders.card(name)).toBeVisible();
  // Moving to the open item would take 400 ms.
  await page.clock.runFor(600);
  // The 600 ms just played on the page's clock outlast the 400 ms of such a move, so it would have
  // shown by now.
  expect(await top()).toBe(0);
});

test('a failed deletion keeps the drawing, and a folder that did not load can be loaded again', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  // No error status is given, only a body that is not a confirmation. The page has to judge by the
  // content of the reply.
  await control('next', { action: 'drills/DeleteCustomPractice.do', body: 'no role' });
  await folders.use('Autosave 12', 'Delete');
  await folders.inDialog('Okay').click();
  await expect(page.getByText('File Delete Failed')).toBeVisible();
  await folders.inDialog('OK').click();
  // The alert has to be gone before Escape is pressed, so that the key does not go to it.
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(folders.card('Autosave 12')).toBeVisible();

  // Prepared after Home has loaded, so the failure hits the request for 'Season archive'. 'Try
  // again' then gets a proper reply.
  await control('next', { action: 'drills/Docs/FolderSearch.do', status: 500 });
  await folders.card('Season archive').click();
  await folders.shown.getByRole('button', { name: 'Try again' }).click();
  await expect(folders.card('Board 1')).toBeVisible();
  expectedErrors();
});

test('a folder with a thousand items renders only those in view, also after a tablet was turned', async ({
  openApp,
  server,
}) => {
  const all = sketches(server.store);
  const [first] = all;
  for (let index = 0; index < 1000; index++) {
    // Copies of the first drawing with their own number, title and folder: index 0 gives 700000
    // and 'Sheet 0', index 999 gives 700999 and 'Sheet 999'. They are added before the page opens.
    all.push({
      ...first,
      customPracticeId: 700_000 + index,
      title: `Sheet ${index}`,
      sessionFolderId: 12,
    });
  }
  const page = await openApp('/app/folders/12', { width: 1280 });
  const folders = new FoldersPage(page);
  await expect(folders.cards.first()).toBeVisible();
  // Fewer than 80 of the thousand cards may exist in the page, which shows that the rest are left
  // out and not just scrolled out of sight.
  expect(await folders.cards.count()).toBeLessThan(80);
  // Wheel events go to the element under the mouse, so it has to be over the list before
  // scrolling.
  await folders.cards.first().hover();
  await page.mouse.wheel(0, 9000);
  const inView = folders.shown.getByText('Sheet 255', { exact: true });
  await expect(inView).toBeInViewport();
  const cardsInRow = () => folders.shown.locator('.row').nth(1).locator('app-folder-card').count();
  const before = await cardsInRow();
  await page.setViewportSize({ width: 800, height: 1280 });
  // Waits for the new layout with another number of cards per row. Otherwise the next check could
  // look at the old one, where the item was in view anyway.
  await expect.poll(cardsInRow).not.toBe(before);
  await expect(inView).toBeInViewport();
  // The item is far from the part on screen, so the search has to work on the data and not on the
  // rendered cards. It also ignores case.
  await folders.shown.getByLabel('Search this folder').fill('sheet 987');
  await expect(folders.cards).toHaveText(['Sheet 987']);
});

test('a drawing deleted in the list is gone from the open viewer, which stays at its item', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  await folders.card('Whiteboard after training').click();
  const shown = page.locator('app-carousel .slide.active');
  // The position may be any number; what counts is the total, which has to fall from 22 to 21
  // while the same item stays open.
  await expect(shown).toHaveAttribute('aria-label', /^\d+ of 22$/);
  await folders.use('Autosave 12', 'Delete');
  await folders.inDialog('Okay').click();
  await expect(shown).toHaveAttribute('aria-label', /^\d+ of 21$/);
  await expect(shown.getByRole('heading', { name: 'Whiteboard after training' })).toBeVisible();
  // The drawing has taken the place of a plan in the list.
  await expect(shown.locator('app-sketch')).toBeVisible();
});

test('a text typed for a drawing is saved to it alone, even if the list has grown before the next card is tapped', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  const sketch = new SketchPage(page);
  // Reads the titles from the server's store at each call, so before and after can be compared
  // without relying on what the page shows.
  const titles = () => sketches(server.store).map(({ title }) => title);
  const before = titles();
  const search = folders.shown.getByLabel('Search this folder');
  // Narrows the list before the drawing is opened, so the viewer starts with few items. Clearing
  // the text later makes the list grow while the title is being edited.
  await search.fill('training');
  await expect(folders.card('Autosave 12')).toHaveCount(0);
  await folders.card('Whiteboard after training').click();
  await sketch.editTexts();
  await search.fill('');
  await expect(folders.card('Autosave 12')).toBeVisible();
  // Puts the cursor at the end, so that the typed words are added to the title instead of landing
  // inside it.
  await sketch.titleField().press('End');
  await page.keyboard.type(' in the rain');
  // Choosing the next card is what makes the page save the typed text. By then the position of the
  // edited drawing may have changed, so a save by position would hit the wrong one.
  await folders.card('Autosave 12').click();
  await expect(page.getByText('Changes Saved')).toBeVisible();
  // In the replacement, $& stands for the matched text, so 'Whiteboard after training' becomes
  // 'Whiteboard after training in the rain'. The anchors leave titles that merely contain these
  // words as they are.
  const renamed = (title: string) => title.replace(/^Whiteboard after training$/, '$& in the rain');
  // Compares the complete list, which also fails if another drawing was renamed.
  expect(titles()).toEqual(before.map(renamed));
});

test('a coach creates a folder while moving a drawing into it', async ({ openApp }) => {
  const page = await openApp('/app/folders');
  const folders = new FoldersPage(page);
  await folders.use('Autosave 12', 'Move');
  // The menu has to be gone before the next button is looked for, as two dialogs could overlap for
  // a moment.
  await page.locator('app-options-modal').waitFor({ state: 'detached' });
  await folders.inDialog('New folder').click();
  // The name is typed with the keyboard alone, so the field has to have received the focus by
  // itself.
  await expect(page.getByLabel('Folder Name')).toBeFocused();
  await page.keyboard.type('Rain & mud');
  await folders.inDialog('Add Folder').click();
  await folders.inDialog('Rain & mud').click();
  await newest(page, 'app-move-folder').getByText('MOVE HERE').click();
  await expect(folders.card('Autosave 12')).toHaveCount(0);
  await folders.card('Rain & mud').click();
  await expect(folders.cards).toHaveText(['Autosave 12']);
});

test('a move that fails is reported, although the user has closed its dialog', async ({
  control,
  expectedErrors,
  openApp,
}) => {
  const page = await openApp('/app/folders', { width: 1280 });
  const folders = new FoldersPage(page);
  // The delay leaves 1.5 seconds to close the dialog before the failure arrives.
  await control('next', { action: 'drills/SaveCustomPractice.do', status: 500, delayMs: 1500 });
  await folders.moveInto('Autosave 12', 'Set pieces');
  await page.keyboard.press('Escape');
  // Confirms that the dialog is closed, so the message awaited next cannot depend on it being
  // open.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.getByText('It could not be moved here.')).toBeVisible();
  // The failed move must leave the drawing where it was.
  await expect(folders.card('Autosave 12')).toBeVisible();
  expectedErrors();
});
