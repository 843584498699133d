/*
 * Checks the two copying rules with tables of cases: which of their own items users can copy, and
 * whose folders let them copy somebody else's item.
 */
import { expect, it } from 'vitest';
import type { SessionFolder } from '../../folders/session-folder';
import type { Sketch } from '../sketch';
import { isCopyable, mayCopyFrom } from './copy-rights';

// A missing template differs from a null one: only null means that there is no canvas, and "ANIM"
// items are exempt from that.
it.each([
  [{ customType: 'CHLK', template: {} }, true],
  [{ customType: 'CHLK' }, true],
  [{ customType: 'CHLK', template: null }, false],
  [{ customType: 'ANIM', template: null }, true],
  [{ customType: 'AWSU' }, false],
])('the owner can copy %o: %s', (sketch, isOffered) => {
  expect(isCopyable(sketch as Sketch)).toBe(isOffered);
});

it.each([
  ['the owner of the folder', { authorId: 7 }, true],
  [
    'a user who may add to it',
    { sharedUsers: [{ userAccount: { userAccountId: 7 }, contributeAccess: true }] },
    true,
  ],
  [
    'a user who may only look at it',
    { sharedUsers: [{ userAccount: { userAccountId: 7 } }] },
    false,
  ],
  ['a stranger', {}, false],
  ['the owner of another folder', { authorId: 7, sessionFolderId: 4 }, false],
])('an item in a shared folder can be copied by %s: %o', (_, more, isAllowed) => {
  // The spread comes last, so a case can replace the author or the folder's id. With id 4 the
  // folder no longer matches the item's 3, and even its author is refused.
  const folder = { sessionFolderId: 3, authorId: 1, ...more } as SessionFolder;
  const sketch = { sessionFolderId: 3 } as Sketch;
  expect(mayCopyFrom(folder, sketch, { user: { userAccountId: 7, userName: '' } })).toBe(isAllowed);
});
