import { expect, it } from 'vitest';
import { rightsIn } from './folder-rights';
import type { SessionFolder } from './session-folder';

const ME = 5;
const share = (flags: object) => ({
  sharedUsers: [{ userAccount: { userAccountId: `${ME}` as never }, ...flags }],
});

it.each<[string, Partial<SessionFolder>, own: string, live: string]>([
  ['the author', { authorId: ME }, 'isOwner canAdd canChange canManageAll', 'isOwner canAdd canChange canManageAll'], // prettier-ignore
  ['a contributor', share({ contributeAccess: true }), 'canAdd', 'canAdd'],
  ['an editor', share({ editAccess: true }), 'canAdd canChange canManageAll', 'canChange canManageAll'], // prettier-ignore
  ['a viewer', share({}), 'readOnly', 'readOnly'],
  ['a stranger', { sharedUsers: [] }, 'canAdd canChange canManageAll', ''],
])('lets %s do so much in a private and in a public folder', (_who, more, own, live) => {
  const folder: SessionFolder = { sessionFolderId: 1, folderName: 'a', authorId: 6, ...more };
  const rights = (one: SessionFolder) =>
    Object.entries(rightsIn(one, ME))
      .flatMap(([name, has]) => (has ? name : []))
      .join(' ');
  expect([rights(folder), rights({ ...folder, live: true })]).toEqual([own, live]);
});
