import { expect, it } from 'vitest';
import { accessIn, isViewOnly } from './folder-rights';

const ME = 5;
/** Some records hold ids as text. */
const share = (flags: object) => ({
  sharedUsers: [{ userAccount: { userAccountId: `${ME}` as never }, ...flags }],
});

it.each([
  ['the author', { authorId: ME }, 'owner', 'owner'],
  ['an editor', share({ editAccess: true }), 'edit', 'edit'],
  ['a contributor', share({ contributeAccess: true }), 'contribute', 'contribute'],
  ['a viewer', share({}), 'view', 'view'],
  ['a member of its group, or a stranger', { sharedUsers: [] }, 'contribute', 'view'],
])('%s has the right access to a private and to a public folder', (who, more, own, live) => {
  const folder = { authorId: 6, ...more };
  expect([accessIn(folder, ME), accessIn({ ...folder, live: true }, ME)]).toEqual([own, live]);
  expect(isViewOnly({ ...folder, live: true }, ME)).toBe(who === 'a viewer');
});
