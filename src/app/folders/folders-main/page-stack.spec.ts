import { expect, it } from 'vitest';
import { folderIdIn, type FolderPage, turnTo } from './page-stack';

it('adds opened folders on top, and goes back to a folder that is already open', () => {
  let pages: FolderPage[] = [];
  const seen = [undefined, 9, 12, 9, undefined, 9].map((id) => {
    pages = turnTo(pages, id);
    return pages.map(({ folderId }) => folderId ?? 'root').join(' ');
  });
  expect(seen).toEqual(['root', 'root 9', 'root 9 12', 'root 9', 'root', 'root 9']);
  // A folder that was left and opened again gets a new page.
  expect(pages[1].key).toBe(4);
});

it('closes a folder opened by its address when the user goes to the root folder', () => {
  expect(turnTo(turnTo([], 9), undefined)).toEqual([{ key: expect.any(Number) }]);
});

it.each([
  ['42', 42],
  ['7', undefined],
  ['-1', undefined],
  ['0', undefined],
  ['drills', undefined],
  [undefined, undefined],
])('reads the folder id "%s" in an address as %s', (text, id) => {
  expect(folderIdIn(text, 7)).toBe(id);
});
