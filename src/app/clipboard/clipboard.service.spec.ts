import { TestBed } from '@angular/core/testing';
import {
  BehaviorSubject,
  defer,
  delay,
  NEVER,
  type Observable,
  of,
  Subject,
  throwError,
} from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import type { AccountProfile, UserAccount, UserDetails } from '../account/user-details';
import { ApiService } from '../core/api.service';
import { queryOf, type Values } from '../core/http/query';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { StorageService } from '../core/storage.service';
import { ToastService } from '../core/toast.service';
import { TrendingService } from '../core/trending.service';
import { FoldersService } from '../folders/folders.service';
import type { FolderMedia, FolderPlan } from '../folders/session-folder';
import type { IClipboardSession, SessionPracticeBean } from '../plan/session-plan';
import { SavedPlanService } from '../planner/saved-plan.service';
import { ClipboardService } from './clipboard.service';

/** Stores clipboards like the main server, with a delay, and with failures on request. */
class PlanServer {
  readonly plans = new Map<number, SessionPracticeBean[]>();
  readonly titlesOf = new Map<number, string>();
  readonly saves: IClipboardSession[] = [];
  /** How the next save fails. With "answer lost", the server stores it nevertheless. */
  trouble: 'refused' | 'answer lost' | 'offline' | undefined;
  isInReach = true;
  cleared = 0;
  private lastId = 100;

  open(id: number): string {
    const entries = this.plans.get(id);
    return entries ? this.reply(id) : 'planner error';
  }

  save(body: string): string {
    const { trouble } = this;
    this.trouble = undefined;
    if (trouble === 'offline') throw 0;
    if (trouble === 'refused') return 'planner error';
    const sent = JSON.parse(new URLSearchParams(body).get('planner') ?? '') as IClipboardSession;
    this.saves.push(sent);
    const id = sent.sessionEntityId > 0 ? sent.sessionEntityId : ++this.lastId;
    const before = this.plans.get(id) ?? [];
    const known = new Set(sent.sessionPractices.map((entry) => entry.sessionPracticeId));
    const others = before.filter((entry) => !known.has(entry.sessionPracticeId));
    const kept = sent.sessionPractices
      .filter((entry) => !entry.deleted)
      .sort((a, b) => a.orderIndex - b.orderIndex)
      .map((entry) => {
        const own = entry.sessionPracticeId;
        return { ...entry, modified: false, sessionPracticeId: own > 0 ? own : ++this.lastId };
      });
    this.plans.set(id, [...kept, ...others]);
    this.titlesOf.set(id, sent.title);
    this.name(id);
    if (trouble === 'answer lost') throw 0;
    return this.reply(id);
  }

  /** Sets the id of the user's clipboard, or of the pupil's in a shared account. */
  name(id: number): void {
    if (account.userProfile) account.userProfile.clipboardId = id;
    else account.user.clipboardId = String(id);
  }

  clear(): string {
    this.cleared++;
    this.name(0);
    return '';
  }

  titles(id = Number((account.userProfile ?? account.user).clipboardId)): (string | undefined)[] {
    return (this.plans.get(id) ?? []).map((entry) => titleOf(entry));
  }

  private reply(id: number): string {
    const sessionPractices = this.plans.get(id);
    const title = this.titlesOf.get(id) ?? '';
    const plan = { sessionEntityId: id, authorId: 41, template: '', title, sessionPractices };
    return JSON.stringify(plan);
  }
}

const titleOf = ({ practiceVariant }: SessionPracticeBean) =>
  practiceVariant?.practice.practiceDetail.practiceName;
const drill = (practiceVariantId: number) => ({
  practiceVariantId,
  pracTitle: `D${practiceVariantId}`,
});

const stored = (practiceVariantId: number) =>
  ({
    sessionPracticeId: 50 + practiceVariantId,
    practiceVariant: {
      practiceVariantId,
      practice: { practiceDetail: { practiceName: `D${practiceVariantId}` } },
    },
  }) as SessionPracticeBean;

