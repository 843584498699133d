/*
 * Checks the pause between adverts on a fake clock, which also moves `Date.now()`.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { ReelPlayerService } from './reel-player.service';

afterEach(() => vi.useRealTimers());

it('shows an advert at most every two minutes, and resolves when it has closed', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 1, 1) });
  const reels = TestBed.inject(ReelPlayerService);
  const first = reels.showInterstitial();
  // Exactly 120,000 ms still counts as too recent. The one further millisecond below makes the
  // next advert possible.
  vi.advanceTimersByTime(120_000);
  expect(reels.showInterstitial()).toBeUndefined();
  reels.showInterstitialBehaviour.next(false);
  expect(await first).toBe(true);
  vi.advanceTimersByTime(1);
  expect(reels.showInterstitial()).toBeInstanceOf(Promise);
});
