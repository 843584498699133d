/*
 * Checks the rules behind the plan page with small tables of cases: which buttons appear, what
 * counts as a document, when a page is narrow and how ratings are spread over the stars. Each plan
 * holds just the fields its case depends on, and the tests add the required id.
 */
import { expect, it } from 'vitest';
import type { MoreProps } from '../../viewer/content-item';
import type { PlanSummary, SessionRating } from '../published-plan';
import { buttonsFor, isDocument, isNarrowPage, starLevels } from './summary-rules';

const library: Partial<PlanSummary> = { publishedSessionUrl: '/drills/a/sessionPlans/b-1.html' };
const own: Partial<PlanSummary> = { authorId: 7, pricingTier: -1 };

// The last column lists the names of the visible buttons, joined by spaces in the order in which
// buttonsFor returns them. Reordering its keys would therefore break these cases.
it.each<[string, Partial<PlanSummary>, MoreProps, string]>([
  ['a library plan', library, { inPlans: true }, 'published view'],
  [
    'a library plan that is a document',
    { ...library, longStory: '<!-- PDFONLY -->' },
    {},
    'published',
  ],
  ['an own plan in the folders', own, { fromFolders: true }, 'own view'],
  ['an own plan in a feed', own, { fromNewsfeed: true }, 'view'],
  ['an own plan that a search found', own, { fromMyPlanSearch: true }, 'own view'],
  ['a stranger’s plan in a feed', { authorId: 8 }, { fromActivity: true }, 'view'],
])('shows the right buttons for %s', (_, plan, props, expected) => {
  // Both widths must give the same set of visible buttons.
  for (const isNarrow of [true, false]) {
    const buttons = buttonsFor({ sessionEntityId: 1, ...plan }, props, isNarrow);
    const shown = Object.entries(buttons).filter(([, isShown]) => isShown);
    expect(shown.map(([name]) => name).join(' ')).toBe(expected);
  }
});

it.each<[Partial<PlanSummary>, boolean]>([
  [{ fileType: 'aws-application/pdf' }, true],
  [{ fileType: 'application/pdf', pdfUrl: 'a.pdf', template: 'x' }, true],
  [{ fileType: 'application/pdf' }, false],
  [{ pdfUrl: 'a.pdf', template: '' }, true],
  [{ pdfUrl: 'a.pdf', template: '', fileType: 'aws-kvsession' }, false],
  [{ pdfUrl: 'a.pdf', template: 'standardKVLandscape' }, false],
])('recognises a plan that is only a document: %j', (plan, expected) => {
  expect(isDocument({ sessionEntityId: 1, ...plan })).toBe(expected);
});

// The limit itself is no longer narrow. Nor is 0, the value before a width is known.
it('treats a page less than 540 px wide as narrow', () => {
  expect([539, 540, 0].map(isNarrowPage)).toEqual([true, false, false]);
});

it('counts how often each number of stars was given', () => {
  const ratings = [5, 5, 4].map((rating) => ({ rating }) as SessionRating);
  // Levels run from five stars down to one, so the first entry counts the two fives: 2 of 3 is
  // 66.7, rounded to 67.
  const levels = starLevels(ratings, 3);
  expect(levels.map(({ count }) => count)).toEqual([2, 1, 0, 0, 0]);
  expect(levels.map(({ share }) => Math.round(share))).toEqual([67, 33, 0, 0, 0]);
  // Without a total the share must be 0, where dividing 2 by 0 would give Infinity.
  expect(starLevels(ratings)[0].share).toBe(0);
});
