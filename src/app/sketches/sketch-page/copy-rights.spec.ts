import { expect, it } from 'vitest';
import type { SessionFolder } from '../../folders/session-folder';
import type { Sketch } from '../sketch';
import { isCopyable, mayCopyFrom } from './copy-rights';

it.each([
  [{ customType: 'CHLK', template: {} }, true],
  [{ customType: 'CHLK' }, true],
  [{ customType: 'CHLK', template: null }, false],
  [{ customType: 'ANIM', template: null }, true],
  [{ customType: 'AWSU' }, false],
])('offers a copy of %o: %s', (sketch, isOffered) => {
  expect(isCopyable(sketch as Sketch)).toBe(isOffered);
});

it.each([
  ['its author', { authorId: 7 }, true],
  [
    'who may add',
    { sharedUsers: [{ userAccount: { userAccountId: 7 }, contributeAccess: true }] },
    true,
  ],
  ['who may look', { sharedUsers: [{ userAccount: { userAccountId: 7 } }] }, false],
  ['a stranger', {}, false],
  ['its author, from another folder', { authorId: 7, sessionFolderId: 4 }, false],
])('lets a folder’s item be copied by %s: %o', (_, more, isAllowed) => {
  const folder = { sessionFolderId: 3, authorId: 1, ...more } as SessionFolder;
  const sketch = { sessionFolderId: 3 } as Sketch;
  expect(mayCopyFrom(folder, sketch, { user: { userAccountId: 7, userName: '' } })).toBe(isAllowed);
});
