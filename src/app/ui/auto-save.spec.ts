/*
 * Checks when AutoSave sends changes, what it stores while they are unsaved, and how it merges
 * those that come back. The clock is fake, and each save stays pending until the test calls its
 * entry in `answers`, so a test can change fields in the middle of a save. It then compares
 * `sent`, `stored` and the result of `flush`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AutoSave } from './auto-save';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface Texts {
  title: string;
  purpose: string;
}

function editor() {
  const sent: Partial<Texts>[] = [];
  const stored: Partial<Texts>[] = [];
  const answers: ((unsaved: Partial<Texts>) => void)[] = [];
  const saver = new AutoSave<Texts>(
    (changes) => {
      sent.push(changes);
      // Answering with `{}` means that all was saved; fields in the answer count as unsaved again.
      return new Promise((resolve) => answers.push(resolve));
    },
    (unsaved) => stored.push(unsaved),
  );
  return { saver, sent, stored, answers };
}

it('saves a second after the last change, and never twice at the same time', async () => {
  const { saver, sent, answers } = editor();
  saver.changed({ title: 'a' });
  await vi.advanceTimersByTimeAsync(900);
  saver.changed({ title: 'ab' });
  // The second change restarted the pause: nothing is sent 1899 ms after the first change, because
  // only 999 ms have passed since the second.
  await vi.advanceTimersByTimeAsync(999);
  expect(sent).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  saver.changed({ purpose: 'c' });
  const closing = saver.flush();
  await vi.advanceTimersByTimeAsync(5000);
  expect(sent).toEqual([{ title: 'ab' }]);
  answers[0]({});
  await vi.advanceTimersByTimeAsync(0);
  answers[1]({});
  expect([await closing, saver.saving()]).toEqual([true, false]);
  // The second save leaves out the title: somebody else may have changed it by now.
  expect(sent).toEqual([{ title: 'ab' }, { purpose: 'c' }]);
});

it('sends refused changes again, except where the user has typed something newer', async () => {
  const { saver, sent, stored, answers } = editor();
  saver.changed({ title: 'a', purpose: 'b' });
  const first = saver.flush();
  // `flush` sends in a promise callback. Without this turn, "new" would go out with the first save
  // instead of arriving during it.
  await vi.advanceTimersByTimeAsync(0);
  saver.changed({ title: 'new' });
  // The page may close before the answer comes, so unsaved changes are stored at once.
  expect(stored.at(-1)).toEqual({ title: 'new', purpose: 'b' });
  answers[0]({ title: 'a', purpose: 'b' });
  expect([await first, saver.obstacle()]).toEqual([false, 'choice']);
  expect(stored.at(-1)).toEqual({ title: 'new', purpose: 'b' });
  const second = saver.flush();
  await vi.advanceTimersByTimeAsync(0);
  answers[1]({});
  expect([await second, saver.obstacle()]).toEqual([true, undefined]);
  expect([sent[1], stored.at(-1)]).toEqual([{ title: 'new', purpose: 'b' }, {}]);
  // A change that is withdrawn before it was sent is never sent.
  for (const title of ['ne', 'n']) saver.changed({ title });
  // Nothing is pending after this, so `flush` resolves to true without calling `send`.
  saver.withdraw('title');
  expect(stored.at(-1)).toEqual({});
  expect(await saver.flush()).toBe(true);
  expect(sent).toHaveLength(2);
});
