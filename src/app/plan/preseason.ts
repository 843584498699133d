import type { SessionEntityBean } from './session-plan';

/** Folders of the preseason programme, whose published plans have their own design. */
const FOLDERS = [13217161, 13219815, 13219817];

export function isOfPreseason(plan: SessionEntityBean | undefined): boolean {
  return !!plan?.publishedPage && FOLDERS.includes(plan.sessionFolderId);
}
