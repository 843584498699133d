/*
 * Checks how the planner service carries a plan through opening, minimising, restoring, saving and
 * deleting. No real editor appears: a replacement for the modal service notes what it was asked to
 * open and then closes with whatever `edit` returns, so a test plays the user by setting `edit`
 * before it calls the service. The subjects and mocks live outside the tests and are shared by
 * them, while the service is created anew before each test. Plan drafts and the question about
 * unsaved plans use the real services, with single methods spied on where a test needs a certain
 * answer.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, NEVER, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { ClipboardService } from '../clipboard/clipboard.service';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { StorageService } from '../core/storage.service';
import { FolderUtilsService } from '../folders/folder-utils.service';
import { FoldersService } from '../folders/folders.service';
import type { FolderMedia } from '../folders/session-folder';
import type { InsertTarget } from '../plan/insert-target';
import { addDiagram, addNote, addRow, addSection } from '../plan/plan-edits';
import { SessionEntityBean } from '../plan/session-plan';
import { FabService } from '../ui/fab.service';
import { DiagramSourcesService } from './insertion/diagram-sources.service';
import { NewPlanService } from './new-plan/new-plan.service';
import { type PlanEnd, OpenPlan } from './open-plan';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlanDraftsService } from './plan-drafts.service';
import { PlanLoaderService } from './plan-loader.service';
import { PlannerModalService } from './planner-modal.service';
import { PlannerUtilService } from './planner-util.service';
import { SavedPlanService } from './saved-plan.service';
import { UnsavedPlansService } from './unsaved-plans.service';

/**
 * Holds a value because `currentUser` reads it directly, while the service reacts to the changes.
 * `{}` means that nobody is logged in.
 */
const loggedInUser = new BehaviorSubject<UserDetails>({});
const isBack = new Subject<void>();
const deletedPlans = new Subject<SessionEntityBean>();
const changedMedia = new Subject<FolderMedia>();
/**
 * Only these three fields matter here, hence the cast. Tests compare the object by identity, or
 * spread it to add an attachment.
 */
const target = { sectionIndex: 1, noteIndex: 2, sportCodeId: 1001 } as InsertTarget;
/** What the user does in the open editor; returns how it is closed. */
let edit: (openPlan: OpenPlan) => PlanEnd;
/**
 * One entry for each time the editor opens. The values are copied at that moment, because `edit`
 * may replace the plan or set its flag right afterwards.
 */
let opened: { title?: string; hasChanges: boolean }[];
let source: string | undefined;
let service: PlannerUtilService;
const goTo = vi.fn();
/** What the server has of plan 7 when it is loaded again. */
const find = vi.fn(async (): Promise<SessionEntityBean | undefined> => undefined);
const refreshLists = vi.fn(async (sessionEntityId: number) => ({ sessionEntityId }));
const newThumbnail = vi.fn();

/**
 * The default id 7 is the one that the tests pass to `load`, so such a plan counts as the same
 * plan as the loaded one. An id of -1 stands for a plan that was not saved yet.
 */
const planCalled = (title: string, sessionEntityId = 7) =>
  Object.assign(new SessionEntityBean(), { title, sessionEntityId });

/** The user changes the plan and minimises the editor. */
const change = (plan: SessionEntityBean) => (openPlan: OpenPlan) => {
  // The test keeps a reference to this object, so it can check with `toBe` that the very plan with
  // the user's changes is minimised, not a copy or the loaded one.
  openPlan.plan = plan;
  openPlan.isChanged.set(true);
  return 'minimised' as const;
};

/**
 * Acts as the editor does after a successful save: it reports the stored plan to the service, then
 * closes for good.
 */
const save = (openPlan: OpenPlan) => {
  service.noteSaved(openPlan.plan);
  return 'left' as const;
};

