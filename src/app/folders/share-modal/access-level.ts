/*
 * Translates between the access levels shown to the user and the flags and form fields used for a
 * share.
 */
import type { FolderShare } from '../session-folder';

export type AccessLevel = 'no' | 'view' | 'contribute' | 'edit';

/** Access levels with their translation keys and explanations. */
export const LEVELS: readonly { value: AccessLevel; key: string; allows?: string }[] = [
  { value: 'no', key: 'folder.share.no' },
  {
    value: 'view',
    key: 'folder.share.view',
    allows: 'The user can only view the sessions in the folder.',
  },
  {
    value: 'contribute',
    key: 'folder.share.contribute',
    allows: 'The user can view the sessions in the folder and add their own.',
  },
  {
    value: 'edit',
    key: 'folder.share.edit',
    allows:
      'The user can both view and edit the sessions in the folder and add their own. They can also delete sessions for everybody.',
  },
];

/**
 * An existing share means at least viewing, so "no" is never returned. If both flags are set,
 * contributing wins.
 */
export function levelOf({ contributeAccess, editAccess }: FolderShare): AccessLevel {
  return contributeAccess ? 'contribute' : editAccess ? 'edit' : 'view';
}

/** Returns the form fields that give a user this access level, or remove their access. */
export function levelFields(level: AccessLevel, userAccountId: number) {
  // For user 5, "edit" gives shareUser 5 with editAccess true and contributeAccess false. "view"
  // sends both flags as false, which distinguishes it from removal.
  return level === 'no'
    ? { 'removeUser[0]': userAccountId }
    : {
        'shareUser[0]': userAccountId,
        'editAccess[0]': level === 'edit',
        'contributeAccess[0]': level === 'contribute',
      };
}
