import type { SignedInRequest } from '../action.ts';
import { accessTo } from '../folders/folder-tree.ts';
import type { Account } from '../samples/accounts.ts';
import { findSession, pupilOf } from '../sessions.ts';
import { type Sketch, sketchById } from './sketch.ts';

/** What somebody may do with the contents of a folder; each right holds those before it. */
export type FolderAccess = 'none' | 'view' | 'contribute' | 'edit';

export function folderAccess(
  { account, store }: SignedInRequest,
  sessionFolderId: number,
): FolderAccess {
  const access = accessTo(store, sessionFolderId, account) ?? 'none';
  return access === 'owner' ? 'edit' : access;
}

const isSuper = ({ user }: Account) => user['superAdmin'] === true;

/** Pupils share an account and still have things of their own. */
export function pupilIdOf({ account, store, sessionId }: SignedInRequest): number {
  return pupilOf(account, findSession(store, sessionId))?.userProfileId ?? -1;
}

export function isAuthor(request: SignedInRequest, sketch: Sketch): boolean {
  return (
    sketch.authorId === request.account.user.userAccountId &&
    sketch.userProfileId === pupilIdOf(request)
  );
}

/** In a class account the folder belongs to all pupils, but what lies in it to one of them. */
function accessThroughFolder(request: SignedInRequest, sketch: Sketch): FolderAccess {
  const isOtherPupils = sketch.authorId === request.account.user.userAccountId;
  return isOtherPupils ? 'none' : folderAccess(request, sketch.sessionFolderId);
}

export function mayEditSketch(request: SignedInRequest, sketch: Sketch): boolean {
  return (
    isAuthor(request, sketch) ||
    isSuper(request.account) ||
    accessThroughFolder(request, sketch) === 'edit'
  );
}

/** A copy starts something new, so whoever may add to the folder may copy what lies in it. */
export function mayCopySketch(request: SignedInRequest, sketch: Sketch): boolean {
  return mayEditSketch(request, sketch) || accessThroughFolder(request, sketch) === 'contribute';
}

export function maySeeSketch(request: SignedInRequest, sketch: Sketch): boolean {
  return (
    !sketch.privateContent ||
    mayEditSketch(request, sketch) ||
    request.account.user['adminAccess'] === true ||
    accessThroughFolder(request, sketch) !== 'none'
  );
}

/** The item of that number, for who may see it: whatever shows of it, or of what was said about it, asks here. */
export function seenSketch(request: SignedInRequest, id: number): Sketch | undefined {
  const sketch = sketchById(request.store, id);
  return sketch && maySeeSketch(request, sketch) ? sketch : undefined;
}
