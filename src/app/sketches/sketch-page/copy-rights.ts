import type { UserDetails } from '../../account/user-details';
import type { SessionFolder } from '../../folders/session-folder';
import type { Sketch } from '../sketch';

/** Whether the menu offers to copy an own item: uploads and drawings without a canvas have nothing to go on with. */
export function isCopyable({ customType, template }: Sketch): boolean {
  return (template !== null || customType === 'ANIM') && !customType?.includes('AWSU');
}

/** Whether somebody else may copy the item: who may add to the folder that they have opened it from. */
export function mayCopyFrom(
  folder: SessionFolder | undefined,
  sketch: Sketch,
  { user }: UserDetails,
): boolean {
  if (!folder || !user || folder.sessionFolderId !== sketch.sessionFolderId) return false;
  if (folder.authorId === user.userAccountId) return true;
  const share = folder.sharedUsers?.find(
    ({ userAccount }) => userAccount.userAccountId === user.userAccountId,
  );
  return !!(share?.contributeAccess || share?.editAccess);
}
