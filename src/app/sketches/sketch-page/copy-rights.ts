import type { UserDetails } from '../../account/user-details';
import type { SessionFolder } from '../../folders/session-folder';
import type { Sketch } from '../sketch';

/**
 * Returns whether users can copy this item of their own. Uploads and drawings without a canvas have
 * nothing to edit.
 */
export function isCopyable({ customType, template }: Sketch): boolean {
  return (template !== null || customType === 'ANIM') && !customType?.includes('AWSU');
}

/**
 * Returns whether a user may copy somebody else's item, which takes the right to add to its folder.
 */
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
