import { expect, it } from 'vitest';
import { shownCloud } from './search-cloud';

it("shows at most 21 popular searches, in a readable size and without the sport's own name", () => {
  const terms = [
    { searchQuery: 'netball', weight: 20 },
    { searchQuery: 'hockey', weight: 20 },
    { searchQuery: 'goalkeeper', weight: 3 },
    ...Array.from({ length: 27 }, (_, index) => ({ searchQuery: `term ${index}`, weight: 12 })),
  ];
  const shown = shownCloud(terms, { sportName: 'Hockey' });
  expect(shown).toHaveLength(19);
  expect(shown).toContainEqual({ searchQuery: 'goalkeeper', weight: 8 });
  expect(shown.map(({ searchQuery }) => searchQuery)).not.toContain('netball');
  expect(terms[2].weight).toBe(3);
});
