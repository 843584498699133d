/*
 * Leaves a page twice in each of three states: first the next page fails to come, then the page
 * returns from the browser's memory. Work may end only if the page is still loading and untouched.
 */
import { expect, it, vi } from 'vitest';
import { endWithPage, isCutOff, pageLoad } from './page-load';

it.each([
  { step: 'while it loads', readyState: 'interactive', hasBeenActive: false, isEnded: true },
  { step: 'after a press', readyState: 'interactive', hasBeenActive: true, isEnded: false },
  { step: 'later', readyState: 'complete', hasBeenActive: false, isEnded: false },
])('ends the work of a page that is left $step: $isEnded', (page) => {
  vi.useFakeTimers();
  // The real method would also set a flag that outlasts the case and makes later cases reload.
  const reload = vi.spyOn(pageLoad, 'reload').mockResolvedValue(undefined);
  vi.spyOn(document, 'readyState', 'get').mockReturnValue(page.readyState as DocumentReadyState);
  vi.stubGlobal('navigator', { userActivation: page });
  const leave = () => {
    const frame = document.body.appendChild(document.createElement('iframe'));
    const done = endWithPage(frame);
    dispatchEvent(new Event('beforeunload'));
    expect([frame.isConnected, isCutOff()]).toEqual([!page.isEnded, page.isEnded]);
    done();
  };
  leave();
  // The next page doesn't come.
  vi.advanceTimersByTime(3000);
  // The timer has woken the page, so it must be left again to be stale at `pageshow`.
  expect(isCutOff()).toBe(false);
  leave();
  dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  expect(reload).toHaveBeenCalledTimes(page.isEnded ? 1 : 0);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});
