/*
 * Sends two presses beside a fake alert, 300 and 600 ms after `say` has resolved, and checks which
 * of them reaches its listener.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AlertService } from './alert.service';

// With fake timers, time passes only through `advanceTimersByTime`.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('is closed by a press beside it, but not by the second press of a double tap', async () => {
  const close = vi.fn();
  const alert = Object.assign(document.createElement('div'), { present: async () => undefined });
  alert.addEventListener('ionBackdropTap', close);
  const backdrop = alert.appendChild(document.createElement('div'));
  // The event starts at a child and has to bubble up to `close`, so it can be stopped on its way.
  const pressBeside = () => backdrop.dispatchEvent(new Event('ionBackdropTap', { bubbles: true }));
  TestBed.configureTestingModule({
    providers: [{ provide: AlertController, useValue: { create: async () => alert } }],
  });
  await TestBed.inject(AlertService).say('Your plan could not be saved.');
  vi.advanceTimersByTime(300);
  pressBeside();
  expect(close).not.toHaveBeenCalled();
  vi.advanceTimersByTime(300);
  pressBeside();
  expect(close).toHaveBeenCalledOnce();
});
