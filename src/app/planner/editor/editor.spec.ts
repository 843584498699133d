/*
 * Runs the editor's actions together on one small plan, with fakes for the server, the alerts and
 * the window around the editor. A test queues what the user will answer and what saving will
 * return, calls an action, and then checks the plan, the open document and the recorded calls. The
 * queues are shared variables that are emptied before each test, and an empty queue has a meaning
 * too: the alert is dismissed, or the save fails. Typed text goes through the real editing
 * service, so it reaches the plan only when its editing ends.
 */
import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import { ThumbnailService } from '../../core/thumbnail.service';
import { ToastService } from '../../core/toast.service';
import type { InsertTarget } from '../../plan/insert-target';
import { addRow, addSection } from '../../plan/plan-edits';
import { SessionEntityBean } from '../../plan/session-plan';
import { OverlayService } from '../../ui/modal/overlay.service';
import { NoticeService } from '../../ui/notice.service';
import { OpenPlan } from '../open-plan';
import type { PlanChoice } from '../options/plan-choices';
import { PlanOptionsService } from '../options/plan-options.service';
import { PlanSaveService } from '../plan-save.service';
import { AddRow } from './actions/add-row';
import { DuplicatePlan } from './actions/duplicate-plan';
import { EditMode } from './actions/edit-mode';
import { FileMenu } from './actions/file-menu';
import { InsertDiagram } from './actions/insert-diagram';
import { LeavePlan } from './actions/leave-plan';
import { LongRow } from './actions/long-row';
import { MoveItems } from './actions/move-items';
import { NextItem } from './actions/next-item';
import { RefreshPlan } from './actions/refresh-plan';
import { SavePlan } from './actions/save-plan';
import { PlannerEditingService } from './editing/planner-editing.service';
import { PlanDocument } from './plan-document';

let plan: SessionEntityBean;
/** Labels of the buttons that the user presses in the next alerts. */
let answers: string[];
/**
 * Headers of the alerts shown so far, in order.
 */
let asked: string[];
/**
 * What the next saves return, in order. Undefined means that a save failed, so a test that queues
 * nothing gets a failed save.
 */
let replies: (SessionEntityBean | undefined)[];
/** What the user enters as the title. */
let entered: string;
/** What the server has by now, if it is newer. */
let latest: SessionEntityBean | undefined;
const dismiss = vi.fn();
const noteSaved = vi.fn();
const choose = vi.fn(async (_anchor: Event, _choices: PlanChoice[]) => undefined);
/**
 * Shared by all tests, so its two subjects must be emptied before each of them.
 */
const parent = {
  minimisedSubject: new BehaviorSubject<SessionEntityBean | undefined>(undefined),
  insertTargetSubject: new BehaviorSubject<InsertTarget | undefined>(undefined),
  discardMinimised() {
    this.minimisedSubject.next(undefined);
    this.insertTargetSubject.next(undefined);
  },
  hasMinimisedChanges: () => true,
  loadLatest: async () => latest,
  startInsert: async (_target: InsertTarget) => {},
  noteSaved,
};

