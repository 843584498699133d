import type { SessionEntityBean } from './session-plan';

/** Folders of the programme whose published plans have a look of their own. */
const FOLDERS = [13217161, 13219815, 13219817];

export function isOfPreseason(plan: SessionEntityBean | undefined): boolean {
  return !!plan?.publishedPage && FOLDERS.includes(plan.sessionFolderId);
}
