/*
 * Checks that a page with its own history entry is told of steps back, and removes that entry
 * before it closes. The real `history` stays on one entry: pushing overwrites its state, while
 * `back` and `forward` queue callbacks that a test runs one by one with `browserSteps`. Each
 * callback swaps the state and fires `popstate`, as `standOn(null)` does for a user's step back.
 * The router must hear none of these events.
 */
import { DestroyRef, ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { HeldLocation } from '../core/held-location';
import { BackActionService } from './back-action.service';

/** Pending history steps, which a browser takes some time to carry out. */
const steps: (() => void)[] = [];
const browserSteps = () => steps.shift()?.();
const heardByRouter = vi.fn();

function standOn(state: unknown): void {
  history.replaceState(state, '');
  dispatchEvent(new PopStateEvent('popstate'));
}

let service: BackActionService;
let pressed: number;

beforeEach(() => {
  vi.spyOn(history, 'pushState').mockImplementation((state) => history.replaceState(state, ''));
  const backButton = { subscribeWithPriority: () => ({ unsubscribe: () => undefined }) };
  TestBed.configureTestingModule({
    providers: [
      BackActionService,
      { provide: ElementRef, useValue: new ElementRef(document.body) },
      { provide: Platform, useValue: { backButton } },
    ],
  });
  // The router listens from the start of the app.
  const stop = TestBed.inject(HeldLocation).onPopState(heardByRouter);
  TestBed.inject(DestroyRef).onDestroy(stop);
  service = TestBed.inject(BackActionService);
  // Read after the service has added its entry: a step forward restores this state, and a step
  // back leaves null, which doesn't belong to the page.
  const own = history.state as unknown;
  vi.spyOn(history, 'back').mockImplementation(() => void steps.push(() => standOn(null)));
  vi.spyOn(history, 'forward').mockImplementation(() => void steps.push(() => standOn(own)));
  pressed = 0;
  service.pressed.subscribe(() => pressed++);
});

afterEach(() => {
  expect(heardByRouter).not.toHaveBeenCalled();
  steps.length = 0;
  vi.restoreAllMocks();
});

it('lets the page close only when its history entry is gone, however long the browser takes', async () => {
  vi.useFakeTimers();
  const left = vi.fn();
  void service.leave().then(left);
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect(left).not.toHaveBeenCalled();
  // Only now is the page's entry gone. The service is already leaving, so it doesn't report this
  // step as a press.
  browserSteps();
  await vi.waitFor(() => expect(left).toHaveBeenCalled());
  expect(pressed).toBe(0);
});

it('leaves no history entry behind when the page closes right after a step back', async () => {
  // The service answers with a step forward, which is still queued when `leave` is called. The
  // first `browserSteps` restores the page's entry, and the second removes it. If `leave` didn't
  // wait for the first, it would finish too early and the entry would come back.
  standOn(null);
  expect(pressed).toBe(1);
  const left = vi.fn();
  void service.leave().then(left);
  browserSteps();
  await vi.waitFor(() => expect(history.back).toHaveBeenCalled());
  expect(left).not.toHaveBeenCalled();
  browserSteps();
  await vi.waitFor(() => expect(left).toHaveBeenCalled());
});

it('a step back closes what lies over the page before the page itself', () => {
  const dismiss = vi.fn(async () => true);
  const menu = Object.assign(document.createElement('ion-popover'), { dismiss });
  // Dialogs that a tap beside them doesn't close may handle this key themselves.
  const escape = vi.fn();
  menu.addEventListener('keydown', escape);
  document.body.append(menu);
  for (const [backdropDismiss, closed] of [
    [false, 0],
    [true, 1],
  ]) {
    Object.assign(menu, { backdropDismiss });
    standOn(null);
    // Runs the step forward that the service asked for, so that the next round starts on the
    // page's entry again.
    browserSteps();
    expect(dismiss).toHaveBeenCalledTimes(Number(closed));
  }
  menu.remove();
  expect(escape).toHaveBeenCalledOnce();
  expect(pressed).toBe(0);
  standOn(null);
  expect(pressed).toBe(1);
});
