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
  const kept: Partial<Texts>[] = [];
  const answers: ((unsaved: Partial<Texts>) => void)[] = [];
  const saver = new AutoSave<Texts>(
    (changes) => {
      sent.push(changes);
      return new Promise((resolve) => answers.push(resolve));
    },
    (unsaved) => kept.push(unsaved),
  );
  return { saver, sent, kept, answers };
}

it('sends a second after the last change, one save after the other', async () => {
  const { saver, sent, answers } = editor();
  saver.changed({ title: 'a' });
  await vi.advanceTimersByTimeAsync(900);
  saver.changed({ title: 'ab' });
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
  // The title may have been changed elsewhere by now.
  expect(sent).toEqual([{ title: 'ab' }, { purpose: 'c' }]);
});

it('keeps what was refused, below what was typed since, and sends it again', async () => {
  const { saver, sent, kept, answers } = editor();
  saver.changed({ title: 'a', purpose: 'b' });
  const first = saver.flush();
  await vi.advanceTimersByTimeAsync(0);
  saver.changed({ title: 'new' });
  // The page may end before the answer comes.
  expect(kept.at(-1)).toEqual({ title: 'new', purpose: 'b' });
  answers[0]({ title: 'a', purpose: 'b' });
  expect([await first, saver.failed()]).toEqual([false, true]);
  expect(kept.at(-1)).toEqual({ title: 'new', purpose: 'b' });
  const second = saver.flush();
  await vi.advanceTimersByTimeAsync(0);
  answers[1]({});
  expect([await second, saver.failed()]).toEqual([true, false]);
  expect([sent[1], kept.at(-1)]).toEqual([{ title: 'new', purpose: 'b' }, {}]);
  // Nothing is sent of a title that was emptied letter by letter.
  for (const title of ['ne', 'n']) saver.changed({ title });
  saver.withdraw('title');
  expect(kept.at(-1)).toEqual({});
  expect(await saver.flush()).toBe(true);
  expect(sent).toHaveLength(2);
});
