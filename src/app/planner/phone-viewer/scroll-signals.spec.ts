import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScrollSignals } from './scroll-signals';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Creates a card 236 px below its highest position, whose text is `excess` px too long. */
function textOf(excess: number): HTMLElement {
  const card = document.createElement('div');
  card.className = 'texts';
  Object.defineProperty(card, 'offsetTop', { value: 236 });
  const text = document.createElement('div');
  Object.defineProperty(text, 'scrollHeight', { value: excess });
  card.append(text);
  document.body.append(card);
  return text;
}

it.each([
  { what: 'reads on', excess: 900, positions: [20, 60, 300], signals: ['open'] },
  { what: 'flicks back to the top', excess: 900, positions: [300, 60, 0], signals: ['close'] },
  { what: 'stays near the top', excess: 900, positions: [60, 20], signals: [] },
  { what: 'reads a text that would fit', excess: 230, positions: [60, 230], signals: [] },
])('judges once the scrolling has ended when the user $what', ({ excess, positions, signals }) => {
  const report = vi.fn();
  const scrolling = new ScrollSignals(report);
  const text = textOf(excess);
  for (const position of positions) {
    text.scrollTop = position;
    scrolling.check(text);
    vi.advanceTimersByTime(100);
  }
  expect(report).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(report.mock.calls.flat()).toEqual(signals);
});
