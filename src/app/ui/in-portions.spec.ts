/*
 * Follows a list from undefined through its stepwise growth to a change of its rows.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { inPortions } from './in-portions';

it('draws the first rows of a list at once and the others soon after, and keeps them when the list changes', async () => {
  const rows = signal<number[] | undefined>(undefined);
  const drawn = TestBed.runInInjectionContext(() => inPortions(rows));
  expect(drawn()).toBeUndefined();

  rows.set(Array.from({ length: 30 }, (_, row) => row));
  expect(drawn()?.length).toBeGreaterThan(0);
  expect(drawn()?.length).toBeLessThan(30);
  TestBed.tick();
  await vi.waitFor(() => {
    // Each run of the effect plans just one more portion, so every retry must tick.
    TestBed.tick();
    expect(drawn()).toEqual(rows());
  });

  // The count went 8, 16, 24, 32 and isn't reset, so all 31 rows show.
  rows.update((old) => [-1, ...(old ?? [])]);
  expect(drawn()?.length).toBeGreaterThanOrEqual(30);
});
