/*
 * Checks that MakeOnce creates no duplicate when the answer to a request is lost. The list "there"
 * plays the server's store, "trouble" picks how the answer fails, and "isReachable" decides
 * whether find can look. Each press uses the same name, so a second one counts as a retry of the
 * first.
 */
import { of, Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { MakeOnce } from './make-once';

interface Thing {
  id: number;
}

/** A server whose answers get lost: before the deed, after it, or not at all. */
let there: Thing[];
let trouble: 'none' | 'before' | 'after' | 'silence' | 'refusal' | 'nonsense';
let isReachable: boolean;
let once: MakeOnce<Thing>;

const make = () => {
  if (trouble === 'refusal') return of(null);
  const thing = { id: there.length + 1 };
  // Stored before the failure below, so in every case but 'before' the thing exists although its
  // answer is useless.
  if (trouble !== 'before') there.push(thing);
  // Never emits, so only the patience of 10 ms set in beforeEach ends the wait.
  if (trouble === 'silence') return new Subject<Thing>();
  if (trouble === 'nonsense') return of({} as Thing);
  return trouble === 'none' ? of(thing) : throwError(() => 0);
};
const find = async () => {
  if (!isReachable) throw new Error('offline');
  return there.at(-1);
};
const press = () => once.make({ name: 'Set pieces', make: () => make(), find });

beforeEach(() => {
  there = [];
  trouble = 'none';
  isReachable = true;
  once = new MakeOnce('id', 10);
});

it.each([
  { lost: 'before', canAsk: true, first: undefined },
  { lost: 'before', canAsk: false, first: undefined },
  { lost: 'after', canAsk: true, first: { id: 1 } },
  { lost: 'after', canAsk: false, first: undefined },
  { lost: 'silence', canAsk: true, first: { id: 1 } },
  { lost: 'silence', canAsk: false, first: undefined },
  { lost: 'refusal', canAsk: true, first: undefined },
  { lost: 'nonsense', canAsk: true, first: { id: 1 } },
  { lost: 'nonsense', canAsk: false, first: undefined },
] as const)('makes one thing when an answer is lost: $lost, $canAsk', async (row) => {
  trouble = row.lost;
  isReachable = row.canAsk;
  expect(await press()).toEqual(row.first);
  if (row.first) return;
  trouble = 'none';
  if (!row.canAsk) {
    // As long as nobody can tell, no second one is made.
    expect(await press()).toBeUndefined();
    isReachable = true;
  }
  // After 'before' or a refusal this makes the first thing; after the other troubles it finds the
  // existing one. Both have id 1.
  expect(await press()).toEqual({ id: 1 });
  expect(there).toHaveLength(1);
});

it('looks nowhere before a first try, nor after an answer', async () => {
  const look = vi.fn(find);
  for (const _ of [1, 2]) await once.make({ name: 'Set pieces', make, find: look });
  expect([there.length, look.mock.calls.length]).toEqual([2, 0]);
});
