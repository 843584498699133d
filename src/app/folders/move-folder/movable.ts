/*
 * Defines what can be moved and tells whether two such items are the same; ids go through Number,
 * so '7' and 7 match.
 */
import { type FolderItem, isFolder, isPlan, type SessionFolder } from '../session-folder';

export type Movable = SessionFolder | FolderItem;

/** Compares kind and id, because names are not unique. */
export function isSameItem(one: Movable, other: Movable): boolean {
  if (isFolder(one)) {
    return isFolder(other) && Number(one.sessionFolderId) === Number(other.sessionFolderId);
  }
  if (isFolder(other)) return false;
  if (isPlan(one))
    return isPlan(other) && Number(one.sessionEntityId) === Number(other.sessionEntityId);
  // What is neither a folder nor a plan is compared by its media id.
  return !isPlan(other) && Number(one.customPracticeId) === Number(other.customPracticeId);
}