beforeEach(async () => {
  [answers, asked, replies] = [[], [], []];
  [latest, entered] = [undefined, ''];
  // The mocks outlive a test. `noteSaved` and `choose` are not cleared here, so tests look only at
  // their last call.
  dismiss.mockClear();
  parent.discardMinimised();
  // Answers an alert at once: it takes the next label from `answers` and returns the role of the
  // button with that text. Only the role `ok` comes with the entered title.
  const open = async ({ header, buttons }: { header: string; buttons: Button[] }) => {
    asked.push(header);
    const answer = answers.shift();
    // A label that no button has, or no label at all, counts as a tap beside the alert.
    const role = buttons.find(({ text }) => text === answer)?.role ?? 'backdrop';
    return { role, data: role === 'ok' ? { title: entered } : undefined };
  };
  // Whatever selector is asked for, the closest element is one that records how the editor was
  // dismissed.
  const nativeElement = { closest: () => ({ dismiss }), matches: () => false };
  const useless = { show: () => {}, presentToast: async () => {} };
  TestBed.configureTestingModule({
    providers: [
      ...[PlanDocument, SavePlan, LeavePlan, LongRow, InsertDiagram, EditMode],
      ...[AddRow, MoveItems, RefreshPlan],
      ...[DuplicatePlan, FileMenu, { provide: PlanOptionsService, useValue: { choose } }],
      { provide: ElementRef, useValue: { nativeElement } },
      { provide: NextItem, useValue: { goTo: () => undefined } },
      { provide: AlertService, useValue: { open, say: async () => {} } },
      {
        provide: PlanSaveService,
        useValue: { save: async () => replies.shift(), stateOf: () => ({}) },
      },
      {
        provide: LoadingOverlayService,
        useValue: { during: (work: () => Promise<unknown>) => work() },
      },
      { provide: UserActionService, useValue: { recordOnce: async () => false } },
      {
        provide: UserAccountService,
        useValue: { currentUser: () => ({ user: { userAccountId: 7 } }) },
      },
      { provide: ThumbnailService, useValue: { buildImageUrl: () => '' } },
      ...[OverlayService, NoticeService, ToastService].map((provide) => ({
        provide,
        useValue: useless,
      })),
    ],
  });
  plan = Object.assign(new SessionEntityBean(), { sessionEntityId: 5, title: 'Monday' });
  addRow(addSection(plan), 2);
  const planDocument = TestBed.inject(PlanDocument);
  // The cast lets this object pass without having the parent's full type.
  planDocument.parent = parent as never;
  planDocument.open(new OpenPlan(plan));
  // Every test starts in edit mode. Those that need reading mode leave it first.
  await TestBed.inject(EditMode).startEdit();
});

interface Button {
  text: string;
  role: string;
}

/**
 * Functions rather than constants, because each test gets new services.
 */
const hasChanges = () => TestBed.inject(PlanDocument).hasChanges();
const work = () => TestBed.inject(PlanDocument).openPlan();

/**
 * Types a text without ending its editing, so the plan doesn't have it yet. The order matters:
 * `updateEditing` forgets what was typed before, so it must come before `type`.
 */
function type(text: string, field = 'title'): void {
  const editing = TestBed.inject(PlannerEditingService);
  editing.updateEditing({ field, name: 'Title', text: '', fontSize: 10 });
  editing.type(() => text);
}

// No answer is queued, so the alert is dismissed and the editor stays open. The typed title is in
// the plan all the same, because asking has ended the editing.
it('closing the editor asks first while a text is being typed, and minimising it keeps the text', async () => {
  type('Tuesday');
  expect(hasChanges()).toBe(true);
  await TestBed.inject(LeavePlan).close();
  expect(asked).toEqual(['Save changes?']);
  expect(dismiss).not.toHaveBeenCalled();
  expect(plan.title).toBe('Tuesday');
  await TestBed.inject(LeavePlan).minimise();
  expect(dismiss).toHaveBeenCalledWith('minimised');
  expect(work()).toMatchObject({ plan: { title: 'Tuesday' }, end: 'minimised' });
  expect(work().isChanged()).toBe(true);
});

// The field's text differs from the plan's title on purpose: if an untouched text were written
// back, the title would become MONDAY.
it('does not change a text that the user opened but did not edit', () => {
  const editing = TestBed.inject(PlannerEditingService);
  editing.updateEditing({ field: 'title', name: 'Title', text: 'MONDAY', fontSize: 10 });
  editing.updateEditing();
  expect([plan.title, hasChanges()]).toEqual(['Monday', false]);
});

