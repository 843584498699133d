/*
 * Drives `latePart` through a failed first load and a successful second one. `TestBed.tick()` runs
 * the effect that watches `isWanted`, and a simulated "online" event ends the wait between the two
 * tries.
 */
import { ErrorHandler, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { latePart } from './late-part';

afterEach(() => void vi.restoreAllMocks());

it('loads a part of the app when it is needed, and again when the device is back online', async () => {
  const handleError = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: ErrorHandler, useValue: { handleError } }],
  });
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const load = vi.fn<() => Promise<unknown>>().mockRejectedValueOnce(new TypeError('no line'));
  load.mockResolvedValue({});
  const isWanted = signal(false);
  const part = TestBed.runInInjectionContext(() => latePart(load, isWanted));
  TestBed.tick();
  expect(load).not.toHaveBeenCalled();

  isWanted.set(true);
  TestBed.tick();
  // Lets the rejection be handled first, so that the listener for "online" exists before the event
  // is dispatched.
  await new Promise((resolve) => setTimeout(resolve));
  expect([load.mock.calls.length, part()]).toEqual([1, false]);
  online.mockReturnValue(true);
  dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(part()).toBe(true));
  expect(load).toHaveBeenCalledTimes(2);
  // The only failure came while `onLine` was false, so it is not reported.
  expect(handleError).not.toHaveBeenCalled();
});
