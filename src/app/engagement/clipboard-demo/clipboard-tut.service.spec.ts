/*
 * Opens drills through `checkIfUsed` and looks at the samples that reach `demonstrate`. The
 * recorded actions and the clipboard are subjects that a test can change midway, and `isBusy`
 * decides whether a dialog may open. The service remembers its sample and whether it is done, so
 * each test gets a new service and new state.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { type ActionMap, UserActionService } from '../../account/user-action.service';
import { ClipboardService } from '../../clipboard/clipboard.service';
import type { IDrill } from '../../core/records/drill';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { ClipboardPointer } from './clipboard-pointer.service';
import { ClipboardTutService } from './clipboard-tut.service';

const anchor = { target: document.body };
const drill = (practiceVariantId: number) => ({ practiceVariantId }) as IDrill;
const ids = (sample: readonly IDrill[]) => sample.map((one) => one.practiceVariantId).join(' ');

const demonstrate = vi.fn(async (_sample: readonly IDrill[]) => true);
/**
 * `undefined` means that the user's actions aren't known yet.
 */
let actions: BehaviorSubject<ActionMap | undefined>;
let clipboard: BehaviorSubject<{ sessionPractices: { deleted?: boolean }[] } | undefined>;
let isBusy: boolean;
let service: ClipboardTutService;

function record(name: string): void {
  const entry = { action: { count: 1 }, latestDate: 1 };
  // Changes the current map in place and emits it again. If the actions weren't known yet, this
  // starts a new map and so makes them known.
  actions.next(Object.assign(actions.value ?? {}, { [name]: entry }));
}

beforeEach(() => {
  // The mock is created once for the file, so its calls would otherwise carry over into the next
  // test.
  demonstrate.mockClear();
  actions = new BehaviorSubject<ActionMap | undefined>({});
  clipboard = new BehaviorSubject<typeof clipboard.value>(undefined);
  isBusy = false;
  // Resolves to true after presenting, or to false without calling `present`. On false, the
  // service takes the last drill out of its sample again.
  const show = async (present: () => Promise<void>) => !isBusy && (await present(), true);
  const userActions = { getActions: () => actions, recordUserAction: record };
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: {} },
      { provide: UserActionService, useValue: userActions },
      { provide: ClipboardService, useValue: { getClipboard: () => clipboard } },
      { provide: PromptScheduler, useValue: { show } },
      { provide: OverlayService, useValue: { open: async () => ({ data: 'start' }) } },
      { provide: ClipboardPointer, useValue: { demonstrate, fill: async () => undefined } },
    ],
  });
  service = TestBed.inject(ClipboardTutService);
});

/**
 * Opens drills one after the other. Other actions are recorded in between, which must not count a
 * drill again.
 */
async function view(...viewed: number[]): Promise<void> {
  // `beforeEach` puts a new object into `service`, so the loop needs its own reference to notice
  // that its test is over.
  const own = service;
  for (const id of viewed) {
    await own.checkIfUsed(drill(id), anchor);
    // On a slow machine, this may still run during the next test.
    if (own !== service) return;
    record('somethingElse');
    // Lets the work that is already queued run before the next drill is opened.
    await new Promise((resolve) => setTimeout(resolve));
  }
}

const shown = () => demonstrate.mock.calls.map(([sample]) => ids(sample));

it('demonstrates the clipboard once, after the user has opened three different drills', async () => {
  await view(1, 1, 2, 1);
  // Four views but only two different drills, one short of the sample size of three.
  expect(shown()).toEqual([]);
  await view(3, 4, 5, 6);
  // Drill 3 completes the sample. Drills 4 to 6 come after the service has marked the
  // demonstration as seen, so they neither join the sample nor start another one.
  expect(shown()).toEqual(['1 2 3']);
  expect(Object.keys(actions.value ?? {})).toContain('seenClipboardDemo');
});

// The first two rows end at the recorded actions. The third gets past them and is stopped only
// when the sample is full; an entry without `deleted` counts as use.
it.each<[string, () => void]>([
  ['who has seen it', () => record('seenClipboardDemo')],
  ['who has used the clipboard before', () => record('usedClipboard')],
  ['whose clipboard is in use', () => clipboard.next({ sessionPractices: [{}] })],
])('shows no demonstration to a user %s', async (_who, prepare) => {
  prepare();
  await view(1, 2, 3, 4);
  expect(shown()).toEqual([]);
});

it("waits until the user's earlier actions are known", async () => {
  actions.next(undefined);
  // Not awaited here, because the calls can't finish until the next line makes the actions known.
  const views = [1, 2, 3].map((id) => service.checkIfUsed(drill(id), anchor));
  record('seenClipboardDemo');
  await Promise.all(views);
  expect(shown()).toEqual([]);
});

it('waits for the next drill if a dialog is open', async () => {
  isBusy = true;
  await view(1, 2, 3);
  isBusy = false;
  await view(4);
  // Drill 3 fills the sample while a dialog is open and is dropped again, leaving 1 and 2. Drill 4
  // then takes its place.
  expect(shown()).toEqual(['1 2 4']);
});
