/*
 * Checks how a search term survives the trip through the address, and how raw results become the
 * groups, filter buttons and viewer slides of the search page. The helpers build results from mere
 * counts, so a case states only how many items each group has and which groups are still awaited.
 */
import { expect, it } from 'vitest';
import { termInAddress } from '../../frame/search-address';
import type { Group } from '../engine/sources';
import type { SearchResults } from '../search-results';
import {
  afterShown,
  contentOf,
  filterChoices,
  foundGroups,
  openedFrom,
  settledGroups,
} from './found-groups';
import { termForAddress } from './search-term';

// The trip isn't lossless: hyphens typed by the user come back as spaces. A lone "%" must not
// break the reading, while a valid escape is decoded.
it.each([
  ['under 10s passing', 'under-10s-passing', 'under 10s passing'],
  ['1-2-1 coaching', '1-2-1-coaching', '1 2 1 coaching'],
  [' 50% off ', '50%-off', '50% off'],
  ['caf%C3%A9', 'caf%C3%A9', 'café'],
])('writes the term "%s" as %s in the address and reads it as "%s"', (term, address, read) => {
  expect(termForAddress(term)).toBe(address);
  expect(termInAddress(address)).toBe(read);
});

/**
 * Returns the key itself, so no translations are needed.
 */
const texts = (key: string) => key;
const items = (count: number) => Array.from({ length: count }, (_, id) => ({ data: { id } }));
/**
 * A count of 0 gives an empty list, which stands for a group that has no results so far.
 */
const found = (counts: Partial<Record<Group, number>>) =>
  Object.fromEntries(
    Object.entries(counts).map(([group, count]) => [group, items(count)]),
  ) as unknown as Partial<SearchResults>;

// In the second case, drillResults is empty and still awaited, so the answers below it are held
// back. In the third, the awaited groups that have items block nothing; only the empty
// communityResults does, and it comes last.
it.each<{ name: string; has: Partial<Record<Group, number>>; awaits: Group[]; shown: string }>([
  {
    name: 'everything that is there',
    has: { drillResults: 2, myPlanResults: 1, sessionResults: 1, myMediaResults: 3 },
    awaits: [],
    shown: 'Drills (2), My Plans (1), Sessions (1), My Media (3)',
  },
  {
    name: 'nothing below a group that may still come',
    has: { categoryResults: 1, drillResults: 0, answerResults: 4 },
    awaits: ['drillResults'],
    shown: 'Drill Categories (1)',
  },
  {
    name: 'a group that is still growing',
    has: { drillResults: 2, answerResults: 4 },
    awaits: ['drillResults', 'answerResults', 'communityResults'],
    shown: 'Drills (2), Answers (4)',
  },
])('shows $name', ({ has, awaits, shown }) => {
  const search = { results: found(has), awaits: (group: Group) => awaits.includes(group) };
  const groups = foundGroups(search, texts);
  expect(groups).toHaveLength(Object.values(has).filter(Boolean).length);
  const choices = filterChoices(groups, search);
  expect(choices.map(({ label }) => label).join(', ')).toBe(shown);
  expect(settledGroups(groups, search)).toEqual(expect.arrayContaining(choices));
});

// Drills come before answers on the page, but answers were already shown and so stay first. Drills
// and web videos are both new and keep their page order. The label shows the new count, 3 instead
// of 2.
it('adds groups that arrive late below those already shown', () => {
  const groupsOf = (has: Partial<Record<Group, number>>) =>
    foundGroups({ results: found(has) }, texts);
  const shown = groupsOf({ categoryResults: 1, answerResults: 2 });
  const now = afterShown(groupsOf({ drillResults: 1, answerResults: 3, youtubeResults: 1 }), shown);
  expect(now.map(({ label }) => label)).toEqual(['Answers (3)', 'Drills (1)', 'Web (1)']);
});

// A drill's pageHref lies beside its data and must end up inside the content. The quote in the
// video id checks that externalId stays valid JSON.
it('passes each kind of result to the viewer as its slide expects it', () => {
  const results = {
    drillResults: [{ pageHref: 'drills/a.jsp', data: { practiceVariantId: 1 } }],
    myPlanResults: [{ data: { sessionEntityId: 2 } }],
    youtubeResults: [{ kvVidId: 'x"1', title: 'Video' }],
  } as unknown as Partial<SearchResults>;
  const opened = (group: Group) => contentOf(group, results, 1001)[0];
  expect(opened('drillResults')).toEqual({
    contentType: 'DRILL',
    content: { practiceVariantId: 1, pageHref: 'drills/a.jsp' },
  });
  expect(opened('myPlanResults')).toEqual({
    contentType: 'SESSION',
    content: { sessionEntityId: 2 },
  });
  expect(opened('youtubeResults')).toMatchObject({
    contentType: 'SKETCH',
    content: { customType: 'youtubePreview', externalId: '{"youtube":"x\\"1"}', sportCodeId: 1001 },
  });
  expect(openedFrom('myPlanResults')).toHaveProperty('fromMyPlanSearch', true);
  expect(openedFrom('sessionResults')).not.toHaveProperty('fromMyPlanSearch');
});
