/*
 * Tests that AddTargetsService recovers when loading a section fails once, using a fake loader in
 * place of the real sections.
 */
import { Service } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { tryAgain } from '../core/load-when-wanted';
import { AddTargetsService } from './add-targets.service';
import { ITEM_SECTIONS } from './sections';

@Service()
class OpenPlan {
  readonly isWaiting = new BehaviorSubject(true);
}

it('finds the open plan even if its part of the app did not load at first', async () => {
  const plan = vi.fn(async () => OpenPlan);
  // Rejects the first call only; later calls fall back to the implementation that returns
  // OpenPlan.
  plan.mockRejectedValueOnce(new Error('Offline'));
  const sections = { provide: ITEM_SECTIONS, useValue: { addTargets: { plan } } };
  TestBed.configureTestingModule({ providers: [sections] });
  const addTargets = TestBed.inject(AddTargetsService);
  await expect.poll(() => tryAgain() && addTargets.plan()).toBe(true);
  // One failed load and one successful one: further polling must not load again.
  expect(plan).toHaveBeenCalledTimes(2);
});
