/*
 * Plays resizes of a browser window to the keyboard watcher and compares the calls it makes. The
 * window starts at 390 by 760, and the watcher must be started before any resize, as it takes that
 * size as its full height.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { watchKeyboard } from './keyboard';

afterEach(() => {
  vi.unstubAllGlobals();
  // Removing the field also ends its focus, so the next case starts with no field in use.
  document.body.replaceChildren();
});

it.each([
  { why: 'the keyboard opens and closes', heights: [420, 760], reported: ['show 340', 'hide'] },
  { why: 'the screen is split', half: 380, heights: [180, 380], reported: ['show 200', 'hide'] },
  { why: "the browser's bars appear", heights: [704, 760], reported: [] },
  { why: 'the user types nothing', isTyping: false, heights: [420, 760], reported: [] },
  { why: 'the window of a laptop gets smaller', isTouch: false, heights: [420], reported: [] },
  { why: 'the phone is turned', width: 760, heights: [390], reported: [] },
])(
  "reports a browser's keyboard from the height of the page when $why",
  ({ heights, half, reported, width = 390, isTyping = true, isTouch = true }) => {
    vi.stubGlobal('matchMedia', () => ({ matches: isTouch }));
    vi.stubGlobal('innerWidth', 390);
    vi.stubGlobal('innerHeight', 760);
    const events: string[] = [];
    watchKeyboard({
      willShow: (height) => events.push(`show ${height}`),
      didShow: () => undefined,
      willHide: () => events.push('hide'),
      didHide: () => undefined,
    });
    const resize = (height: number) => {
      vi.stubGlobal('innerHeight', height);
      dispatchEvent(new Event('resize'));
    };
    // No field has focus yet, so 380 becomes the full height: 180 then means 200 lost, not 580.
    if (half) resize(half);
    const field = document.body.appendChild(document.createElement('input'));
    if (isTyping) field.focus();
    // A new width makes the watcher take 390 as the full height, so nothing counts as lost.
    vi.stubGlobal('innerWidth', width);
    heights.forEach(resize);
    expect(events).toEqual(reported);
  },
);