let account: { user: UserAccount; userProfile?: AccountProfile };
let users: BehaviorSubject<UserDetails>;
let server: PlanServer;
let clipboard: ClipboardService;
let record: IClipboardSession | undefined;
let signingOut: Subject<(work: Promise<unknown>) => void>;
/** Ids of the plans that were refreshed in the lists. */
let filed: number[];
const folders = {
  changedMedia: new Subject<FolderMedia>(),
  changedPlans: new Subject<FolderPlan>(),
  removedPlans: new Subject<FolderPlan>(),
  updateSession: vi.fn(),
  pluckSession: vi.fn(),
};
/** The device's store, which survives a restart. */
let items: Map<string, unknown>;

beforeEach(() => {
  vi.useFakeTimers();
  items = new Map();
  account = { user: { userAccountId: 41, userName: 'coach', clipboardId: '0', psfId: 7 } };
  server = new PlanServer();
  start();
});
afterEach(() => vi.useRealTimers());

/** Starts the app on this device, signed out. */
function start(): void {
  TestBed.resetTestingModule();
  vi.clearAllTimers();
  users = new BehaviorSubject<UserDetails>({});
  signingOut = new Subject();
  record = undefined;
  filed = [];
  const answer = <T>(work: () => T): Observable<T> =>
    defer(() => {
      try {
        if (!server.isInReach) throw 0;
        return of(work()).pipe(delay(1000));
      } catch (status) {
        return throwError(() => status);
      }
    });
  const api = {
    getKvText: (path: string, { seId }: Values = {}) =>
      answer(() => {
        if (path.includes('ClearClipboard')) return server.clear();
        return path.includes('properties') ? JSON.stringify(account) : server.open(Number(seId));
      }),
    postKvText: (_path: string, _query: Values, { body }: { body: Values }) =>
      answer(() => server.save(queryOf(body))),
  };
  const userAccount = {
    loggedInUser: users,
    signingOut,
    currentUser: () => users.value,
    setUserClipId: (id: number) => {
      const user = users.value.user;
      if (user) user.clipboardId = String(id);
      users.next(users.value);
    },
  };
  const storage = {
    updateItem: async (key: string, change: (old: unknown) => unknown) => {
      items.set(key, structuredClone(change(structuredClone(items.get(key)))));
      return structuredClone(items.get(key));
    },
    removeItem: async (key: string) => void items.delete(key),
    isBack: NEVER,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: api },
      { provide: UserAccountService, useValue: userAccount },
      { provide: SportDefinitionsService, useValue: { getSportDefByName: () => undefined } },
      { provide: ToastService, useValue: { presentToast: vi.fn() } },
      { provide: TrendingService, useValue: { record: vi.fn() } },
      { provide: StorageService, useValue: storage },
      { provide: FoldersService, useValue: folders },
      {
        provide: SavedPlanService,
        useValue: { refreshLists: async (id: number) => void filed.push(id) },
      },
    ],
  });
  clipboard = TestBed.inject(ClipboardService);
  clipboard.getClipboard().subscribe((value) => (record = value));
}

const signIn = () => users.next(structuredClone(account));
const shown = () => record?.sessionPractices.filter(({ deleted }) => !deleted).map(titleOf);
const settle = () => vi.advanceTimersByTimeAsync(60_000);
const soon = () => vi.advanceTimersByTimeAsync(600);

it('fills a new clipboard with its first drill and saves it once', async () => {
  signIn();
  void clipboard.addDrillToClipboard({ ...drill(1), sportCodeId: 1001 });
  await settle();
  expect(record).toMatchObject({
    authorId: 41,
    sessionType: 1,
    sessionFolderId: 7,
    sportCodeId: 1001,
  });
  expect(server.saves).toHaveLength(1);
  expect(users.value.user?.clipboardId).toBe(String(record?.sessionEntityId));
});

