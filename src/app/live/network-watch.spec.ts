/*
 * Checks, on fake timers, that `reachServer` follows the socket's state once a request has timed
 * out.
 */
import { Capacitor } from '@capacitor/core';
import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NetworkWatch } from './network-watch';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("relies on the socket if the web server doesn't answer", async () => {
  // Settles only by rejecting on abort, so nothing but the timeout can end the request.
  const silence = (_address: string, { signal }: RequestInit) =>
    new Promise((_, reject) => signal?.addEventListener('abort', reject));
  vi.stubGlobal('fetch', silence);
  const socketOpen = new BehaviorSubject(true);
  const answers: boolean[] = [];
  new NetworkWatch(socketOpen, () => 'https://kestrova.test')
    .reachServer()
    .subscribe((reached) => answers.push(reached));
  await vi.advanceTimersByTimeAsync(4999);
  expect(answers).toEqual([]);
  // Completes the 5000 ms timeout; the abort makes `reachServer` emit the socket's current value,
  // true.
  await vi.advanceTimersByTimeAsync(1);
  // The subscription stays on the socket, so this change arrives as a second answer.
  socketOpen.next(false);
  expect(answers).toEqual([true, false]);
});
