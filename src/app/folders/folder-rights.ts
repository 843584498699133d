/** What a user may do in a folder. Both the app and the local server use these rules. */
export type Access = 'owner' | 'edit' | 'contribute' | 'view';

/** Returns whether the user may add items to the folder. */
export const mayAdd = (access?: Access): boolean => !!access && access !== 'view';

/**
 * Returns whether the user may rename the folder, make it public or private, and move or delete
 * items of others.
 */
export const mayChange = (access?: Access): boolean => access === 'owner' || access === 'edit';

interface Given {
  editAccess?: boolean;
  contributeAccess?: boolean;
}

/** Users without either flag may only view the folder. */
export const accessOf = ({ contributeAccess, editAccess }: Given): Access =>
  editAccess ? 'edit' : contributeAccess ? 'contribute' : 'view';

/** The fields of a folder that decide about access. */
interface RatedFolder {
  authorId?: number;
  live?: boolean;
  bespokeClass?: string;
  sharedUsers?: (Given & { userAccount: { userAccountId?: number } })[];
}

const shareOf = (folder: RatedFolder, userAccountId: number | undefined) =>
  folder.sharedUsers?.find(
    ({ userAccount }) => Number(userAccount.userAccountId) === Number(userAccountId),
  );

/** Returns what the user may do in the folder. */
export function accessIn(folder: RatedFolder, userAccountId: number | undefined): Access {
  if (Number(folder.authorId) === Number(userAccountId)) return 'owner';
  const share = shareOf(folder, userAccountId);
  if (share) return accessOf(share);
  // A folder that is neither public nor shared with the user belongs to a group, whose members may
  // add to it.
  return folder.bespokeClass || folder.live ? 'view' : 'contribute';
}

/**
 * Returns whether the folder was shared with the user for viewing only. This is false for public
 * folders, which show no such notice.
 */
export const isViewOnly = (folder: RatedFolder, userAccountId: number | undefined): boolean =>
  accessIn(folder, userAccountId) === 'view' && !!shareOf(folder, userAccountId);

/** Returns whether others can open the folder, too. */
export const isForOthers = ({ live, sharedUsers }: RatedFolder): boolean =>
  !!live || !!sharedUsers?.length;
