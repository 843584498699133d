/*
 * Checks that a ping ends at most once: after an answer, a timeout, a forget or a failed send,
 * later answers and elapsed time call nothing more. Fake timers replace the 5000 ms wait.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Ping } from './ping';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each<{ case: string; end: (ping: Ping) => void; calls: string[] }>([
  { case: 'was answered', end: (ping) => ping.answered(), calls: ['success'] },
  { case: 'timed out', end: () => vi.advanceTimersByTime(5000), calls: ['fail'] },
  { case: 'was forgotten after a reconnect', end: (ping) => ping.forget(), calls: [] },
])('ignores an answer to a ping that $case', ({ end, calls }) => {
  const ping = new Ping();
  const called: string[] = [];
  ping.ask(
    vi.fn(),
    () => called.push('success'),
    () => called.push('fail'),
  );
  end(ping);
  // Tries both endings again; after a timeout, the list stays ['fail'] because waiting is already
  // false.
  ping.answered();
  vi.advanceTimersByTime(5000);
  expect(called).toEqual(calls);
});

it('fails once if the ping could not be sent, and then ignores answers', () => {
  const ping = new Ping();
  const [success, fail] = [vi.fn(), vi.fn()];
  // This ping is still pending when the next one replaces it, so its timer must not add a second
  // failure.
  ping.ask(vi.fn(), success, fail);
  const send = () => {
    throw new Error('No connection');
  };
  expect(() => ping.ask(send, success, fail)).toThrow('No connection');
  ping.answered();
  vi.advanceTimersByTime(5000);
  expect(success).not.toHaveBeenCalled();
  expect(fail).toHaveBeenCalledTimes(1);
});
