/*
 * Tests of what a colleague's account can do with a group and with a shared folder. The actions go
 * through the page, while control prepares how the server answers the next requests. At the end,
 * each test also reads the server's store directly, because the page could show a change that was
 * not kept for the other members.
 */
import { folders as sharedFolders } from '../local-server/folders/folder-tree.ts';
import { accounts } from '../local-server/samples/accounts.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { expect, sendEmptyReplies, test } from './support/test.ts';

test("a group's manager renames it, changes its picture and sees what its members do", async ({
  openApp,
  control,
  server,
}) => {
  // Wide enough for the clipboard, which opens by itself beside the page.
  const page = await openApp('/app/home', { user: 'colleague@kestrova.test', width: 1400 });
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('Group management').click();

  await button('Edit voucher name').click();
  const name = page.getByRole('textbox', { name: 'Edit name' });
  await name.fill('Lar');
  // Three letters are too few to save. The longer name that follows contains & and #, which have a
  // meaning of their own in addresses and form data, so the later checks also show that they
  // arrive unchanged.
  await expect(button('SAVE')).toBeDisabled();
  await name.fill('Larkfield & District #1');
  // The failing reply is arranged before the first press. The second press then sends the same
  // text, which shows that the box stays usable after an error.
  await control('next', { action: 'drills/SaveNewNoltVtitle.do', body: 'error' });
  await button('SAVE').click();
  await expect(page.getByText('there was an error saving')).toBeVisible();
  await sendEmptyReplies(control, 'SaveNewNoltVtitle');
  await button('SAVE').click();
  await expect(page.getByRole('heading', { name: 'Larkfield & District #1' })).toBeVisible();
  const banner = page.locator('app-sports-hub-banner');
  await expect(banner.getByText('Larkfield & District #1')).toBeVisible();

  await button('Upload group icon').click();
  // The wait has to begin before the press that opens the chooser. It is not awaited here, because
  // nothing would open the chooser and the test would hang.
  const chooser = page.waitForEvent('filechooser');
  await button('Choose file').click();
  await button('From Folder').click();
  await (await chooser).setFiles('src/assets/gfx/bg1.jpg');
  await button('Done').click();
  await expect(page.getByText('Group image has been saved!')).toBeVisible();

  await button('Review').click();
  // A total of 0 doesn't match, whereas 3 or 10 does.
  await expect(page.getByRole('row', { name: /Total:/ })).toContainText(/[1-9]/);
  await expect(page.getByRole('row', { name: /Robin Ashdown/ })).toBeVisible();
  // Each account holds its own entry for the group, so the entries are gathered from all accounts.
  // If one kept the old title, the set below would have two members instead of one.
  const groups = accounts(server.store).flatMap(({ groups }) =>
    groups.filter(({ voucherId }) => voucherId === 41),
  );
  expect(new Set(groups.map(({ title }) => title))).toEqual(new Set(['Larkfield & District #1']));
  expect(new Set(groups.map(({ groupIcon }) => groupIcon)).size).toBe(1);
  // The chosen file is a JPEG, but the stored icon's name ends in .png.
  expect(groups[0].groupIcon).toMatch(/\.png$/);
});

test("a folder's sharing dialog shows the access that members get when it is shared with their group", async ({
  control,
  openApp,
  server,
}) => {
  const user = 'colleague@kestrova.test';
  const folders = new FoldersPage(await openApp('/app/folders/990101', { user }));
  const dialog = folders.page.locator('app-share-modal');
  const person = (name: string) => dialog.locator('.person', { hasText: name });
  // The alert must be gone before this returns, or it could cover the next control to be pressed.
  const choose = async (name: string, level: string) => {
    await person(name).locator('ion-select').click();
    await folders.page.getByRole('radio', { name: level }).click();
    await folders.inDialog('Okay').click();
    await expect(folders.page.locator('ion-alert')).toHaveCount(0);
  };
  await folders.button('Share folder').click();
  // Nothing below waits for a reply before choosing Jonas's level, so slow replies let the
  // requests overlap.
  await control('next', { action: 'drills/MyStuff/ShareFolder.do', delayMs: 500, times: 3 });
  await choose('Robin', 'No Access');
  await dialog.getByRole('button', { name: 'SHARE' }).click();
  await choose('Jonas', 'Can Edit');
  await expect(person('Priya')).toContainText('Can View');
  // Robin was set to No Access just before, and sharing with the group replaces that.
  await expect(person('Robin')).toContainText('Can View');
  await expect(person('Jonas')).toContainText('Can Edit');
  // Jonas's new access leaves the subfolders open, as sharing with the group has made them.
  const shared = () => sharedFolders(server.store).find((one) => one.sessionFolderId === 990_101)!;
  // The dialog can show a level before the store has it, so the folder is looked up again on each
  // try. The subfolders are checked only after this. Earlier, their flag could still be true from
  // sharing with the group, and would say nothing about Jonas's change.
  await expect.poll(() => shared().shares.some(({ editAccess }) => editAccess)).toBe(true);
  expect(shared().shareSubFolders).toBe(true);
});