it('moving a practice with keys keeps each text where it was typed, and leaves no empty practice', () => {
  const [first] = plan.sections!;
  const second = addSection(plan);
  Object.assign(addRow(second, 2), { title: 'Second' });
  const titles = () =>
    plan.sections!.map(({ practices }) => practices!.map(({ title }) => title ?? ''));
  // The path names the row by its index. After the move, `practices[0]` is the other row, so the
  // text must reach the plan before the rows change places.
  type('First', 'sections[0].practices[0].title');
  const position = { sectionIndex: 1, practiceRowIndex: 0 };
  const { step } = TestBed.inject(MoveItems).moverOf('practiceRow', position);
  step(-1);
  step(-1);
  // Two steps up bring the second practice into the first section and before the first practice.
  // The section it left is empty, without a blank row to fill it.
  expect(titles()).toEqual([['Second', 'First'], []]);
  step(1);
  step(1);
  expect(titles()).toEqual([['First'], ['Second']]);
  // Moves the first section's only row down and up again. One row must be left there, with no
  // blank one beside it.
  const other = TestBed.inject(MoveItems).moverOf('practiceRow', { ...position, sectionIndex: 0 });
  other.step(1);
  other.step(-1);
  expect(first.practices).toHaveLength(1);
});

it('discarding changes after a save closes the editor with the saved plan', async () => {
  type('Tuesday');
  // The typed title is not in the plan yet, so the reply has to set it itself.
  replies = [{ ...structuredClone(plan), title: 'Tuesday' }];
  expect(await TestBed.inject(SavePlan).save()).toBe(true);
  expect(hasChanges()).toBe(false);
  type('Wednesday');
  answers = ['Discard changes & Exit'];
  await TestBed.inject(LeavePlan).close();
  expect(dismiss).toHaveBeenCalledWith('left');
  // The parent gets the title that was saved, not the discarded Wednesday.
  expect(noteSaved).toHaveBeenLastCalledWith(expect.objectContaining({ title: 'Tuesday' }));
});

// No reply is queued, so the save fails.
it('when “Save & Exit” fails, the plan is minimised with its changes', async () => {
  type('Tuesday');
  answers = ['Save & Exit'];
  const leaving = TestBed.inject(LeavePlan);
  // Two quick presses of Back ask only once.
  await Promise.all([leaving.close(), leaving.close()]);
  expect(asked).toEqual(['Save changes?']);
  expect([hasChanges(), plan.title]).toEqual([true, 'Tuesday']);
  // Comparing the whole list of calls also shows that the editor was dismissed just once.
  expect(dismiss.mock.calls).toEqual([['minimised']]);
});

// `saved` says whether saving the other plan would work, and `isUnchanged` that it has nothing to
// save. In the first case a good reply is waiting, so it is the answer that prevents editing, not
// the save.
it.each([
  { answer: 'Cancel', saved: true, isEditing: false },
  { answer: 'Save changes & continue', saved: false, isEditing: false },
  { answer: 'Save changes & continue', saved: true, isEditing: true },
  // Saving would fail, but isn't needed.
  { answer: 'Save changes & continue', isUnchanged: true, saved: false, isEditing: true },
  { answer: 'Discard changes & continue', saved: false, isEditing: true },
])(
  'editing while another plan is minimised: “$answer” (saved: $saved) starts edit mode: $isEditing',
  async ({ answer, isUnchanged, saved, isEditing }) => {
    const mode = TestBed.inject(EditMode);
    // Leaves an unsaved change in the open plan, to tell its state from that of the other plan.
    type('Tuesday');
    mode.stopEdit();
    const other = Object.assign(new SessionEntityBean(), { sessionEntityId: 6 });
    parent.minimisedSubject.next(other);
    vi.spyOn(parent, 'hasMinimisedChanges').mockReturnValue(!isUnchanged);
    answers = [answer];
    replies = [saved ? other : undefined];
    await mode.startEdit();
    expect(TestBed.inject(PlanDocument).isEditing()).toBe(isEditing);
    // Saving the other plan does not save this one.
    expect(hasChanges()).toBe(true);
    // The other plan is given up exactly when editing starts; otherwise it must stay minimised.
    expect(!parent.minimisedSubject.value).toBe(isEditing);
    // With changes, the window has no cross.
    await TestBed.inject(FileMenu).open(new Event('click'), false);
    expect(choose.mock.lastCall?.[1]).toContainEqual(expect.objectContaining({ action: 'close' }));
  },
);