it.each([
  { typed: undefined, title: 'Clipboard 30/12' },
  { typed: 'Cup final', title: 'Cup final' },
])(
  'puts the next drill after an emptied clipboard into a new one, with the title “$title”',
  async ({ typed, title }) => {
    vi.setSystemTime(new Date(2026, 11, 16, 18));
    signIn();
    void clipboard.addDrillToClipboard({ ...drill(1), sportCodeId: 1001 });
    await settle();
    if (typed) clipboard.rename(typed);
    const mailed = record!.sessionEntityId;
    void clipboard.deleteSP(record!.sessionPractices[0]);
    await settle();
    vi.setSystemTime(new Date(2026, 11, 30, 18));
    void clipboard.addDrillToClipboard({ ...drill(2), sportCodeId: 1002 });
    await settle();
    const renewed = { title, date: '30/12/2026', sportCodeId: 1002 };
    expect(server.saves.at(-1)).toMatchObject(renewed);
    expect(record).toMatchObject(renewed);
    expect([shown(), server.titles(), server.titles(mailed)]).toEqual([['D2'], ['D2'], []]);
  },
);

it("the clipboard appears in the user's folder, and follows changes made there", async () => {
  signIn();
  // Folders recognise the clipboard by its id in the account.
  let known: unknown;
  folders.updateSession.mockImplementation(() => (known = users.value.user?.clipboardId));
  void clipboard.addDrillToClipboard(drill(1));
  await settle();
  const { sessionEntityId } = record!;
  expect(known).toBe(String(sessionEntityId));
  expect(folders.updateSession).toHaveBeenLastCalledWith(
    expect.objectContaining({ sessionEntityId }),
  );
  server.titlesOf.set(sessionEntityId, 'Friday');
  folders.changedPlans.next({ sessionEntityId, title: 'Friday' });
  await settle();
  expect(record?.title).toBe('Friday');
  server.plans.delete(sessionEntityId);
  server.name(0);
  folders.removedPlans.next({ sessionEntityId });
  await settle();
  expect([shown(), server.plans.size]).toEqual([[], 0]);
});

it('shows a drawing as the user has changed it since it was added', async () => {
  signIn();
  const drawing = { customPracticeId: 6, title: 'Press' } as CustomPracticeBean;
  void clipboard.addSketchToClipboard(drawing);
  await settle();
  const title = () => record?.sessionPractices[0].customPractice?.title;
  expect(title()).toBe('Press');
  const [entry] = server.plans.get(record!.sessionEntityId)!;
  entry.customPractice = { ...drawing, title: 'High press' };
  folders.changedMedia.next({ customPracticeId: 5 });
  await settle();
  expect(title()).toBe('Press');
  folders.changedMedia.next({ customPracticeId: 6 });
  await settle();
  expect(title()).toBe('High press');
});

describe('loses and duplicates no drill', () => {
  it('when drills are picked faster than the server saves', async () => {
    signIn();
    for (const id of [1, 2, 3]) {
      void clipboard.addDrillToClipboard(drill(id));
      await soon();
    }
    expect(shown()).toEqual(['D1', 'D2', 'D3']);
    await settle();
    expect(server.titles()).toEqual(['D1', 'D2', 'D3']);
    expect(server.plans.size).toBe(1);
  });

  it('when an entry is deleted while it is being saved', async () => {
    signIn();
    void clipboard.addDrillToClipboard(drill(1));
    void clipboard.addDrillToClipboard(drill(2));
    await soon();
    void clipboard.deleteSP(record!.sessionPractices[0]);
    await settle();
    expect([shown(), server.titles()]).toEqual([['D2'], ['D2']]);
  });

  it.each(['refused', 'answer lost', 'offline'] as const)('when a save is %s', async (trouble) => {
    signIn();
    server.trouble = trouble;
    void clipboard.addDrillToClipboard(drill(1));
    await vi.advanceTimersByTimeAsync(5000);
    void clipboard.addDrillToClipboard(drill(2));
    await settle();
    expect([shown(), server.titles()]).toEqual([
      ['D1', 'D2'],
      ['D1', 'D2'],
    ]);
    expect(server.plans.size).toBe(1);
  });

  it('when another device adds a drill, too', async () => {
    signIn();
    void clipboard.addDrillToClipboard(drill(1));
    await settle();
    const id = record!.sessionEntityId;
    const theirs = structuredClone(server.plans.get(id)![0]);
    theirs.practiceVariant!.practiceVariantId = 9;
    theirs.practiceVariant!.practice.practiceDetail.practiceName = 'D9';
    server.plans.get(id)!.push({ ...theirs, sessionPracticeId: 999, row: 0.5 });
    void clipboard.addDrillToClipboard(drill(2));
    await settle();
    expect(shown()?.sort()).toEqual(['D1', 'D2', 'D9']);
    expect(server.titles().sort()).toEqual(['D1', 'D2', 'D9']);
  });

  it('when another device adds a drill to an emptied clipboard, too', async () => {
    signIn();
    void clipboard.addDrillToClipboard(drill(1));
    await settle();
    void clipboard.deleteSP(record!.sessionPractices[0]);
    await settle();
    server.plans.set(record!.sessionEntityId, [stored(9)]);
    void clipboard.addDrillToClipboard(drill(2));
    await settle();
    expect([shown(), server.titles()]).toEqual([
      ['D9', 'D2'],
      ['D9', 'D2'],
    ]);
  });

  it('when a drill is picked before the stored clipboard is loaded', async () => {
    server.plans.set(50, [stored(1)]);
    account.user.clipboardId = '50';
    signIn();
    void clipboard.addDrillToClipboard(drill(2));
    await settle();
    expect(shown()?.sort()).toEqual(['D1', 'D2']);
    expect([server.plans.size, server.titles(50).length]).toEqual([1, 2]);
  });

  it('when the user signs out and in again', async () => {
    signIn();
    void clipboard.addDrillToClipboard(drill(1));
    await settle();
    start();
    signIn();
    await settle();
    expect([shown(), server.cleared]).toEqual([['D1'], 0]);
  });
});

