import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AutoSave } from './auto-save';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function editor() {
  let text = '';
  const sent: string[] = [];
  const answers: ((isTaken: boolean) => void)[] = [];
  const saver = new AutoSave(() => {
    sent.push(text);
    return new Promise((resolve) => answers.push(resolve));
  });
  const type = (words: string) => {
    text = words;
    saver.changed();
  };
  return { saver, sent, answers, type };
}

it('sends a second after the last change, one save after the other', async () => {
  const { saver, sent, answers, type } = editor();
  type('a');
  await vi.advanceTimersByTimeAsync(900);
  type('ab');
  await vi.advanceTimersByTimeAsync(999);
  expect(sent).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  type('abc');
  const closing = saver.flush();
  await vi.advanceTimersByTimeAsync(5000);
  expect(sent).toEqual(['ab']);
  answers[0](true);
  await vi.advanceTimersByTimeAsync(0);
  answers[1](true);
  expect([await closing, sent, saver.saving()]).toEqual([true, ['ab', 'abc'], false]);
});

it('keeps what was refused and sends it again', async () => {
  const { saver, sent, answers, type } = editor();
  type('a');
  const first = saver.flush();
  await vi.advanceTimersByTimeAsync(0);
  answers[0](false);
  expect([await first, saver.failed()]).toEqual([false, true]);
  const second = saver.flush();
  await vi.advanceTimersByTimeAsync(0);
  answers[1](true);
  expect([await second, saver.failed(), sent]).toEqual([true, false, ['a', 'a']]);
  expect(await saver.flush()).toBe(true);
  expect(sent).toHaveLength(2);
});
