import {
  ApplicationRef,
  createEnvironmentInjector,
  ElementRef,
  EnvironmentInjector,
  type Type,
  ɵEffectScheduler as EffectScheduler,
  ɵINJECTOR_SCOPE as INJECTOR_SCOPE,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, defer, map, NEVER, of, Subject, switchMap, timer } from 'rxjs';
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import type { UserDetails } from '../account/user-details';
import { ClipboardService } from '../clipboard/clipboard.service';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { HttpQueueService } from '../core/http/http-queue.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { defaultSettings, SETTINGS } from '../core/settings';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { StorageService } from '../core/storage.service';
import { chance } from '../core/testing/chance';
import { ThumbnailService } from '../core/thumbnail.service';
import { ToastService } from '../core/toast.service';
import { TrendingService } from '../core/trending.service';
import { FoldersService } from '../folders/folders.service';
import { RightBarService } from '../frame/right-bar.service';
import { listIndex } from '../plan/layout/positions';
import { addDiagram, addRow, withoutDeleted, moveRecord } from '../plan/plan-edits';
import type { PracticeVariantBean } from '../plan/practice-variant';
import { SessionEntityBean } from '../plan/session-plan';
import { PlanRecordService } from '../plans/plan-record.service';
import { FabService } from '../ui/fab.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { NoticeService } from '../ui/notice.service';
import { AddRow } from './editor/actions/add-row';
import { DuplicatePlan } from './editor/actions/duplicate-plan';
import { EditMode } from './editor/actions/edit-mode';
import { InsertDiagram } from './editor/actions/insert-diagram';
import { KeepPlan } from './editor/actions/keep-plan';
import { LeavePlan } from './editor/actions/leave-plan';
import { LongRow } from './editor/actions/long-row';
import { NextItem } from './editor/actions/next-item';
import { RefreshPlan } from './editor/actions/refresh-plan';
import { SavePlan } from './editor/actions/save-plan';
import { PlanDocument } from './editor/plan-document';
import { DiagramSourcesService } from './insertion/diagram-sources.service';
import { NewPlanService } from './new-plan/new-plan.service';
import type { PlanEnd, OpenPlan } from './open-plan';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlannerModalService } from './planner-modal.service';
import type { PlannerParent } from './planner-parent';
import { PlannerUtilService } from './planner-util.service';
import { SavedPlanService } from './saved-plan.service';

/*
 * Simulates a coach with two devices who picks drills, makes plans from them, writes, adds drills
 * to practices, minimises, duplicates, reloads and closes, while requests fail before or after the
 * server handles them. Some practices are empty, or have a title or drill that others have, too.
 * The plans are kept by the local server's code. After each step, the server must have everything
 * that an editor reported as saved. At the end it must have every word once in its plan, and each
 * drill in the practice it was added to.
 *
 * ROUNDS=3000 runs longer; a failure names its round, and ROUND=7 runs only that one.
 */
const ROUNDS = Number(process.env['ROUNDS'] ?? 200);
const ONLY = process.env['ROUND'];

/** A drill that both devices use. */
const COMMON_DRILL = { practiceVariantId: 900_000, practice: {} } as PracticeVariantBean;

interface Account {
  user: { userAccountId: number; clipboardId: string };
}
interface Server {
  account: Account;
  call(path: string, fields: Record<string, string>): string;
  own(): SessionEntityBean[];
}

let startServer: () => Server;

