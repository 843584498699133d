import type { SessionFolder } from './session-folder';

/** What somebody may do in a folder; the server holds to the same. */
export interface FolderRights {
  isOwner: boolean;
  /** They may look at what is inside, and no more. */
  readOnly: boolean;
  /** Whether they may put things into it. */
  canAdd: boolean;
  /** Whether they may rename the folder and make it public or private. */
  canChange: boolean;
  /** Whether they may move and delete what others have put there. */
  canManageAll: boolean;
}

export function rightsIn(folder: SessionFolder, userAccountId: number | undefined): FolderRights {
  const me = Number(userAccountId);
  const isOwner = Number(folder.authorId) === me;
  const share = folder.sharedUsers?.find((one) => Number(one.userAccount.userAccountId) === me);
  const readOnly = !isOwner && !!share && !share.editAccess && !share.contributeAccess;
  const isForAll = !!folder.bespokeClass || folder.live === true;
  return {
    isOwner,
    readOnly,
    canAdd: isOwner || !!share?.contributeAccess || (!isForAll && !readOnly),
    // A folder that is neither public nor shared was never given to anybody else.
    canChange: isOwner || (share ? !!share.editAccess : folder.live !== true),
    canManageAll: isOwner || !!share?.editAccess || (!share && !isForAll),
  };
}
