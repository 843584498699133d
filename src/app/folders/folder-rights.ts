/** What somebody may do in a folder. The app and the local server judge by this one table. */
export type Access = 'owner' | 'edit' | 'contribute' | 'view';

/** Whether they may put things into it. */
export const mayAdd = (access?: Access): boolean => !!access && access !== 'view';

/** Rename it, make it public or private, and move and delete what others have put there. */
export const mayChange = (access?: Access): boolean => access === 'owner' || access === 'edit';

interface Given {
  editAccess?: boolean;
  contributeAccess?: boolean;
}

/** Who has neither may only look. */
export const accessOf = ({ contributeAccess, editAccess }: Given): Access =>
  editAccess ? 'edit' : contributeAccess ? 'contribute' : 'view';

/** What a folder's record tells of its rights. */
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

/** What a reader of the folder may do in it. */
export function accessIn(folder: RatedFolder, userAccountId: number | undefined): Access {
  if (Number(folder.authorId) === Number(userAccountId)) return 'owner';
  const share = shareOf(folder, userAccountId);
  if (share) return accessOf(share);
  // A folder that is neither public nor shared belongs to a group, whose members add to it.
  return folder.bespokeClass || folder.live ? 'view' : 'contribute';
}

/** Whether it was shared with them for looking alone; readers of public folders are told nothing. */
export const isViewOnly = (folder: RatedFolder, userAccountId: number | undefined): boolean =>
  accessIn(folder, userAccountId) === 'view' && !!shareOf(folder, userAccountId);
