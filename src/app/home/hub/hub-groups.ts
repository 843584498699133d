import type { VoucherGroup } from '../../account/user-details';
import { joinUrl } from '../../core/http/addresses';
import type { SessionFolder } from '../../folders/session-folder';
import { HUB_CHOOSER } from '../../folders/session-folder';

/** Id of a group whose members have their own pages elsewhere. */
const UNLISTED = 233_256;

const hasPicture = ({ groupIcon, sponsorIcon }: VoucherGroup) => !!groupIcon || !!sponsorIcon;

/** Returns the groups that are shown by their picture. */
export const shownGroups = (groups: readonly VoucherGroup[] = []): VoucherGroup[] =>
  groups.filter((group) => hasPicture(group) && group.noltVoucherId !== UNLISTED);

export const managedGroups = (groups: readonly VoucherGroup[] = []): VoucherGroup[] =>
  groups.filter((group) => hasPicture(group) && group.voucherAdmin);

/** Returns the address of a group's picture, which may be a path on the main server. */
export const groupPicture = (path: string, mainServer: string): string =>
  path.includes('/drills') ? joinUrl(mainServer, path) : path;

/** Returns the folder that a user's groups share, or a choice if there are several groups. */
export function hubFolder(groups: readonly VoucherGroup[] = []): SessionFolder | undefined {
  const folders = groups.flatMap(({ folders: [first] = [] }) => (first ? [first] : []));
  if (groups.length < 2 || !folders.length) return folders[0];
  const ids = folders.map(({ sessionFolderId }) => sessionFolderId);
  return {
    folderName: 'SportsHub',
    description: 'you are linked to multiple hubs, please choose',
    sessionFolderId: HUB_CHOOSER,
    subFolders: folders.filter((_, index) => ids.indexOf(ids[index]) === index),
  };
}