it('shows what others have changed since before the user edits the plan', async () => {
  const mode = TestBed.inject(EditMode);
  mode.stopEdit();
  // Has the same id as the open plan, so it is a newer state of it and not another plan.
  latest = Object.assign(new SessionEntityBean(), { sessionEntityId: 5, title: 'Changed since' });
  await mode.startEdit();
  const planDocument = TestBed.inject(PlanDocument);
  expect([planDocument.isEditing(), planDocument.title()]).toEqual([true, 'Changed since']);
});

// The first save is cancelled. The second is confirmed with an empty title, which isn't enough
// either. The third has a title and goes through.
it('saves a plan without a title only once the user has entered one', async () => {
  plan.title = '';
  replies = [plan];
  answers = ['Cancel', 'Ok', 'Ok'];
  const saving = TestBed.inject(SavePlan);
  expect(await saving.save()).toBe(false);
  expect(await saving.save()).toBe(false);
  // The reply is still queued, so neither attempt got as far as saving.
  expect(replies).toHaveLength(1);
  entered = 'Tuesday';
  expect(await saving.save()).toBe(true);
  expect(plan.title).toBe('Tuesday');
});

it('adds a picked item to the block that asked for it even if the block has moved, but not if it was deleted', async () => {
  const insertion = TestBed.inject(InsertDiagram);
  const position = { sectionIndex: 0, practiceRowIndex: 0, colIndex: 2, targetColIndex: 1 };
  // Picks an item as soon as the user is asked for one, and hands it over with the target it was
  // asked for.
  vi.spyOn(parent, 'startInsert').mockImplementation(async (target) => {
    const attachment = new CustomPracticeBean();
    parent.insertTargetSubject.next({ ...target, attachment });
  });
  await insertion.choose({ ...position, noteIndex: 0 });
  // Keeps the row itself, because its index changes from 0 to 1 below while the target was made
  // for index 0.
  const [row] = plan.sections![0].practices!;
  addRow(plan.sections![0], 2);
  plan.sections![0].practices!.reverse();
  // Must be read before `checkInsert`, which empties the subject.
  const target = parent.insertTargetSubject.value;
  await insertion.checkInsert();
  const [block] = row.columns![1].notes!;
  expect(block.sessionPractices).toMatchObject([{ customPractice: target!.attachment }]);
  expect(parent.insertTargetSubject.value).toBeUndefined();

  const say = vi.spyOn(TestBed.inject(ToastService), 'presentToast');
  // Offers the same item again, this time for a deleted block.
  parent.insertTargetSubject.next(target);
  block.deleted = true;
  await insertion.checkInsert();
  expect(say).toHaveBeenCalledWith(expect.anything(), 'Diagram not added', 'bottom', 5000);
  // The one match is from the first insertion. The quote in the pattern keeps out longer keys that
  // begin alike.
  expect(JSON.stringify(plan).match(/customPractice"/g)).toHaveLength(1);
});

// The current user has the id 7. The last case shows that an id of -1 outweighs a different
// author.
it.each([
  ["somebody else's plan", { authorId: 8 }, false],
  ["the user's own plan", { authorId: 7 }, true],
  ["an unsaved copy of somebody else's plan", { authorId: 8, sessionEntityId: -1 }, true],
])('offers to edit %s, without a right from the server: %s', async (_, fields, isOffered) => {
  Object.assign(plan, fields);
  work().isEditing.set(false);
  await TestBed.inject(FileMenu).open(new Event('click'), false);
  const offered = choose.mock.lastCall?.[1].map(({ action }) => action);
  expect(offered?.includes('editPlan')).toBe(isOffered);
});