beforeAll(async () => {
  const load = (file: string) =>
    import(/* @vite-ignore */ `${process.cwd()}/local-server/${file}.ts`);
  const [{ Store }, { plannerActions }, { plans }, { accounts }] = await Promise.all(
    ['store', 'planner/planner-actions', 'planner/plan-store', 'samples/accounts'].map(load),
  );
  startServer = () => {
    const store = new Store();
    const [account] = accounts(store);
    // Start without plans.
    store.list('plans', () => []);
    const list = plans(store);
    account.user.clipboardId = '0';
    return {
      account,
      own: () => list,
      call(path, fields) {
        if (path.includes('properties')) return JSON.stringify({ user: account.user });
        const person = { account, store };
        const request = { person, store, fields: new URLSearchParams(fields) };
        // Otherwise two saves in the same millisecond would look alike.
        if (path.includes('Save')) vi.setSystemTime(Date.now() + 1);
        const reply = plannerActions[path.replace(/^\//, '')].run(request);
        return typeof reply === 'string' ? reply : JSON.stringify(reply);
      },
    };
  };
});

/**
 * The server, and all words that were written, picked or reported as saved. Each word is unique.
 */
class World {
  readonly server = startServer();
  private count = 0;
  /** Words that were not discarded on purpose. */
  readonly wanted = new Set<string>();
  /** Words in plans that were reported as saved. */
  readonly saved = new Set<string>();
  /** Drills added to a practice, each with a word of that practice. */
  readonly added = new Map<string, string>();
  /** Ids of practices that got notes after they were saved. */
  readonly noted = new Set<number>();
  isCalm = false;
  constructor(readonly random: () => number) {}

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  word(kind: string): string {
    const word = `${kind}${++this.count}.`;
    this.wanted.add(word);
    return word;
  }

  /** Returns the words that the server doesn't have. */
  missing(words: Iterable<string>): string[] {
    const all = new Set(wordsIn(this.server.own()));
    return [...words].filter((word) => !all.has(word));
  }

  /**
   * Returns the words of duplicate plans, words in several practices of a plan, and drills in the
   * wrong practice.
   */
  misplaced(): string[] {
    const plans = this.server.own();
    return [
      ...repeated(plans.map(({ purpose }) => wordsIn(purpose))),
      ...plans.flatMap((plan) => {
        const practices = practicesOf(plan).map(wordsIn);
        const isAstray = (words: string[]) => (word: string) =>
          !words.includes(this.added.get(word) ?? word);
        return [
          ...repeated(practices),
          ...practices.flatMap((words) => words.filter(isAstray(words))),
        ];
      }),
    ];
  }
}

/** Returns the words that are in more than one list. */
function repeated(lists: string[][]): string[] {
  const all = lists.flatMap((words) => [...new Set(words)]);
  return all.filter((word, index) => all.indexOf(word) !== index);
}

/** A clipboard has drills but no sections. */
const practicesOf = ({ sections, sessionPractices }: SessionEntityBean): object[] => [
  ...withoutDeleted(sections).flatMap(({ practices }) => withoutDeleted(practices)),
  ...withoutDeleted(sessionPractices),
];

const wordsIn = (record: unknown): string[] =>
  JSON.stringify(record)?.match(/\b(drill|plan|text)\d+\./g) ?? [];

/** Returns the words of a plan, except those in deleted records. */
const shownIn = ({ purpose, sections }: SessionEntityBean) =>
  wordsIn([purpose, withoutDeleted(sections)]);

interface Editor {
  injector: EnvironmentInjector;
  close: (end?: PlanEnd) => void;
}

/** A browser running the app. Its storage survives a reload. */
class Device {
  private readonly items = new Map<string, unknown>();
  private page!: EnvironmentInjector;
  private isOpen = { now: true };
  private editor: Editor | undefined;
  /** A word of the practice that the next picked drill is added to. */
  private lookingFor = '';
  /**
   * What happens to requests that change something. "late": they succeed, but the answer is lost.
   * "cut": they don't reach the server. "dead": no request does.
   */
  line: 'good' | 'late' | 'cut' | 'dead' = 'good';

  constructor(
    private readonly world: World,
    private readonly number: number,
  ) {
    this.start();
  }

  start(): void {
    this.isOpen.now = false;
    this.isOpen = { now: true };
    this.editor = undefined;
    this.page = this.newPage(this.isOpen);
    this.get(ClipboardService).initClipboard();
    this.get(PlannerUtilService);
  }

  get<T>(type: Type<T>): T {
    return (this.editor?.injector ?? this.page).get(type);
  }

  private newPage(page: { now: boolean }): EnvironmentInjector {
    const { items, world } = this;
    const { server } = world;
    const user = { ...server.account.user };
    // Both devices share this test's `localStorage`; the profile id keeps their entries apart.
    const users = new BehaviorSubject<UserDetails>({
      user,
      userProfile: { userProfileId: this.number },
    } as never);
    const ask = (path: string, fields: Record<string, string>, isWriting: boolean) =>
      defer(() => {
        if (!page.now) return NEVER;
        const line = world.isCalm ? 'good' : this.line;
        const isLost = line === 'dead' || (line === 'cut' && isWriting);
        const reply = isLost ? '' : server.call(path, fields);
        return timer(50).pipe(
          switchMap(() => (page.now ? of(reply) : NEVER)),
          map((text) => {
            if (isLost || (line === 'late' && isWriting)) throw 0;
            return text;
          }),
        );
      });
    const texts = (fields: object) =>
      Object.fromEntries(
        Object.entries(fields).flatMap(([name, value]) =>
          value === undefined ? [] : [[name, `${value}`]],
        ),
      );
    const api = {
      getFullUrl: (path: string) => path,
      getKvText: (path: string, fields = {}) =>
        ask(path, texts(fields), path.includes('ClearClipboard')),
      postKvText: (path: string, _query: object, { body }: { body: object }) =>
        ask(path, texts(body), true),
    };
    const account = {
      loggedInUser: users,
      signingOut: new Subject(),
      currentUser: () => users.value,
      setUserClipId: (id: number) => {
        user.clipboardId = `${id}`;
        users.next(users.value);
      },
    };
    const storage = {
      isBack: NEVER,
      getItem: async (key: string) => structuredClone(items.get(key)),
      setItem: async (key: string, item: unknown) => {
        if (page.now) items.set(key, structuredClone(item));
      },
      removeItem: async (key: string) => void (page.now && items.delete(key)),
      keysFrom: async (start: string) => [...items.keys()].filter((key) => key.startsWith(start)),
      updateItem: async (key: string, change: (old: unknown) => unknown) => {
        if (!page.now) return new Promise(() => undefined);
        items.set(key, structuredClone(change(structuredClone(items.get(key)))));
        return structuredClone(items.get(key));
      },
    };
    const useless = {
      ...{ sendFeedback: async () => true, show: () => undefined, say: async () => undefined },
      ...{
        presentToast: async () => undefined,
        record: () => undefined,
        recordOnce: async () => false,
      },
      ...{ confirm: async () => true, setVisilibility: () => undefined },
      ...{ updateRightBar: () => undefined, updateSession: () => undefined },
      ...{ pluckSession: () => undefined, refreshLists: async () => undefined },
      newThumbnail: async () => undefined,
      ...{ changedMedia: NEVER, changedPlans: NEVER, removedPlans: NEVER },
      fireAutoLogin: async () => undefined,
      ...{ getSportDefByName: () => undefined },
      buildImageUrl: () => '',
      during: (work: () => Promise<unknown>) => work(),
      duringUnlessLeft: (work: () => Promise<unknown>) => work(),
    };
    const parent = TestBed.inject(EnvironmentInjector);
    const shared = [ApplicationRef, EffectScheduler].map((token) => ({
      provide: token,
      useFactory: () => parent.get(token as Type<unknown>),
    }));
    return createEnvironmentInjector(
      [
        // Each page creates its own services.
        { provide: INJECTOR_SCOPE, useValue: 'root' },
        ...shared,
        { provide: ApiService, useValue: api },
        { provide: UserAccountService, useValue: account },
        { provide: StorageService, useValue: storage },
        { provide: SETTINGS, useValue: defaultSettings('http://localhost') },
        { provide: AlertService, useValue: { ...useless, open: this.answer } },
        { provide: PlannerModalService, useValue: { open: this.openEditor } },
        {
          provide: NewPlanService,
          useValue: {
            begin: async () => ({
              ...{ sessionEntityId: -1, template: 'simpleKVPortrait', sessionType: 2010 },
              title: 'Training',
              // Makes plans with the same title distinguishable.
              purpose: world.word('plan'),
            }),
          },
        },
        {
          provide: PlanRecordService,
          useValue: {
            find: async (id: number) =>
              this.line === 'dead' && !world.isCalm
                ? undefined
                : structuredClone(server.own().find((one) => one.sessionEntityId === id) ?? 'gone'),
          },
        },
        ...[
          ...[FabService, FeedbackService, FoldersService, HttpQueueService],
          ...[LoadingOverlayService, NoticeService, OverlayService, RightBarService],
          ...[SavedPlanService, SportDefinitionsService, ThumbnailService, ToastService],
          ...[TrendingService, UserActionService, PhoneViewerService],
        ].map((provide) => ({ provide, useValue: useless })),
        {
          provide: DiagramSourcesService,
          useValue: { choose: async () => 'drills', goTo: async () => undefined },
        },
      ],
      parent,
    );
  }

  /** Answers the app's questions at random. Words discarded this way needn't be on the server. */
  private readonly answer = async ({ header, buttons }: { header: string; buttons: Button[] }) => {
    const { world } = this;
    // Never discard a plan from an earlier visit: the question shows only its title, not its words.
    const isKept = ({ role }: Button) => header !== 'Unsaved Plan' || role !== 'discard';
    const { role } = world.isCalm ? buttons.at(-1)! : world.pick(buttons.filter(isKept));
    if (role === 'discard') {
      const minimised = this.get(PlannerUtilService).minimisedSubject.value;
      const plan = header === 'Save changes?' ? this.get(PlanDocument).plan : minimised;
      for (const word of wordsIn(plan)) if (!world.saved.has(word)) world.wanted.delete(word);
    }
    return { role, data: role === 'ok' ? { title: 'Training' } : undefined };
  };

  private readonly openEditor = (
    openPlan: OpenPlan,
    _staff: boolean,
    parent: PlannerParent,
  ): Promise<PlanEnd> =>
    new Promise((resolve) => {
      const close = (end?: PlanEnd) => {
        this.editor = undefined;
        injector.destroy();
        resolve(end ?? openPlan.end);
      };
      const host = {
        closest: () => ({ dismiss: async (end?: PlanEnd) => close(end) }),
        matches: () => false,
      };
      const injector = createEnvironmentInjector(
        [
          ...[AddRow, DuplicatePlan, EditMode, InsertDiagram, KeepPlan, LeavePlan],
          ...[LongRow, PlanDocument, RefreshPlan, SavePlan],
          { provide: ElementRef, useValue: { nativeElement: host } },
          { provide: NextItem, useValue: { goTo: () => undefined } },
        ],
        this.page,
      );
      this.editor = { injector, close };
      const isEditing = openPlan.isEditing();
      openPlan.isEditing.set(false);
      if (openPlan.plan.sessionEntityId === -1 && !openPlan.plan.sections)
        openPlan.plan = Object.assign(new SessionEntityBean(), openPlan.plan);
      const planDocument = injector.get(PlanDocument);
      planDocument.parent = parent;
      planDocument.open(openPlan);
      injector.get(KeepPlan);
      if (isEditing) void injector.get(EditMode).startEdit();
    });

  // --- The coach's actions ---------------------------------------------------------------------

  get isEditorOpen(): boolean {
    return !!this.editor;
  }

  get isBusy(): boolean {
    return !!this.editor && this.get(SavePlan).isSaving();
  }

  private clipboard(): SessionEntityBean | undefined {
    let shown: SessionEntityBean | undefined;
    const keep = (record?: SessionEntityBean) => (shown = record);
    this.get(ClipboardService).getClipboard().subscribe(keep).unsubscribe();
    return shown;
  }

  pickDrill(): void {
    const pracTitle = this.world.word('drill');
    const practiceVariantId = 900_000 + Number(/\d+/.exec(pracTitle)![0]);
    void this.get(ClipboardService).addDrillToClipboard({ practiceVariantId, pracTitle });
  }

  takeOut(): void {
    const entry = this.world.pick(withoutDeleted(this.clipboard()?.sessionPractices));
    if (!entry) return;
    for (const word of wordsIn(entry)) {
      if (!this.world.saved.has(word)) this.world.wanted.delete(word);
    }
    void this.get(ClipboardService).deleteSP(entry);
  }

  async editClipboard(): Promise<void> {
    if (!(await this.get(ClipboardService).doSaveClipboard())) return;
    const { sessionEntityId = 0 } = this.clipboard() ?? {};
    if (sessionEntityId > 0) await this.get(PlannerUtilService).editFromClipboard(sessionEntityId);
  }

  async openPlan(): Promise<void> {
    const plan = this.world.pick(this.world.server.own().filter(({ template }) => template));
    if (plan) await this.get(PlannerUtilService).load(plan.sessionEntityId, true);
  }

  newPlan = () => this.get(PlannerUtilService).newPlan({}, false);
  restore = () => this.get(PlannerUtilService).restore();
  /** The user returns to the page. */
  wake = () => this.get(RefreshPlan).refresh();
  minimise = () => this.get(LeavePlan).minimise();
  close = () => this.get(LeavePlan).close();

  duplicate(): void {
    // With unsaved changes, the plan's menu offers only "Close".
    if (this.get(PlanDocument).hasChanges()) return;
    // A drill that is being looked for must not go into the copy.
    if (this.get(PlannerUtilService).insertTargetSubject.value) return;
    this.get(EditMode).stopEdit();
    void this.get(DuplicatePlan).duplicate();
    this.get(PlanDocument).apply({ field: 'purpose', value: this.world.word('plan') });
  }

  /**
   * Adds a practice: an empty one, one with its own title, or one with notes, whose title and drill
   * others may have, too.
   */
  write(): void {
    const planDocument = this.get(PlanDocument);
    if (!planDocument.isEditing()) return;
    const { plan } = planDocument;
    const { world } = this;
    const index = Math.floor(world.random() * withoutDeleted(plan.sections).length);
    const section = withoutDeleted(plan.sections)[index];
    const row = addRow(section, 1);
    const last = withoutDeleted(section.practices).length - 1;
    const position = world.pick([0, last]);
    const rows = { list: section.practices!, parent: section };
    moveRecord(rows, listIndex(rows.list, last), rows, position);
    const kind = world.pick(['empty', 'titled', 'with notes']);
    if (kind === 'titled') row.title = world.word('text');
    if (kind === 'with notes') {
      const [note] = row.columns![0].notes!;
      note.notes = world.word('text');
      row.title = world.pick(['', 'Warm-up']);
      if (world.random() < 0.3) row.duration = world.word('text');
      if (world.random() < 0.5) addDiagram(note, { practiceVariant: COMMON_DRILL });
    }
    const path = `sections[${index}].practices[${position}]`;
    planDocument.apply({ field: `${path}.title`, modified: path, value: row.title });
  }

  /** Writes notes into a saved practice that has none. */
  writeNotes(): void {
    const planDocument = this.get(PlanDocument);
    if (!planDocument.isEditing()) return;
    const positions = withoutDeleted(planDocument.plan.sections).flatMap(({ practices }, index) =>
      withoutDeleted(practices).map((row, position) => ({
        id: row.sectionPracticeId,
        path: `sections[${index}].practices[${position}]`,
        isEmpty: !row.columns?.[0]?.notes?.[0]?.notes,
      })),
    );
    // Each device has texts of its own, because only one version of the same text can stay.
    const { noted } = this.world;
    const block = this.world.pick(
      positions.filter(({ id, isEmpty }) => id > 0 && isEmpty && !noted.has(id)),
    );
    if (!block) return;
    noted.add(block.id);
    const { path } = block;
    planDocument.apply({
      field: `${path}.columns[0].notes[0].notes`,
      modified: path,
      value: this.world.word('text'),
    });
  }

  /** Minimises the editor to look for a drill. */
  async lookForDrill(): Promise<void> {
    const { plan } = this.get(PlanDocument);
    const positions = withoutDeleted(plan.sections).flatMap(({ practices }, sectionIndex) =>
      withoutDeleted(practices).map((row, practiceRowIndex) => ({
        row,
        sectionIndex,
        practiceRowIndex,
      })),
    );
    const { row, ...position } = this.world.pick(positions) ?? {};
    const [name] = wordsIn(row?.title);
    if (!name || !this.get(PlanDocument).isEditing()) return;
    const block = { colIndex: 0, targetColIndex: 0, noteIndex: 0 };
    const targets = this.get(PlannerUtilService).insertTargetSubject;
    const former = targets.value;
    await this.get(InsertDiagram).choose({ ...position, ...block });
    // If the plan could not be saved, the plan still waits for the earlier drill.
    if (targets.value !== former) this.lookingFor = name;
  }

  get isLookingForDrill(): boolean {
    const { insertTargetSubject, minimisedSubject } = this.get(PlannerUtilService);
    return !!insertTargetSubject.value && !!minimisedSubject.value;
  }

  /** Picks a drill; the editor opens again and inserts it. */
  addDrill(): void {
    const practiceName = this.world.word('drill');
    const practiceVariantId = 900_000 + Number(/\d+/.exec(practiceName)![0]);
    this.world.added.set(practiceName, this.lookingFor);
    this.get(PlannerUtilService).doInsert({
      practiceVariantId,
      practice: { practiceDetail: { practiceName } },
    } as never);
  }

  async save(): Promise<void> {
    const planDocument = this.get(PlanDocument);
    const { saved } = this.world;
    if (!(await this.get(SavePlan).save())) return;
    for (const word of shownIn(planDocument.plan)) saved.add(word);
  }
}

interface Button {
  role: string;
}

const pass = async (ms: number) => {
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(ms);
  TestBed.tick();
};

async function done(work: Promise<unknown> | void): Promise<void> {
  let isDone = false;
  void Promise.resolve(work).finally(() => (isDone = true));
  for (let waits = 0; waits < 200 && !isDone; waits++) await pass(500);
}

const IN_EDITOR = [
  ...(['write', 'write', 'writeNotes', 'save', 'save', 'lookForDrill'] as const),
  ...(['minimise', 'close', 'duplicate', 'wake'] as const),
];
const OUTSIDE = ['newPlan', 'openPlan', 'editClipboard', 'editClipboard', 'restore'] as const;
const ALWAYS = ['pickDrill', 'takeOut', 'start'] as const;

const WHEN_TOGETHER = [
  ...(['write', 'write', 'writeNotes', 'save', 'save', 'lookForDrill', 'wake'] as const),
];

/** Opens the same plan on both devices. */
async function openTogether([first, second]: Device[]): Promise<void> {
  void first.newPlan();
  await pass(1000);
  first.write();
  first.write();
  await done(first.save());
  void second.openPlan();
  await pass(1000);
}

/** Begins a plan from the same clipboard on both devices. */
async function openClipboardTogether([first, second]: Device[]): Promise<void> {
  first.pickDrill();
  first.pickDrill();
  await pass(8000);
  second.start();
  await pass(1000);
  for (const device of [first, second]) {
    void device.editClipboard();
    await pass(8000);
  }
}

async function play(round: number): Promise<void> {
  localStorage.clear();
  const world = new World(chance(round));
  const devices = [new Device(world, 1), new Device(world, 2)];
  const steps: string[] = [];
  const check = () => {
    const wrong = [...world.missing(world.saved), ...world.misplaced()];
    expect(wrong, `round ${round}: ${steps.join(', ')}`).toEqual([]);
  };
  await pass(1000);
  // In two of three rounds, both devices edit the same plan.
  const isTogether = round % 3 > 0;
  if (isTogether) await (round % 3 > 1 ? openClipboardTogether : openTogether)(devices);
  for (let step = 0; step < 25; step++) {
    const index = world.random() < 0.7 ? 0 : 1;
    const device = devices[index];
    if (device.isBusy) continue;
    const name =
      world.random() < 0.25 && !isTogether
        ? world.pick(ALWAYS)
        : device.isLookingForDrill && world.random() < 0.7
          ? 'addDrill'
          : device.isEditorOpen
            ? world.pick(isTogether ? WHEN_TOGETHER : IN_EDITOR)
            : world.pick(isTogether ? (['openPlan', 'restore'] as const) : OUTSIDE);
    device.line = world.pick(['good', 'good', 'late', 'cut', 'dead']);
    steps.push(`${index} ${name} (${device.line})`);
    void device[name]();
    await pass(world.random() < 0.5 ? 300 : 8000);
    check();
  }
  world.isCalm = true;
  for (const device of devices) {
    for (let turn = 0; turn < 6 && world.missing(world.wanted).length; turn++) {
      while (device.isBusy) await pass(1000);
      if (device.isEditorOpen) {
        await done(device.save());
        // The editor may have closed during the save, to look for a drill.
        if (device.isEditorOpen) device.close();
        await pass(8000);
      }
      device.start();
      await pass(60_000);
      void device.restore();
      await pass(1000);
    }
  }
  await pass(60_000);
  check();
  expect(world.missing(world.wanted), `round ${round}: ${steps.join(', ')}`).toEqual([]);
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const rounds = ONLY ? [Number(ONLY)] : Array.from({ length: ROUNDS }, (_, index) => index);

it('keeps every word while two devices edit, reload and lose requests at random', async () => {
  for (const round of rounds) await play(round);
}, 600_000);
