/*
 * Checks how a user's groups are reduced to one folder, and which of them are listed for showing
 * and for managing.
 */
import { expect, it } from 'vitest';
import type { VoucherGroup } from '../../account/user-details';
import { hubFolder, managedGroups, shownGroups } from './hub-groups';

/**
 * `more` is spread last, so that a test can blank the icon that a group has by default.
 */
const group = (id: number, folder?: number, more: VoucherGroup = {}): VoucherGroup => ({
  noltVoucherId: id,
  groupIcon: '/drills/img/a.svg',
  sponsorIcon: '',
  folders: folder ? [{ sessionFolderId: folder, folderName: `Folder ${folder}` }] : [],
  ...more,
});

// A `choice` of undefined means a result without subfolders. Two groups that share folder 10 still
// give the chooser, 999, with the single entry 10, because the number of groups decides and not
// the number of different folders.
it.each([
  { name: 'one group', groups: [group(1, 10)], id: 10, choice: undefined },
  { name: 'one without a folder', groups: [group(1)], id: undefined, choice: undefined },
  { name: 'two without any', groups: [group(1), group(2)], id: undefined, choice: undefined },
  { name: 'two with one folder', groups: [group(1, 10), group(2, 10)], id: 999, choice: [10] },
  {
    name: 'several, one without',
    groups: [group(1, 11), group(2), group(3, 10)],
    id: 999,
    choice: [11, 10],
  },
])('finds the folder that the groups share: $name', ({ groups, id, choice }) => {
  const folder = hubFolder(groups);
  expect(folder?.sessionFolderId).toBe(id);
  expect(folder?.subFolders?.map(({ sessionFolderId }) => sessionFolderId)).toEqual(choice);
});

it('shows groups that have a picture, and the unlisted group only among the managed ones', () => {
  // Group 2 has no picture at all and group 3 only a sponsor's, while 233256 is kept from the
  // shown groups by its id alone.
  const groups = [
    group(233_256, 1, { voucherAdmin: true }),
    group(2, 2, { groupIcon: '' }),
    group(3, 3, { groupIcon: '', sponsorIcon: '/drills/b.svg' }),
    group(4, 4, { voucherAdmin: true }),
  ];
  const ids = (list: VoucherGroup[]) => list.map(({ noltVoucherId }) => noltVoucherId);
  expect(ids(shownGroups(groups))).toEqual([3, 4]);
  expect(ids(managedGroups(groups))).toEqual([233_256, 4]);
});
