import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { StorageService } from '../core/storage.service';
import { DuePicturesService } from './due-pictures.service';
import { PlanLoaderService } from './plan-loader.service';
import { SavedPlanService } from './saved-plan.service';

afterEach(() => void vi.useRealTimers());

it('makes the pictures at the next start that were missed, also of plans saved meanwhile', async () => {
  const items = new Map<string, unknown>();
  const drawn: number[] = [];
  let whileDrawing = (): void => undefined;
  let isStored = true;
  const start = (userAccountId = 41) => {
    TestBed.resetTestingModule();
    const storage = {
      setItem: async (key: string, value: unknown) => void items.set(key, value),
      getItem: async (key: string) => items.get(key),
      removeItem: async (key: string) => void items.delete(key),
      keysFrom: async (first: string) => [...items.keys()].filter((key) => key.startsWith(first)),
    };
    const find = async (sessionEntityId: number) =>
      ({ 5: { sessionEntityId }, 6: 'gone' })[sessionEntityId];
    const newThumbnail = async ({ sessionEntityId }: { sessionEntityId: number }) => {
      drawn.push(sessionEntityId);
      whileDrawing();
      return isStored;
    };
    const account = { currentUser: () => ({ user: { userAccountId } }) };
    TestBed.configureTestingModule({
      providers: [
        { provide: StorageService, useValue: storage },
        { provide: PlanLoaderService, useValue: { find } },
        { provide: SavedPlanService, useValue: { newThumbnail, refreshLists: async () => ({}) } },
        { provide: UserAccountService, useValue: account },
      ],
    });
    return TestBed.inject(DuePicturesService);
  };
  const makeMissed = async (pictures: DuePicturesService) => {
    let isDone = false;
    void pictures.makeMissed().then(() => (isDone = true));
    while (!isDone) await vi.advanceTimersByTimeAsync(1000);
  };
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const first = start();
  // The server doesn't answer for plan 7.
  for (const id of [5, 6, 7]) first.note(id);
  await makeMissed(start(42));
  expect(drawn).toEqual([]);
  const second = start();
  whileDrawing = () => second.note(5);
  await makeMissed(second);
  expect([...items.keys()].map((key) => key.split(' ').at(-1))).toEqual(['5', '7']);
  whileDrawing = () => undefined;
  // The server doesn't take the picture.
  isStored = false;
  await makeMissed(start());
  isStored = true;
  await makeMissed(start());
  expect(drawn).toEqual([5, 5, 5]);
  // This one is saved again before its turn.
  const last = start();
  last.note(5);
  const making = makeMissed(last);
  await vi.advanceTimersByTimeAsync(1000);
  last.note(5);
  await making;
  expect(drawn).toEqual([5, 5, 5]);
  items.delete([...items.keys()].find((key) => key.endsWith(' 5'))!);
  expect(items.size).toBe(1);
});
