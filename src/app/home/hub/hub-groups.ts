import type { VoucherGroup } from '../../account/user-details';
import type { SessionFolder } from '../../folders/session-folder';
import { HUB_CHOOSER } from '../../folders/session-folder';
import { below } from '../../core/http/addresses';

/** Its members get their pages elsewhere. */
const UNLISTED = 233_256;

const hasPicture = ({ groupIcon, sponsorIcon }: VoucherGroup) => !!groupIcon || !!sponsorIcon;

/** The groups that can be shown by a picture of their own. */
export const shownGroups = (groups: readonly VoucherGroup[] = []): VoucherGroup[] =>
  groups.filter((group) => hasPicture(group) && group.noltVoucherId !== UNLISTED);

export const managedGroups = (groups: readonly VoucherGroup[] = []): VoucherGroup[] =>
  groups.filter((group) => hasPicture(group) && group.voucherAdmin);

/** Pictures that lie on the main server go by their path there. */
export const groupPicture = (path: string, mainServer: string): string =>
  path.includes('/drills') ? below(mainServer, path) : path;

/** What a user's groups lend them: the one group's folder, or a choice between several. */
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