describe('keeps unsaved changes', () => {
  it('when the app restarts without a network', async () => {
    server.plans.set(50, [stored(1)]);
    account.user.clipboardId = '50';
    signIn();
    await settle();
    server.isInReach = false;
    void clipboard.addDrillToClipboard(drill(2));
    await settle();
    start();
    // The user record on the device may be older than the clipboard.
    server.plans.set(40, [stored(8)]);
    users.next({ user: { ...account.user, clipboardId: '40' } });
    await soon();
    expect(shown()).toEqual(['D1', 'D2']);
    server.isInReach = true;
    await settle();
    expect([shown(), server.titles(50)]).toEqual([
      ['D1', 'D2'],
      ['D1', 'D2'],
    ]);
  });

  it('and saves them when the user signs out', async () => {
    signIn();
    for (const id of [1, 2, 3]) {
      void clipboard.addDrillToClipboard(drill(id));
      await soon();
    }
    const lastWork: Promise<unknown>[] = [];
    signingOut.next((work) => lastWork.push(work));
    users.next({});
    const ended = Promise.all(lastWork);
    await settle();
    await ended;
    expect(server.titles()).toEqual(['D1', 'D2', 'D3']);
  });

  it("for the user's next sign-in if they could not be saved, and hides them from the next user", async () => {
    signIn();
    server.isInReach = false;
    void clipboard.addDrillToClipboard(drill(1));
    await soon();
    signingOut.next(() => undefined);
    users.next({});
    await settle();
    start();
    users.next({
      user: { userAccountId: 42, userName: 'colleague', clipboardId: '0' } as UserAccount,
    });
    await settle();
    expect(shown() ?? []).toEqual([]);
    start();
    server.isInReach = true;
    signIn();
    await settle();
    expect([shown(), server.titles()]).toEqual([['D1'], ['D1']]);
  });

  it('when the clipboard was cleared without a network', async () => {
    server.plans.set(50, [stored(1)]);
    account.user.clipboardId = '50';
    signIn();
    await settle();
    server.isInReach = false;
    clipboard.clear();
    await settle();
    start();
    signIn();
    await soon();
    server.isInReach = true;
    await settle();
    expect([shown() ?? [], server.cleared]).toEqual([[], 1]);
  });
});

