import { expect, it } from 'vitest';
import type { ContentItem } from './content-item';
import { contentSplicedWithAdverts, planPath, withLinkedSketch } from './viewer-list';

const drills = (count: number): ContentItem[] =>
  Array.from({ length: count }, (_, index) => ({
    contentType: 'DRILL',
    content: { practiceVariantId: index },
  }));

it.each([
  [10, 0, 'DDADDDDDDADD', 0],
  [10, 8, 'DDADDDDDDADD', 10],
  [2, 1, 'DDA', 1],
  [1, 0, 'D', 0],
])(
  'inserts adverts between %d drills and still starts at drill %d',
  (count, start, letters, index) => {
    const list = contentSplicedWithAdverts(drills(count), start);
    expect(list.items.map(({ contentType }) => contentType[0]).join('')).toBe(letters);
    expect(list.index).toBe(index);
  },
);

it("keeps a sketch opened by link in front of the community page's list", () => {
  const [linked, ...published] = drills(3);
  expect(withLinkedSketch(published, [linked, published[0]])).toEqual([linked, ...published]);
  expect(withLinkedSketch([linked, ...published], [linked])).toHaveLength(3);
});

it.each([
  ['/drills/sessions/a.html', '/sessions/a.html'],
  ['/drills/x/drills-b.html', '/x/drills-b.html'],
  [undefined, undefined],
])('returns the path of the plan %s', (url, path) => expect(planPath(url)).toBe(path));
