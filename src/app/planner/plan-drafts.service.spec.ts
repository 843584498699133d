/*
 * Checks that unsaved plans come back after a restart of the app. The map `items` plays the
 * device's storage and outlives `start`, which builds the service anew, so a plan found afterwards
 * was read from storage. Typed text is kept outside that map, which lets a test set the stored
 * drafts back without losing it.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { StorageService } from '../core/storage.service';
import { addRow, addSection, withoutDeleted, moveRecord } from '../plan/plan-edits';
import { SessionEntityBean } from '../plan/session-plan';
import { PlanDraftsService } from './plan-drafts.service';

/**
 * The first owner is the beginning of the second, yet their keys differ: " of 41  " with two
 * spaces against " of 41 7 ".
 */
const [coach, pupil] = ['41 ', '41 7'];
let items: Map<string, unknown>;
let drafts: PlanDraftsService;

/** Starts the app again on the same device. */
function start(): void {
  // The next `inject` then creates a service that has forgotten its keys, claims and finished
  // plans.
  TestBed.resetTestingModule();
  const storage = {
    // Copying keeps later edits of a plan out of its stored draft. The map is filled before `keep`
    // returns, so tests needn't wait for it.
    setItem: async (key: string, value: unknown) => void items.set(key, structuredClone(value)),
    getItem: async (key: string) => structuredClone(items.get(key)),
    removeItem: async (key: string) => void items.delete(key),
    keysFrom: async (start: string) => [...items.keys()].filter((key) => key.startsWith(start)),
  };
  TestBed.configureTestingModule({ providers: [{ provide: StorageService, useValue: storage }] });
  drafts = TestBed.inject(PlanDraftsService);
}

beforeEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
  items = new Map();
  start();
});

function planOf(...titles: string[]): SessionEntityBean {
  const plan = Object.assign(new SessionEntityBean(), { title: titles[0] });
  const section = addSection(plan);
  for (const title of titles) Object.assign(addRow(section, 1), { title });
  return plan;
}

const rowsOf = (plan?: SessionEntityBean) =>
  withoutDeleted(plan?.sections).flatMap(({ practices }) =>
    withoutDeleted(practices).map(({ title }) => title),
  );

it('restores the last plan with the text that was being typed, but only for its owner', async () => {
  const [first, last] = [planOf('Monday'), planOf('Tuesday', 'Passing')];
  for (const plan of [first, last]) drafts.keep(coach, plan, { plan });
  drafts.keepText(last, { field: 'sections[0].practices[1].title', value: 'Passing wi' });
  start();
  expect(await drafts.takeLast(pupil)).toBeUndefined();
  const found = await drafts.takeLast(coach);
  expect(rowsOf(found?.plan)).toEqual(['Tuesday', 'Passing wi']);

  // `takeLast` has noted the key for the plan it returned, so this removes the draft of "Tuesday"
  // and leaves "Monday" as the latest.
  await drafts.drop(found!.plan);
  start();
  expect((await drafts.takeLast(coach))?.plan.title).toBe('Monday');
});

it('restores text typed just before the page closed, even if the storage took nothing more', async () => {
  const plan = planOf('Tuesday', 'Passing');
  drafts.keep(coach, plan, { plan });
  // Putting this copy back later undoes the second `keep`, as if that write had never finished.
  const stored = new Map(items);
  drafts.keep(coach, plan, { plan });
  drafts.keepText(plan, { field: 'sections[0].practices[1].title', value: 'Passing wi' });
  items = stored;
  start();
  expect(rowsOf((await drafts.takeLast(coach))?.plan)).toEqual(['Tuesday', 'Passing wi']);
});

it('does not write old typed text over a row that has moved since, even if the clock was set back', async () => {
  const typed = planOf('Tuesday', 'Passing');
  drafts.keep(coach, typed, { plan: typed });
  drafts.keepText(typed, { field: 'sections[0].practices[1].title', value: 'Shooting' });
  start();
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 5 * 3_600_000);
  const { plan } = (await drafts.takeLast(coach))!;
  const [section] = plan.sections!;
  const rows = { list: section.practices!, parent: section };
  // Index 2 is the end of the list, so "Tuesday" now stands where "Shooting" was typed. Applying
  // the typed text again would overwrite it.
  moveRecord(rows, 0, rows, 2);
  drafts.keep(coach, plan, { plan });
  start();
  expect(rowsOf((await drafts.takeLast(coach))?.plan)).toEqual(['Shooting', 'Tuesday']);
});