beforeEach(() => {
  opened = [];
  // Has to happen before the service is created below: the subject hands its current value to new
  // subscribers, so a user from an earlier test would otherwise reach the new service.
  loggedInUser.next({});
  edit = () => 'left';
  source = 'drills';
  // `mockClear` forgets the calls but keeps the implementations. The calls must go because some
  // tests compare the complete list of them.
  for (const spy of [find, goTo, refreshLists, newThumbnail]) spy.mockClear();
  const open = async (openPlan: OpenPlan) => {
    opened.push({
      title: openPlan.plan.title,
      hasChanges: openPlan.isChanged(),
    });
    // Runs after the entry was added, so `opened` shows the state in which the service handed over
    // the plan, not what the user made of it.
    return edit(openPlan);
  };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: UserAccountService,
        useValue: { loggedInUser, signingOut: NEVER, currentUser: () => loggedInUser.value },
      },
      { provide: ClipboardService, useValue: { ifEditedInPlannerClear: () => undefined } },
      { provide: FolderUtilsService, useValue: { deletedPlans } },
      { provide: FoldersService, useValue: { changedMedia } },
      { provide: FabService, useValue: { setVisilibility: () => undefined } },
      { provide: NewPlanService, useValue: { begin: async () => planCalled('New', -1) } },
      {
        provide: PlanLoaderService,
        useValue: { find, load: async (id: number) => planCalled(`${id}`, id) },
      },
      { provide: PhoneViewerService, useValue: {} },
      { provide: PlannerModalService, useValue: { open } },
      { provide: DiagramSourcesService, useValue: { choose: async () => source, goTo } },
      {
        provide: SavedPlanService,
        useValue: { refreshLists, newThumbnail },
      },
    ],
  });
  // Replaces the subject in the real storage service. This must come before the planner service is
  // created, or whatever subscribes during its creation would listen to the old subject.
  Object.assign(TestBed.inject(StorageService), { isBack });
  service = TestBed.inject(PlannerUtilService);
});

it('opens a minimised plan again with its changes, after other plans were opened', async () => {
  const plan = planCalled('Tuesday');
  edit = change(plan);
  // Not awaited yet, because the promise may stay pending while the plan is minimised. The last
  // line of the test awaits it, so a promise that never settles makes the test time out.
  const left = service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBe(plan));

  edit = () => 'left';
  await service.load(8);
  // Another plan is opened while the first one stays minimised.
  await service.newPlan({}, false);
  expect(service.minimisedSubject.value).toBe(plan);

  edit = save;
  await service.restore();
  // The loader would have given the title "7". "Tuesday" shows that the user's own object was
  // opened again, and the flag shows that it still counts as unsaved.
  expect(opened.at(-1)).toEqual({ title: 'Tuesday', hasChanges: true });
  expect(service.minimisedSubject.value).toBeUndefined();
  await left;
});

it('a minimised plan with unsaved changes shows its drawing as the user has changed it since', async () => {
  const plan = planCalled('Tuesday');
  const block = addNote(addRow(addSection(plan), 1), 0, '');
  const entry = addDiagram(block, {
    customPractice: Object.assign(new CustomPracticeBean(), {
      customPracticeId: 6,
      title: 'Press',
    }),
  });
  edit = change(plan);
  void service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBe(plan));
  // Id 6 is that of the drawing in the plan, so the title of the existing entry goes from "Press"
  // to "High press" although the plan is not loaded again.
  changedMedia.next({ customPracticeId: 6, title: 'High press' });
  expect(entry.customPractice?.title).toBe('High press');
});

it('minimising the editor updates the lists for plans saved before, and makes their pictures later', async () => {
  edit = (openPlan) => {
    // Another minimised plan was saved so that this one could be edited.
    service.noteSaved(planCalled('Renamed', 5));
    return change(openPlan.plan)(openPlan);
  };
  void service.load(7, true);
  await vi.waitFor(() => expect(refreshLists).toHaveBeenCalledWith(5));
  expect(newThumbnail).not.toHaveBeenCalled();
  edit = save;
  await service.restore();
  // Plan 5 was noted while the editor was first open, plan 7 by `save` after the restore. Both
  // pictures are requested only once the editor has closed for good, in the order of the saves.
  expect(newThumbnail.mock.calls.map(([{ sessionEntityId }]) => sessionEntityId)).toEqual([5, 7]);
});

