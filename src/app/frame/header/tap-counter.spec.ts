/*
 * Plays taps at given times on a fake clock and checks how often the counter reports seven of
 * them. The report comes when the span ends, not at the seventh tap, so that an eighth can still
 * prevent it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { TapCounter } from './tap-counter';

afterEach(() => void vi.useRealTimers());

it.each([
  { taps: [0, 1, 2, 3, 4, 5, 6], reached: 1 },
  { taps: [0, 1, 2, 3, 4, 5], reached: 0 },
  { taps: [0, 1, 2, 3, 4, 5, 6, 7], reached: 0 },
  { taps: [0, 1, 2, 3, 4, 5, 5001], reached: 0 },
  { taps: [0, 1, 6000, 6001, 6002, 6003, 6004, 6005, 6006], reached: 1 },
])(
  'notices seven taps within 5 s of the first, not fewer or more: taps at $taps ms',
  ({ taps, reached }) => {
    vi.useFakeTimers({ now: 0 });
    const done = vi.fn();
    const counter = new TapCounter(7, 5000, done);
    for (const at of taps) {
      // The clock starts at 0, so the difference turns each listed time into a step: from 1 to
      // 6000 it advances 5999 ms, and the first round ends on the way.
      vi.advanceTimersByTime(at - Date.now());
      counter.tap();
    }
    expect(done).not.toHaveBeenCalled();
    vi.advanceTimersByTime(5000);
    expect(done).toHaveBeenCalledTimes(reached);
  },
);
