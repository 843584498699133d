/*
 * Checks that changedFields returns the new values of fields whose text differs: '7' equals 7, a
 * missing field equals an empty one, objects are skipped.
 */
import { expect, it } from 'vitest';
import { changedFields } from './item-news';

it.each<[object, object, object]>([
  [{ title: 'A', rating: 4 }, { title: 'B', rating: 4 }, { title: 'B' }],
  [{ sessionEntityId: '7', user: { id: 1 } }, { sessionEntityId: 7, user: { id: 1 } }, {}],
  [{ title: 'A' }, { title: 'A', purpose: '' }, {}],
  [{ title: 'A', purpose: 'Warm' }, { title: 'A', purpose: '' }, { purpose: '' }],
])('when %o has become %o, finds the changed fields', (before, now, changes) => {
  expect(changedFields(before, now)).toEqual(changes);
});