it.each([
  { chosen: 'drills', hasChanges: true, isSaved: true, waits: true },
  { chosen: 'drills', hasChanges: true, isSaved: false, waits: false },
  { chosen: 'media', hasChanges: false, isSaved: false, waits: true },
  { chosen: undefined, hasChanges: true, isSaved: true, waits: false },
])(
  'looking for an item in $chosen minimises the editor (changes: $hasChanges, saved: $isSaved): $waits',
  async ({ chosen, hasChanges, isSaved, waits }) => {
    // The user has looked for an item before, and returned without one.
    const earlier = { sectionIndex: 0, noteIndex: 0 } as InsertTarget;
    service.insertTargetSubject.next(earlier);
    source = chosen;
    const steps: string[] = [];
    await service.startInsert(target, {
      hasChanges,
      save: async () => {
        steps.push('save');
        return isSaved;
      },
      minimise: async () => void steps.push('minimise'),
    });
    // The order matters: changes are saved before the editor is minimised. The four rows give save
    // and minimise, save only, minimise only, and nothing.
    const wanted = [...(chosen && hasChanges ? ['save'] : []), ...(waits ? ['minimise'] : [])];
    expect(steps).toEqual(wanted);
    // Choosing a source drops the earlier target even if the save then fails, as in the second
    // row. Choosing nothing leaves it in place, as in the fourth.
    const left = chosen ? undefined : earlier;
    expect(service.insertTargetSubject.value).toBe(waits ? target : left);
    expect(goTo.mock.calls).toEqual(waits ? [[chosen]] : []);
  },
);

it('hands a picked item to the plan that waits for it', async () => {
  edit = change(planCalled('Tuesday'));
  void service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBeTruthy());
  const attachment = new CustomPracticeBean();
  service.insertTargetSubject.next(target);
  service.doInsert(attachment);
  expect(service.insertTargetSubject.value).toEqual({ ...target, attachment });
  // The first opening came from `load`. Nothing is awaited after `doInsert`, so the editor has to
  // be opened again within that call.
  expect(opened).toHaveLength(2);
});

it('returning to a plan without the item that it asked for, or closing the plan, cancels the insertion', async () => {
  edit = change(planCalled('Tuesday'));
  void service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBeTruthy());
  // Without an attachment the plan is still waiting for an item. `edit` still minimises, so the
  // next restore is a return without one.
  service.insertTargetSubject.next(target);
  // The user minimises the plan again.
  await service.restore();
  expect(service.minimisedSubject.value).toBeTruthy();
  expect(service.insertTargetSubject.value).toBeUndefined();
  // This time an item was picked, but closing the plan must clear the target too, or it would
  // remain for a plan that is no longer open.
  service.insertTargetSubject.next({ ...target, attachment: new CustomPracticeBean() });
  edit = () => 'left';
  await service.restore();
  expect(service.insertTargetSubject.value).toBeUndefined();
});

it('opening a plan that is minimised continues with its unsaved changes', async () => {
  const plan = planCalled('Tuesday');
  edit = change(plan);
  const first = service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBe(plan));
  edit = save;
  await service.load(7);
  expect(opened.at(-1)).toEqual({ title: 'Tuesday', hasChanges: true });
  await first;
  expect(service.minimisedSubject.value).toBeUndefined();
});

it('a plan that was minimised without changes opens like any other plan, not in edit mode', async () => {
  edit = (openPlan) => {
    // Replaces the plan without setting `isChanged`. The title "7" expected at the end then proves
    // that this older object was discarded and the plan loaded afresh.
    openPlan.plan = planCalled('This morning');
    return 'minimised';
  };
  const first = service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBeTruthy());
  expect(await service.isUnfinished(7)).toBe(false);
  expect(service.hasMinimisedChanges()).toBe(false);
  edit = (openPlan) => openPlan.end;
  await service.load(7);
  expect(opened.at(-1)).toEqual({ title: '7', hasChanges: false });
  expect(service.minimisedSubject.value).toBeUndefined();
  await first;
});

it.each<[string, string | undefined, (openPlan: OpenPlan) => unknown]>([
  ['is still untouched', 'Newer', () => undefined],
  ['has unsaved changes', undefined, ({ isChanged }) => isChanged.set(true)],
  ['has new empty rows', undefined, (openPlan) => (openPlan.hasEmptyRows = true)],
  ['waits for an item', undefined, () => service.insertTargetSubject.next(target)],
  ['was saved', undefined, (openPlan) => (openPlan.plan = planCalled('Saved'))],
])('a newer version arrives for a plan that %s by then: %s', async (_, expected, happen) => {
  const openPlan = new OpenPlan(planCalled('Older'));
  // Runs `happen` while `loadLatest` waits for the answer, so the service has to look at the
  // plan's state after loading, not only before. Only the untouched plan may be replaced.
  find.mockImplementation(async () => {
    happen(openPlan);
    return planCalled('Newer');
  });
  expect((await service.loadLatest(openPlan))?.title).toBe(expected);
});

