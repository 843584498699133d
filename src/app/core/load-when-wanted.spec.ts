/*
 * Checks when `loadWhenWanted` loads again and which failures reach the `ErrorHandler`. Both tests
 * end the pause between tries with an event, "online" or the one from `tryAgain`, instead of
 * waiting ten seconds.
 */
import { ErrorHandler, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { loadWhenWanted, tryAgain } from './load-when-wanted';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it('loads a part of the app when it is needed, and again when the device is back online', async () => {
  const handleError = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: ErrorHandler, useValue: { handleError } }],
  });
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const load = vi.fn<() => Promise<unknown>>().mockRejectedValueOnce(new TypeError('no line'));
  load.mockResolvedValue({});
  const isWanted = signal(false);
  const part = TestBed.runInInjectionContext(() => loadWhenWanted(load, isWanted));
  TestBed.tick();
  expect(load).not.toHaveBeenCalled();

  isWanted.set(true);
  TestBed.tick();
  // The failed load must reach its pause first, because an "online" event without a listener would
  // be lost.
  await new Promise((resolve) => setTimeout(resolve));
  expect([load.mock.calls.length, part()]).toEqual([1, false]);
  online.mockReturnValue(true);
  dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(part()).toBe(true));
  expect(load).toHaveBeenCalledTimes(2);
  expect(handleError).not.toHaveBeenCalled();
});

it('reports a part that still does not load when the server is back, because Firefox only tries once', async () => {
  const handleError = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: ErrorHandler, useValue: { handleError } }],
  });
  const isServerThere = vi.fn().mockResolvedValue(new Response('<h1>Free Wi-Fi</h1>'));
  vi.stubGlobal('fetch', isServerThere);
  const load = vi.fn(() => Promise.reject(new TypeError('remembered')));
  const isWanted = () => true;
  TestBed.runInInjectionContext(() => loadWhenWanted(load, isWanted));
  TestBed.tick();

  const reports: number[] = [];
  for (let tries = 1; tries <= 5; tries++) {
    await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(tries));
    // Gives the failure time to be checked and reported, and the loop time to listen again before
    // `tryAgain` sends its event.
    await new Promise((resolve) => setTimeout(resolve));
    reports.push(handleError.mock.calls.length);
    // From the third failure on, the app's own page answers instead of the Wi-Fi page. Each call
    // gets a new `Response`, as a body can be read only once.
    if (tries === 2) isServerThere.mockImplementation(async () => new Response('<app-root>'));
    tryAgain();
  }
  // The first failure is reported at once. The second is not, as the server's answer is not the
  // app's page. The third is, because the server is back; after that `isServerBack` stays true, so
  // the fourth and fifth add nothing.
  expect(reports).toEqual([1, 1, 2, 2, 2]);
});
