/*
 * Checks that overlapping calls with the same key share one run, and later calls start anew.
 */
import { expect, it } from 'vitest';
import { shareRunningCall } from './share-running-call';

it('runs an action once while it is under way, and again after it has ended or failed', async () => {
  const done: string[] = [];
  const print = shareRunningCall(
    async (plan: string) => {
      done.push(plan);
      await Promise.resolve();
      if (plan === 'bad') throw new Error('no paper');
      return `${plan} ${done.length}`;
    },
    (plan) => plan,
  );
  // Both runs push their plan before either resumes, so each reads a length of 2; the second 'a'
  // pushes nothing.
  expect(await Promise.all([print('a'), print('a'), print('b')])).toEqual(['a 2', 'a 2', 'b 2']);
  expect(await print('a')).toBe('a 3');
  for (const _press of [1, 2]) await expect(print('bad')).rejects.toThrow('no paper');
  expect(done).toEqual(['a', 'b', 'a', 'bad', 'bad']);
});