it('keeps the loaded plan if the server does not answer within 3 s', async () => {
  // Must precede the call, so that the time limit is set on the fake clock. As `find` never
  // settles here, only that limit can end the wait.
  vi.useFakeTimers();
  find.mockImplementation(() => new Promise(() => undefined));
  const loading = service.loadLatest(new OpenPlan(planCalled('Older')));
  await vi.advanceTimersByTimeAsync(3000);
  expect(await loading).toBeUndefined();
  vi.useRealTimers();
});

it('removes a minimised plan that the user deletes, with its unsaved changes', async () => {
  const drop = vi.spyOn(TestBed.inject(PlanDraftsService), 'drop');
  const plan = planCalled('Tuesday');
  edit = change(plan);
  const left = service.load(7, true);
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBe(plan));
  deletedPlans.next(planCalled('Monday', 8));
  expect(service.minimisedSubject.value).toBe(plan);
  // A new object with id 7, as a deleted plan need not be the same object as the minimised one.
  // The draft is still dropped with the minimised object itself.
  deletedPlans.next(planCalled('Tuesday'));
  expect(service.minimisedSubject.value).toBeUndefined();
  expect(drop).toHaveBeenCalledWith(plan);
  await left;
});

it("restores an unsaved plan as soon as a busy device's store answers", async () => {
  const left = planCalled('Tuesday', -1);
  const takeLast = vi.spyOn(TestBed.inject(PlanDraftsService), 'takeLast');
  // The first request, made at login, finds nothing. Later ones return the same draft, which also
  // covers the second `isBack` below.
  takeLast.mockResolvedValueOnce(undefined).mockResolvedValue({ plan: left });
  loggedInUser.next({ user: { userAccountId: 41 } as never });
  isBack.next();
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBe(left));
  // Now the same draft belongs to the plan in the editor.
  await service.restore();
  // The store offers the draft again, but the editor has already had it, so it must not come back
  // as a minimised plan.
  isBack.next();
  await service.newPlan({}, false);
  expect(service.minimisedSubject.value).toBeUndefined();
});

it('restores an unsaved plan as minimised, and asks about it before a new plan', async () => {
  const left = Object.assign(planCalled('Tuesday', -1), { ownerId: 41 });
  const drafts = TestBed.inject(PlanDraftsService);
  // Answers only for an owner key that begins with the account id, so nothing is restored before
  // user 41 logs in.
  vi.spyOn(drafts, 'takeLast').mockImplementation(async (owner) =>
    owner.startsWith('41') ? { plan: left } : undefined,
  );
  loggedInUser.next({ user: { userAccountId: 41 } as never });
  await vi.waitFor(() => expect(service.minimisedSubject.value).toBe(left));
  // Before a new plan, the user is asked about the unsaved one.
  vi.spyOn(TestBed.inject(UnsavedPlansService), 'askFor').mockResolvedValue('carryOn');
  await service.newPlan({}, false);
  expect(opened.at(-1)).toEqual({ title: 'Tuesday', hasChanges: true });
});

it('opens no second editor if the user presses again before the first one has appeared', async () => {
  let close = (_end: PlanEnd): void => undefined;
  // `edit` is declared to return its result at once, hence the cast. The async `open` waits for a
  // returned promise, so the editor stays open until the test calls `close`.
  edit = () => new Promise<PlanEnd>((resolve) => (close = resolve)) as never;
  const first = service.load(7);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  // Awaited while the first editor is still open, so the second call has to return without waiting
  // for it. After `close`, plan 7 can be opened again, which makes two openings.
  await service.load(7);
  expect(opened).toHaveLength(1);
  close('left');
  await first;
  edit = () => 'left';
  await service.load(7);
  expect(opened).toHaveLength(2);
});