describe('after changes on another device', () => {
  beforeEach(async () => {
    server.plans.set(50, [stored(1), stored(2), stored(3)]);
    server.titlesOf.set(50, 'Monday');
    account.user.clipboardId = '50';
    signIn();
    await settle();
  });

  it('shows their order, title and deletions', async () => {
    server.plans.set(50, [stored(3), stored(1)]);
    server.titlesOf.set(50, 'Thursday');
    void clipboard.addDrillToClipboard(drill(4));
    await settle();
    expect([record?.title, shown()]).toEqual(['Thursday', ['D3', 'D1', 'D4']]);
    expect([server.titlesOf.get(50), server.titles()]).toEqual(['Thursday', ['D3', 'D1', 'D4']]);
  });

  it.each([
    { now: 0, titles: ['D4'] },
    { now: 60, titles: ['D6', 'D4'] },
  ])(
    'adds a new drill to the clipboard that is current on the server now (id $now)',
    async ({ now, titles }) => {
      server.plans.set(60, [stored(6)]);
      server.name(now);
      void clipboard.addDrillToClipboard(drill(4));
      await settle();
      users.next(users.value);
      await settle();
      expect([shown(), server.titles()]).toEqual([titles, titles]);
      expect(server.titles(50)).toHaveLength(3);
    },
  );
});

it('a cleared clipboard stays empty, even if the user record is published again', async () => {
  signIn();
  void clipboard.addDrillToClipboard(drill(1));
  await settle();
  const id = record?.sessionEntityId;
  clipboard.clear();
  users.next(users.value);
  await settle();
  expect([shown(), server.cleared, filed]).toEqual([[], 1, [id]]);
  // Folders recognise the clipboard by this id and show a picture for every other plan.
  expect(users.value.user?.clipboardId).toBe('0');
  void clipboard.addDrillToClipboard(drill(2));
  await settle();
  expect(shown()).toEqual(['D2']);
  expect(server.plans.size).toBe(2);
});

it('puts a drill picked after clearing into a new clipboard, even while the old one is being saved', async () => {
  signIn();
  void clipboard.addDrillToClipboard(drill(1));
  await soon();
  clipboard.clear();
  void clipboard.addDrillToClipboard(drill(2));
  await settle();
  expect([shown(), server.titles()]).toEqual([['D2'], ['D2']]);
});

it.each([
  { now: '0', titles: [] },
  { now: '60', titles: ['D6'] },
])(
  'shows the clipboard that the server names ($now), not the one remembered on the device',
  async ({ now, titles }) => {
    server.plans.set(50, [stored(5)]).set(60, [stored(6)]);
    for (const wait of [0, 5000]) {
      account.user.clipboardId = '50';
      signIn();
      await vi.advanceTimersByTimeAsync(wait);
      account.user.clipboardId = now;
      signIn();
      await settle();
      expect(shown() ?? []).toEqual(titles);
      users.next({});
    }
  },
);

it('puts a drill into a new clipboard if the old one has become a plan', async () => {
  server.plans.set(50, []);
  vi.spyOn(server, 'open').mockReturnValue(
    '{"sessionEntityId": 50, "template": "simpleKVPortrait"}',
  );
  account.user.clipboardId = '50';
  signIn();
  void clipboard.addDrillToClipboard(drill(1));
  await settle();
  expect([shown(), server.titles(), server.cleared]).toEqual([['D1'], ['D1'], 1]);
  expect(record?.sessionEntityId).not.toBe(50);
});

it("shows the clipboard of a class's teacher at the next sign-in, and what changed meanwhile", async () => {
  account.user.isStudentUser = true;
  Object.assign(account, { voucherGroups: [{ voucherAdmin: true }] });
  signIn();
  void clipboard.addDrillToClipboard(drill(1));
  await settle();
  items.clear();
  start();
  signIn();
  await settle();
  expect(shown()).toEqual(['D1']);
  server.plans.set(record!.sessionEntityId, [stored(2)]);
  document.dispatchEvent(new Event('visibilitychange'));
  await settle();
  expect(shown()).toEqual(['D2']);
});

it('gives each pupil of a shared account a separate clipboard', async () => {
  account.user.isStudentUser = true;
  const logPupilIn = (userProfileId: number) => {
    account.userProfile = { userProfileId, clipboardId: 0 };
    signIn();
  };
  logPupilIn(5);
  server.trouble = 'answer lost';
  void clipboard.addDrillToClipboard({ ...drill(1), sportCodeId: 1001 });
  await settle();
  expect([shown(), server.titles(), server.plans.size]).toEqual([['D1'], ['D1'], 1]);
  expect(server.saves[0].userProfileId).toBe(5);
  start();
  logPupilIn(6);
  expect(shown() ?? []).toEqual([]);
});
