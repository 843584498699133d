import { expect, it } from 'vitest';
import type { IDrill } from '../core/records/drill';
import { isSet } from '../core/records/drill';
import {
  codeInPath,
  copiedTexts,
  describedTitle,
  drillCoachingPoints,
  drillDescription,
  drillId,
  drillPath,
  drillTitle,
  sharedPath,
  unwrapDrill,
} from './drill-fields';

const both = { title: 't', pracTitle: 'p', practiceTitle: 'q', pVId: '7', practiceVariantId: 8 };

it.each<[(drill: Partial<IDrill>) => unknown, Partial<IDrill>, unknown]>([
  [drillTitle, both, 'q'],
  [drillTitle, { pracTitle: 'p' }, 'p'],
  [describedTitle, both, 't'],
  [describedTitle, { practiceTitle: 'q', pracTitle: 'p' }, 'p'],
  [drillDescription, { description: '', pracDescription: 'd' }, 'd'],
  [drillDescription, { description: 'e', pracDescription: 'd' }, 'e'],
  [drillCoachingPoints, { coachingPoints: 'c', pracCoachingPoints: 'd' }, 'c'],
  [drillCoachingPoints, { pracCoachingPoints: 'd' }, 'd'],
  [drillId, both, 7],
  [drillId, { practiceVariantId: 8 }, 8],
  [drillPath, { pageHref: 'word', linkHref: 'drills/a/b/c.jsp' }, 'drills/a/b/c.jsp'],
  [sharedPath, { pageHref: 'word', linkHref: 'drills/a/b/c.jsp' }, 'word'],
  [copiedTexts, { title: 't', pracTitle: 'p', description: 'd' }, ['t', 'd', '']],
  [copiedTexts, { pracTitle: 'p', pracDescription: 'd', coachingPoints: 'c' }, ['p', 'd', 'c']],
])('%o returns the preferred field of %o', (read, drill, value) => {
  expect(read(drill)).toEqual(value);
});

it('treats only true and "true" as a set flag', () => {
  expect([true, 'true', 'True', 'false', undefined].map(isSet)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

it('unwraps a drill, keeps its address and finds its code', () => {
  const data = { practiceVariantId: 1, sportCodeId: 2 };
  expect(unwrapDrill({ practiceVariantId: 0, data, pageHref: 'a/b' })).toEqual({
    ...data,
    pageHref: 'a/b',
  });
  const practice = { practiceDetail: { practiceName: 'Rondo', description: 'Keep it' } };
  const planned = { practiceVariantId: 3, practice, practiceVariantDetail: { setup: '4 v 1' } };
  expect(unwrapDrill(planned)).toMatchObject({
    practiceVariantId: 3,
    pracTitle: 'Rondo',
    pracDescription: 'Keep it',
    setup: '4 v 1',
  });
  expect(codeInPath('drills/Hockey/passing/give-and-go-H1234.jsp')).toBe('H1234');
});
