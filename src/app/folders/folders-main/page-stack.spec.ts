import { expect, it } from 'vitest';
import { folderIdIn, type FolderPage, turnTo } from './page-stack';

it('puts folders over each other, and goes back to one that is there', () => {
  let pages: FolderPage[] = [];
  const seen = [undefined, 9, 12, 9, undefined, 9].map((id) => {
    pages = turnTo(pages, id);
    return pages.map(({ folderId }) => folderId ?? 'root').join(' ');
  });
  expect(seen).toEqual(['root', 'root 9', 'root 9 12', 'root 9', 'root', 'root 9']);
  // What was left is opened anew.
  expect(pages[1].key).toBe(4);
});

it('leaves a folder that an address has opened when it goes up to the root', () => {
  expect(turnTo(turnTo([], 9), undefined)).toEqual([{ key: expect.any(Number) }]);
});

it.each([
  ['42', 42],
  ['7', undefined],
  ['-1', undefined],
  ['0', undefined],
  ['drills', undefined],
  [undefined, undefined],
])('reads the folder "%s" of an address as %s', (text, id) => {
  expect(folderIdIn(text, 7)).toBe(id);
});
