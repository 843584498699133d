import { expect, it } from 'vitest';
import { canAttach } from './attachable';

it.each([
  ['a drill of the library', {}, true],
  ['a public drawing', { authorId: 2, privateContent: false }, true],
  ["a colleague's private drawing", { authorId: 2, privateContent: true }, false],
  ["the user's own private drawing", { authorId: 1, privateContent: true }, true],
  ['a plan of the library', { authorId: 2, sessionEntityId: 7, publishedSessionUrl: '/a' }, true],
  ["a colleague's plan", { authorId: 2, sessionEntityId: 7, openToPublic: false }, false],
  ["the user's own plan", { authorId: 1, sessionEntityId: 7 }, true],
])('tells whether %s can be attached to a question', (_item, item, isPossible) => {
  expect(canAttach(item, { user: { userAccountId: 1 } } as never)).toBe(isPossible);
});
