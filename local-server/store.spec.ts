/*
 * Tests that records survive closing and reopening their file, and that ids don't repeat. The
 * first two tests share a temporary folder but use different databases in it, and both compare
 * with what a newly opened instance reads, so that memory can't hide a missing save.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { RecordsFile } from './records-file.ts';
import { collection, newId, Store } from './store.ts';

const folder = mkdtempSync(join(tmpdir(), 'kestrova-'));
afterAll(() => rmSync(folder, { recursive: true }));

it('reads each list back in its order, whatever was added, changed, moved or removed', () => {
  const path = join(folder, 'lists.db');
  let file = new RecordsFile(path);
  file.lists.set('plans', []);
  // Varies the position without randomness. It can be one past the end, such as 35 % 4 = 3 for
  // step 5 and three records; then nothing is changed or removed.
  const at = (list: object[], step: number) => (step * 7) % (list.length + 1);
  const steps: ((list: Record<string, number>[], step: number) => void)[] = [
    (list, step) => list.push({ step }),
    (list, step) => list.splice(at(list, step), 0, { step }),
    (list, step) => Object.assign(list[at(list, step)] ?? {}, { changed: step }),
    (list, step) => list.splice(at(list, step), 1),
    (list) => list.reverse(),
    (list, step) => list.push({ step }, { step }, { step }),
  ];
  for (let step = 0; step < 60; step++) {
    const plans = file.lists.get('plans') as Record<string, number>[];
    // Two changes come before each save, in varying pairs: step 2 reverses the list, then changes
    // a record.
    steps[(step * step) % steps.length](plans, step);
    steps[step % steps.length](plans, step);
    file.save(file.lists);
    const saved = structuredClone(file.lists);
    // Reopens only after every fourth step, so that most saves build on earlier ones of the same
    // instance.
    if (step % 4) continue;
    file.close();
    file = new RecordsFile(path);
    expect(file.lists, `after step ${step}`).toEqual(saved);
  }
  file.close();
});

it('also saves what a request changes after another one has saved the same list', async () => {
  const notes = collection('notes', () => [{ text: 'old' }]);
  const path = join(folder, 'notes.db');
  const store = new Store(path);
  await store.during(async () => {
    const [note] = notes(store);
    // The inner call ends while the outer one still holds `note`, whose text changes only
    // afterwards.
    await store.during(async () => undefined);
    store.changed();
    note.text = 'new';
  });
  store.changed();
  store.close();
  const later = new Store(path);
  expect(notes(later)).toEqual([{ text: 'new' }]);
  later.close();
});

it('gives out no id again after a backup was restored', () => {
  const clock = vi.spyOn(Date, 'now');
  const idAt = (time: string) => {
    clock.mockReturnValue(Date.parse(time));
    // A new store has the records of the backup.
    return newId(new Store());
  };
  // Ten seconds between two empty stores must give ids that are ten apart, so ids follow the clock
  // and not just the records.
  expect(idAt('2026-03-01T10:00:10Z') - idAt('2026-03-01T10:00:00Z')).toBe(10);
  clock.mockRestore();
});
