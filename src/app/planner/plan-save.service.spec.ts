/*
 * Runs the save service against the local server's code for plans and checks that changes survive
 * lost answers, failed requests and saves from other devices. Before each test, `startServer`
 * makes a new store, and the replaced services pass their requests to it. `line` decides how a
 * request ends, and `meanwhile` lets another device act during a save. Tests edit the plan of a
 * `Device`, save it while fake time passes, and compare the result with what the server then
 * returns.
 */
import { TestBed } from '@angular/core/testing';
import { defer, of, throwError } from 'rxjs';
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { defaultSettings, SETTINGS } from '../core/settings';
import { sleep } from '../core/timing';
import { ToastService } from '../core/toast.service';
import { sectionsOf } from '../plan/clipboard-plan';
import {
  addDiagram,
  addNote,
  addRow,
  addSection,
  deleteRecord,
  withoutDeleted,
  moveRecord,
} from '../plan/plan-edits';
import {
  type HeaderField,
  type SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
} from '../plan/session-plan';
import { PlanRecordService } from '../plans/plan-record.service';
import { type PlanDraft, PlanDraftsService } from './plan-drafts.service';
import { PlanSaveService } from './plan-save.service';

/** The local server's own code for plans, so that saving follows the same rules as in a browser. */
interface PlanServer {
  /**
   * Returns the stored plan as the app would open it. Undefined reaches the app as "planner
   * error".
   */
  save(sent: object): Record<string, unknown> | undefined;
  open(id: number): Record<string, unknown> | undefined;
  delete(id: number): void;
  /** Changes the title of a drawing, without changing the plans that show it. */
  renameDrawing(id: number, title: string): void;
  /**
   * The coach's plans, the last saved first.
   */
  own(): { id: number; title: string }[];
}

/**
 * "late": the save succeeds, but its answer is lost. "last": the same, and the network fails
 * afterwards. "cut": the save doesn't reach the server. "broken": the same, and the network fails
 * afterwards. "dead": no network. "no list": the recent plans can't be loaded. "no list, cut": both.
 */
type Line = 'good' | 'late' | 'last' | 'cut' | 'broken' | 'dead' | 'no list' | 'no list, cut';

let startServer: () => PlanServer;
let server: PlanServer;
/**
 * Requests can change it themselves: a save turns "broken" and "last" into "dead".
 */
let line: Line;
/**
 * Not reset between tests, so a test that reads it must set it to 0 first.
 */
let requests: number;
/** What another device does while a save gets lost. */
let meanwhile: () => void;
/**
 * Empty at the start of a test, so the signed-in user has no id that could match a plan's author.
 */
let user: { userAccountId?: number };

beforeAll(async () => {
  // The path is put together at run time from the working directory, so the tests must be started
  // in the folder that contains `local-server`.
  const load = (file: string) =>
    import(/* @vite-ignore */ `${process.cwd()}/local-server/${file}.ts`);
  // The names on the left must stay in the order of the files below.
  const [{ Store }, plans, { savePlan }, opened, { accounts }, { sketchById }] = await Promise.all(
    [
      'store',
      'planner/plan-store',
      'planner/save-plan',
      'planner/opened-plan',
      'samples/accounts',
      'sketches/sketch',
    ].map(load),
  );
  // Makes a new store at each call, so that plans from one test can't show up in the next.
  startServer = () => {
    const store = new Store();
    const [coach] = accounts(store);
    const person = { store, account: coach };
    // Passes undefined through, so that a plan that doesn't exist stays undefined and isn't
    // converted.
    const text = (plan: object | undefined) => plan && opened.asOpened(person, plan);
    // Counts up by one per save and ignores the fake clock, so later saves get higher times
    // however much time a test lets pass.
    let now = Date.now();
    return {
      save: (sent) => {
        const plan = savePlan(person, sent);
        // Otherwise two saves in the same millisecond would look alike.
        return plan && text(Object.assign(plan, { modifiedMillis: now++ }));
      },
      open: (id) => text(plans.planById(store, id)),
      delete: (id) => {
        const list = plans.plans(store);
        // The plan must exist: for an unknown id `indexOf` returns -1, and `splice` would then
        // remove the last plan of the list.
        list.splice(list.indexOf(plans.planById(store, id)), 1);
      },
      renameDrawing: (id, title) => Object.assign(sketchById(store, id), { title }),
      own: () =>
        plans
          .plans(store)
          .filter(({ ownerId }: { ownerId: number }) => ownerId === coach.user.userAccountId)
          .sort((a: never, b: never) => b['modifiedMillis'] - a['modifiedMillis'])
          .map((plan: object) => ({ ...plan, id: (plan as never)['sessionEntityId'] })),
    };
  };
});

beforeEach(() => {
  // Waits in the app now end only when a test moves the time forward, as `passTime` does. Promises
  // still run as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] });
  server = startServer();
  line = 'good';
  meanwhile = () => undefined;
  user = {};
  // Answers a request as `line` demands. `defer` runs this at each subscription, so a repeated
  // request is counted again and meets the state that the line has by then.
  const ask = (work: () => unknown, isSave = false) =>
    defer(() => {
      requests++;
      // Changed before the check below, so this save fails as well as the requests after it.
      if (isSave && line === 'broken') line = 'dead';
      // Runs before the plan is stored and even if this save is about to fail, so the other device
      // always gets in first.
      if (isSave) meanwhile();
      // Covers "cut" and "no list, cut". Requests other than saves still work with these, so the
      // app can look at the server after its save has failed.
      if (line === 'dead' || (line.endsWith('cut') && isSave)) return throwError(() => 0);
      const reply = work();
      // Must be worked out before the next line turns "last" into "dead"; otherwise the answer
      // would be delivered after all.
      const isLost = (line === 'late' || line === 'last') && isSave;
      if (isSave && line === 'last') line = 'dead';
      // By now the work is done, so a lost answer leaves the plan stored. That is the difference
      // from the failure above.
      return isLost ? throwError(() => 0) : of(JSON.stringify(reply ?? 'planner error'));
    });
  TestBed.configureTestingModule({
    providers: [
      {
        provide: ApiService,
        useValue: {
          getFullUrl: (path: string) => path,
          // The plan arrives as JSON text, so the server gets its own copy and later edits in a
          // test can't reach the store.
          postKvText: (_path: string, _query: object, { body }: { body: { planner: string } }) =>
            ask(() => server.save(JSON.parse(body.planner)), true),
          getKvText: (path: string, { seId }: { seId: number }) =>
            ask(() => {
              // Two kinds of request share this method: one opens a single plan, the other lists
              // the recent ones and has "SportsPlans" in its path.
              if (!path.includes('SportsPlans')) return server.open(seId);
              return line.startsWith('no list') ? undefined : server.own();
            }),
        },
      },
      {
        provide: PlanRecordService,
        useValue: {
          // Doesn't go through `ask`, so it counts its request itself. Only "dead" stops it; after
          // a "cut" save, plans can still be loaded.
          find: async (id: number) => {
            requests++;
            return line === 'dead' ? undefined : (server.open(id) ?? 'gone');
          },
        },
      },
      { provide: SETTINGS, useValue: defaultSettings },
      { provide: UserAccountService, useValue: { currentUser: () => ({ user }) } },
      ...[FeedbackService, LoadingOverlayService, ToastService].map((provide) => ({
        provide,
        useValue: { sendFeedback: () => undefined },
      })),
    ],
  });
});

afterEach(() => void vi.useRealTimers());

/**
 * Returns the plan's own rows and not copies, so tests edit a plan by assigning to them.
 */
const rowsOf = (plan: SessionEntityBean): SectionPracticeBean[] =>
  withoutDeleted(plan.sections).flatMap(({ practices }) => withoutDeleted(practices));

/**
 * A copy, so that edits stay on the device until they are saved.
 */
const open = (id: number) => structuredClone(server.open(id)) as unknown as SessionEntityBean;

/**
 * Moves the fake clock on by a second at a time until the work is over. Awaiting the work directly
 * would hang as soon as it waits for a timer.
 */
async function passTime<T>(work: Promise<T>): Promise<T> {
  let isOver = false;
  void work.finally(() => (isOver = true));
  while (!isOver) await vi.advanceTimersByTimeAsync(1000);
  return work;
}

/** A slow server completes an earlier save only while the app is trying the next one. */
const arriveLate = (sent?: SessionEntityBean) =>
  sleep(5000).then(() => server.save(JSON.parse(JSON.stringify(sent))));

/** A device with the plan open in its editor. */
class Device {
  /**
   * Replaced after each successful save, so rows picked earlier belong to the old plan and must be
   * looked up again.
   */
  plan: SessionEntityBean;
  /**
   * The devices of a test share this one service. What it knows about a save therefore has to
   * belong to the plan object it is given.
   */
  private readonly service = TestBed.inject(PlanSaveService);

  constructor(plan: SessionEntityBean) {
    this.plan = plan;
    // A new plan has no version on the server to start from, so `begin` has to wait until its
    // first save succeeds.
    if (plan.sessionEntityId > 0) this.service.begin(plan);
  }

  /**
   * Returns whether the plan was saved. Answers such as "gone" and "read only" count as failures
   * here; tests that need the word call the service directly. After a failure the device keeps the
   * same plan object, so the next save can build on what the service noted about it.
   */
  async save(over: Line = 'good'): Promise<boolean> {
    // Loading the plan before the save may work although the save fails.
    line = over;
    const saved = await passTime(this.service.save(this.plan));
    // "last" and "broken" leave the line dead, which would spoil the test's next requests.
    line = 'good';
    if (!saved || typeof saved === 'string') return false;
    this.plan = structuredClone(saved);
    // The copy is a new object that the service hasn't seen, so it must be announced again.
    this.service.begin(this.plan);
    return true;
  }
}

function newPlan(): SessionEntityBean {
  const plan = Object.assign(new SessionEntityBean(), { title: 'Monday', template: 'newFree' });
  // The second argument is the number of columns.
  addRow(addSection(plan), 1).title = 'first';
  addRow(plan.sections![0], 1).title = 'second';
  return plan;
}

/**
 * Both devices start from the same stored version, but each has its own copy of it.
 */
async function twoDevices(): Promise<[Device, Device]> {
  const first = new Device(newPlan());
  await first.save();
  return [first, new Device(open(first.plan.sessionEntityId))];
}

/**
 * Reads the titles from the server, so it shows what was stored and not what a device displays.
 */
const titles = (id: number) => rowsOf(open(id)).map(({ title }) => title);

it('stores a new plan and later changes only once, even if answers are lost', async () => {
  const device = new Device(newPlan());
  const before = server.own().length;
  expect(await device.save('last')).toBe(false);
  // The plan is already stored under an id that the device never received. The next save has to
  // find it and change it; storing it as new would raise the count by two.
  rowsOf(device.plan)[0].title = 'changed since';
  expect(await device.save()).toBe(true);
  expect(server.own()).toHaveLength(before + 1);
  const id = device.plan.sessionEntityId;
  expect(titles(id)).toEqual(['changed since', 'second']);

  addRow(device.plan.sections![0], 1).title = 'third';
  addRow(addSection(device.plan), 2).title = 'fourth';
  expect(await device.save('last')).toBe(false);
  expect(await device.save()).toBe(true);
  expect(titles(id)).toEqual(['changed since', 'second', 'third', 'fourth']);
  expect(rowsOf(open(id)).map(({ columns }) => columns?.length)).toEqual([1, 1, 1, 2]);
});

it('stores a new plan only once, even if the app closes before the answer arrives', async () => {
  const device = new Device(newPlan());
  const before = server.own().length;
  let left: PlanDraft | undefined;
  // Catches the draft that the service would have written to the device. It is copied at once,
  // because the plan may change afterwards; the last one caught is what a reload would find.
  vi.spyOn(TestBed.inject(PlanDraftsService), 'renew').mockImplementation((_plan, draft) => {
    left = structuredClone(draft);
  });
  await device.save('last');
  const plan = left!.plan;
  // Must get the same plan object that the new device saves below, because the service keeps its
  // knowledge by plan.
  TestBed.inject(PlanSaveService).resume(left!);
  plan.title = 'Monday, under 14';
  expect(await new Device(plan).save()).toBe(true);
  expect(server.own()).toHaveLength(before + 1);
  expect(server.own()[0].title).toBe('Monday, under 14');
});

it('after a reload, waits for a first save that the server is still processing', async () => {
  const before = server.own().length;
  let left: PlanDraft | undefined;
  vi.spyOn(TestBed.inject(PlanDraftsService), 'renew').mockImplementation((_plan, draft) => {
    left = structuredClone(draft);
  });
  await new Device(newPlan()).save('cut');
  const { plan, sent } = left!;
  TestBed.inject(PlanSaveService).resume(left!);
  rowsOf(plan)[0].title = 'changed since';
  // Not awaited, so that the old save arrives five seconds into the next one. If the app sent the
  // plan again before that, the server would end up with two plans.
  const late = arriveLate(sent);
  expect(await new Device(plan).save()).toBe(true);
  // Lets the late save arrive even if the device's own save took less than five seconds; otherwise
  // the checks could run too early.
  await passTime(late);
  expect(server.own()).toHaveLength(before + 1);
  expect(titles(server.own()[0].id)).toEqual(['changed since', 'second']);
});

it('repeats a save only when a slow server can no longer be processing the first one', async () => {
  const [device] = await twoDevices();
  addRow(device.plan.sections![0], 1).title = 'third';
  expect(await device.save('broken')).toBe(false);
  // Takes the version that was sent, because this is what a slow server would still be working on.
  const late = arriveLate(TestBed.inject(PlanSaveService).stateOf(device.plan).sent);
  expect(await device.save()).toBe(true);
  await passTime(late);
  expect(titles(device.plan.sessionEntityId)).toEqual(['first', 'second', 'third']);
});

it('stores a practice once if its save arrives only after one from another device', async () => {
  const [here, there] = await twoDevices();
  write(here, 'mine', '', '', '');
  write(there, 'theirs', '', '', '');
  meanwhile = () => {
    // Switched off first, so that the other device saves once and not again when this one repeats
    // its save.
    meanwhile = () => undefined;
    server.save(JSON.parse(JSON.stringify(there.plan)));
  };
  expect(await here.save('cut')).toBe(false);
  const late = arriveLate(TestBed.inject(PlanSaveService).stateOf(here.plan).sent);
  expect(await here.save()).toBe(true);
  await passTime(late);
  // Sorted, because the test is about each practice being there once and not about their order.
  expect(titles(here.plan.sessionEntityId).sort()).toEqual(['first', 'mine', 'second', 'theirs']);
});

it('gives up as soon as the server doesn’t answer, because each request may take 20 s', async () => {
  const [saved] = await twoDevices();
  // Covers a stored plan and a new one, since each has to stop at its first unanswered request.
  for (const device of [saved, new Device(newPlan())]) {
    requests = 0;
    expect(await device.save('dead')).toBe(false);
    expect(requests).toBe(1);
  }
});

it('saves a new plan even if the recent plans can’t be loaded', async () => {
  const device = new Device(newPlan());
  const before = server.own().length;
  expect(await device.save('no list')).toBe(true);
  expect(server.own()).toHaveLength(before + 1);
});

it.each<Line>(['cut', 'no list, cut'])(
  'after a failed first save (%s), does not mistake an older plan with the same content for the new one',
  async (how) => {
    // Another device saved it, so this one doesn't know its id.
    server.save(newPlan());
    const before = server.own().length;
    const device = new Device(newPlan());
    expect(await device.save(how)).toBe(false);
    // This edit tells the plans apart: the older one must keep "first", while the new one gets the
    // changed title.
    rowsOf(device.plan)[0].title = 'changed since';
    expect(await device.save()).toBe(true);
    expect(server.own()).toHaveLength(before + 1);
    expect(server.own().map(({ id }) => titles(id)[0])).toContain('first');
  },
);

/**
 * Expects a column with a note, which `addRow` has already created in a new row.
 */
const noteOf = (row: SectionPracticeBean) => row.columns![0].notes![0];
/** Adds a practice with a title, a duration, a heading and notes. */
function write({ plan }: Device, ...[title, duration, heading, notes]: string[]): void {
  const row = Object.assign(addRow(plan.sections![0], 1), { title, duration });
  Object.assign(noteOf(row), { heading, notes });
}
const NOTHING = ['', '', '', ''];

// `here` makes the change marked "mine". `there` lists the title, duration, heading and notes of
// the row that the other device adds; without it, that row is empty.
it.each<{ change: string; here: (device: Device) => void; there?: string[] }>([
  {
    change: 'notes in an old practice',
    here: ({ plan }) => (noteOf(rowsOf(plan)[0]).notes = 'mine'),
  },
  {
    change: 'a field of the header',
    here: ({ plan }) => (plan.headerFields = [{ value: 'mine' } as HeaderField]),
  },
  {
    change: 'notes in a practice without a title',
    here: (device) => write(device, '', '', '', 'mine'),
    there: ['', '', '', 'theirs'],
  },
  {
    change: 'the duration of a practice with the same title',
    here: (device) => write(device, 'Warm-up', 'mine', '', ''),
    there: ['Warm-up', '', '', ''],
  },
  {
    change: 'notes below the same title and heading',
    here: (device) => write(device, 'Warm-up', '', 'Coaching Points', 'mine'),
    there: ['Warm-up', '', 'Coaching Points', 'theirs'],
  },
])(
  'keeps $change if another device saves something similar after or during a failed save',
  async ({ here, there = NOTHING }) => {
    // The other device saves once after the failed save and once while it is under way.
    for (const isDuring of [false, true]) {
      const [first, second] = await twoDevices();
      // Sends the plan straight to the server, because it may run in the middle of the first
      // device's save, and `Device.save` would change the line for that one.
      const saveThere = () => {
        write(second, ...there);
        server.save(JSON.parse(JSON.stringify(second.plan)));
        meanwhile = () => undefined;
      };
      here(first);
      // Adds an empty row too. Where the other device also adds an empty one, the two new rows
      // have no text that tells them apart.
      write(first, ...NOTHING);
      if (isDuring) meanwhile = saveThere;
      expect(await first.save('cut')).toBe(false);
      if (!isDuring) saveThere();
      expect(await first.save()).toBe(true);
      const stored = JSON.stringify(open(first.plan.sessionEntityId));
      // The quotes make sure that the text is stored as a whole value and not as part of another
      // one.
      expect(stored).toContain('"mine"');
      if (there.includes('theirs')) expect(stored).toContain('"theirs"');
    }
  },
);

it('deletes a practice although the first save failed and another device has saved since', async () => {
  const [here, there] = await twoDevices();
  const [section] = here.plan.sections!;
  deleteRecord(section.practices!, section.practices![0], section);
  // Both devices add an empty row, so the rows' number and texts don't reveal which of them was
  // deleted.
  write(here, ...NOTHING);
  expect(await here.save('cut')).toBe(false);
  write(there, ...NOTHING);
  expect(await there.save()).toBe(true);
  expect(await here.save()).toBe(true);
  expect(titles(here.plan.sessionEntityId)).not.toContain('first');
});

it('deletes a practice although its drawing and another practice were changed elsewhere', async () => {
  const plan = newPlan();
  const customPractice = Object.assign(new CustomPracticeBean(), { customPracticeId: 600_001 });
  addDiagram(addNote(rowsOf(plan)[0], 0, ''), { customPractice });
  const here = new Device(plan);
  await here.save();
  const { sessionEntityId: id } = here.plan;
  const there = new Device(open(id));
  rowsOf(there.plan)[1].title = 'changed';
  await there.save();
  // Now the server shows the practice differently from what this device opened, although nobody
  // has edited the practice itself. This must not count as a change that brings the deleted row
  // back.
  server.renameDrawing(600_001, 'Changed, too');
  deleteRecord(here.plan.sections![0].practices!, rowsOf(here.plan)[0], undefined);
  await here.save();
  expect(titles(id)).toEqual(['changed']);
});

it('reports a plan as saved if only the answer was lost', async () => {
  const device = new Device(newPlan());
  // With "late" the plan is stored and later requests work, so the save must still succeed. With
  // "cut" at the end nothing was stored, and it must not.
  expect(await device.save('late')).toBe(true);
  rowsOf(device.plan)[0].title = 'changed since';
  expect(await device.save('late')).toBe(true);
  expect(titles(device.plan.sessionEntityId)).toEqual(['changed since', 'second']);
  expect(await device.save('cut')).toBe(false);
});

it('does not save while other people’s changes can’t be loaded, and reports a deleted plan', async () => {
  const [here, there] = await twoDevices();
  const id = here.plan.sessionEntityId;
  there.plan.title = 'Theirs';
  await there.save();
  rowsOf(here.plan)[0].title = 'mine';
  // The line is dead from the first request, so the device can't learn of the other title and must
  // leave the plan alone.
  expect(await here.save('dead')).toBe(false);
  expect(open(id).title).toBe('Theirs');
  expect(await here.save()).toBe(true);
  // The plan's title comes from the other device and the row's title from this one, so the save
  // has merged both.
  expect([open(id).title, titles(id)[0]]).toEqual(['Theirs', 'mine']);
  server.delete(id);
  // Calls the service directly, because `Device.save` would turn "gone" into false.
  expect(await TestBed.inject(PlanSaveService).save(here.plan)).toBe('gone');
});

it('saves for the plan’s owner, even if its record says that they may not edit it', async () => {
  const [device] = await twoDevices();
  const stored = server.open;
  // Requests look up `server.open` when they are made, so replacing it here affects them. The next
  // test gets a new server.
  server.open = (id) => ({ ...stored(id), canEdit: false });
  device.plan.title = 'Changed';
  expect(await TestBed.inject(PlanSaveService).save(device.plan)).toBe('read only');
  // From here on the signed-in user is the plan's author, which outweighs `canEdit`.
  user.userAccountId = device.plan.authorId;
  expect(await device.save()).toBe(true);
});

it('restores a row that was deleted on another device while the user wrote in it', async () => {
  const [here, there] = await twoDevices();
  const section = there.plan.sections![0];
  deleteRecord(section.practices!, section.practices![0], section);
  await there.save();
  // Writing in the row wins over deleting it elsewhere: the whole row returns with its title, not
  // just the new words.
  rowsOf(here.plan)[0].columns![0].notes![0].notes = 'Half an hour of words';
  expect(await here.save()).toBe(true);
  const [row] = rowsOf(open(here.plan.sessionEntityId));
  expect([row.title, row.columns![0].notes![0].notes]).toEqual(['first', 'Half an hour of words']);
});

const item = (customPracticeId: number) =>
  Object.assign(new SessionPracticeBean(), { customPractice: { customPracticeId } });

/**
 * Stores a plan whose drills lie directly in `sessionPractices`, without sections, and returns its
 * id.
 */
function newClipboard(...ids: number[]): number {
  const clipboard = Object.assign(new SessionEntityBean(), { title: 'Clipboard', sessionType: 1 });
  clipboard.sessionPractices = ids.map(item);
  return (server.save(clipboard) as { sessionEntityId: number }).sessionEntityId;
}

function asPlan(id: number): Device {
  const device = new Device(open(id));
  // Happens after the constructor has called `begin`, so the service first gets the clipboard
  // without these sections.
  device.plan.sections = sectionsOf(device.plan);
  return device;
}

/**
 * Titles of the local server's drawings 600_001 and 600_002.
 */
const [CORNER, PRESS] = ['Corner with two runners', 'Press from the front'];

it('adds drills that were put on the clipboard while it was open in the editor', async () => {
  const id = newClipboard(600_001);
  const device = asPlan(id);
  // Another copy of the clipboard, saved past the device, which therefore doesn't know of the
  // second drill.
  const added = open(id);
  added.sessionPractices.push(item(600_002));
  server.save(added);
  expect(await device.save()).toBe(true);
  expect(titles(id)).toEqual([CORNER, PRESS]);
});

it('merges into one plan when two devices turn the same clipboard into a plan', async () => {
  const id = newClipboard(600_001, 600_002, 600_003);
  const [here, there] = [asPlan(id), asPlan(id)];
  const remove = ({ plan }: Device, title: string) => {
    const [section] = plan.sections!;
    deleteRecord(
      section.practices!,
      rowsOf(plan).find((row) => row.title === title)!,
      section,
    );
  };
  remove(there, rowsOf(there.plan)[2].title!);
  // The rows are renumbered after the reversal, because their order is also recorded in
  // `orderIndex`.
  there.plan.sections![0].practices!.reverse().forEach((row, index) => (row.orderIndex = index));
  rowsOf(there.plan)[0].duration = '10 min';
  await there.save();
  rowsOf(here.plan)[0].title = 'Two corners';
  addRow(here.plan.sections![0], 1).title = 'Match';
  expect(await here.save()).toBe(true);
  // The order and the missing third row come from the other device, the new title and "Match" from
  // this one.
  expect(titles(id)).toEqual([PRESS, 'Match', 'Two corners']);
  const shown = ({ columns }: SectionPracticeBean) =>
    withoutDeleted(columns?.[0].notes?.[0].sessionPractices).map(
      ({ customPractice }) => customPractice?.title,
    );
  // Each drawing must have moved along with its row, and "Match" must not have received one.
  expect(rowsOf(open(id)).map(shown)).toEqual([[PRESS], [], [CORNER]]);
  expect(rowsOf(open(id))[0].duration).toBe('10 min');
});

it('keeps both practices if two devices add the same drill to plans from the same clipboard', async () => {
  const id = newClipboard(600_001);
  const devices = [asPlan(id), asPlan(id)];
  for (const [index, device] of devices.entries()) {
    write(device, `title ${index}`, '', '', `notes ${index}`);
    // Row 1 is the one just written, because the clipboard had a single drill. Both devices put
    // the same drill into it, so only title and notes tell their rows apart.
    noteOf(rowsOf(device.plan)[1]).sessionPractices = [item(600_002)];
    expect(await device.save()).toBe(true);
  }
  expect(titles(id)).toEqual([CORNER, 'title 1', 'title 0']);
});

it.each<Line>(['cut', 'broken', 'dead', 'late', 'last'])(
  'keeps a changed title if another device makes a plan of the clipboard after a first save (%s)',
  async (how) => {
    const id = newClipboard(600_001, 600_002);
    const [here, there] = [asPlan(id), asPlan(id)];
    rowsOf(here.plan)[0].title = 'Two corners';
    addRow(here.plan.sections![0], 1).title = 'Match';
    // The result isn't checked, because it depends on the kind of failure. What counts is that the
    // plan ends up the same in each case.
    await here.save(how);
    rowsOf(there.plan)[1].duration = '10 min';
    expect(await there.save()).toBe(true);
    expect(await here.save()).toBe(true);
    expect(titles(id)).toEqual(['Two corners', PRESS, 'Match']);
    expect(rowsOf(open(id))[1].duration).toBe('10 min');
  },
);

/** Returns a random generator that repeats its sequence for the same seed. */
function dice(seed: number) {
  let state = seed;
  const roll = () => {
    // Stays below 2^31, so `roll` returns at least 0 and less than 1. State 1 becomes
    // 1,103,527,590, which is about 0.51 and picks index 1 from a list of three.
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return state / 2_147_483_648;
  };
  // Returns undefined for an empty list, in spite of its type. The steps below check for that.
  return { pick: <T>(list: readonly T[]): T => list[Math.floor(roll() * list.length)] };
}

it.each(Array.from({ length: 20 }, (_, seed) => seed + 1))(
  'three devices edit a plan in 100 random steps without losing, duplicating or undoing changes (%i)',
  async (seed) => {
    // The seed is part of the test's name, so a failed run can be repeated exactly.
    const { pick } = dice(seed * 7919);
    const [first, second] = await twoDevices();
    const id = first.plan.sessionEntityId;
    const devices = [first, second, new Device(open(id))];
    /** Rows that were added and rows that were deleted, by their duration, which no step edits. */
    const [added, deleted] = [new Set<string>(), new Set<string>()];
    /** Texts that a device showed and then replaced. */
    const replaced = new Set<string>();
    /** Texts written before a save that failed: their order on the server is unknown. */
    const unsure = new Set<string>();
    // What each device has written since its last successful save.
    const written = new Map<Device, string[]>(devices.map((device) => [device, []]));
    let count = 0;

    // Each step makes one random change on one device. The shared counter gives new texts a number
    // that isn't used twice, so a text found later can be traced to one step.
    const steps: Record<string, (device: Device) => Promise<unknown> | void> = {
      add({ plan }) {
        const row = addRow(pick(withoutDeleted(plan.sections)), 1);
        Object.assign(row, { duration: `row ${++count}`, title: `title ${count}` });
        added.add(`row ${count}`);
      },
      section({ plan }) {
        if (withoutDeleted(plan.sections).length < 4) addSection(plan).title = `section ${++count}`;
      },
      write(device) {
        const row = pick(rowsOf(device.plan));
        if (!row) return;
        const [note] = withoutDeleted(row.columns?.[0]?.notes);
        const target = note && pick([true, false]) ? note : row;
        const name = target === row ? 'title' : 'notes';
        const text = (target as never)[name] as string;
        // The device has seen this text and replaced it, so no later merge may bring it back.
        if (text) replaced.add(text);
        Object.assign(target, { [name]: `text ${++count}`, modified: true });
        written.get(device)!.push(`text ${count}`);
      },
      block({ plan }) {
        const row = pick(rowsOf(plan));
        if (row) addNote(row, 0, '').notes = `text ${++count}`;
      },
      delete({ plan }) {
        const section = pick(withoutDeleted(plan.sections));
        const row = pick(withoutDeleted(section.practices));
        // Keeps at least two rows on the device, so that the other steps have something to work
        // on.
        if (!row || rowsOf(plan).length < 3) return;
        deleteRecord(section.practices!, row, section);
        // Rows without a duration share the mark "", so deleting one of them takes the others out
        // of the later checks as well.
        deleted.add(row.duration ?? '');
      },
      move({ plan }) {
        const [from, to] = [
          pick(withoutDeleted(plan.sections)),
          pick(withoutDeleted(plan.sections)),
        ];
        const row = pick(withoutDeleted(from.practices));
        if (!row) return;
        const [source, target] = [from, to].map((section) => ({
          list: (section.practices ??= []),
          parent: section,
        }));
        // The index is looked up in the full list, which may still contain deleted rows. The row
        // goes to the start or the end of the target, which may be its own section.
        moveRecord(source, source.list.indexOf(row), target, pick([0, target.list.length]));
      },
      async save(device) {
        // Succeeds without trouble in one of three picks. "late" and "last" store the plan but
        // lose the answer; "cut" and "dead" store nothing.
        const isSaved = await device.save(pick(['good', 'good', 'late', 'last', 'cut', 'dead']));
        if (isSaved) written.set(device, []);
        else for (const text of written.get(device)!) unsure.add(text);
      },
    };
    const names = ['add', 'write', 'write', 'block', 'delete', 'move', 'section', 'save', 'save'];
    // Waits for each step, so saves of two devices never overlap here.
    for (let step = 0; step < 100; step++) await steps[pick(names)](pick(devices));
    // All devices save, then save again to receive each other's changes.
    for (const device of [...devices, ...devices]) expect(await device.save()).toBe(true);

    const plan = open(id);
    const marks = rowsOf(plan).map(({ duration }) => duration ?? '');
    // A row may be absent only if some device deleted it.
    const missing = [...added].filter((mark) => !marks.includes(mark) && !deleted.has(mark));
    expect(missing, 'lost rows').toEqual([]);
    // Skip deleted rows: one that two devices wrote in may be restored twice.
    const sure = rowsOf(plan).filter(({ duration }) => !deleted.has(duration ?? ''));
    // Collects the numbered texts of the remaining rows. Section titles don't match the pattern.
    const words: string[] = JSON.stringify(sure).match(/(row|title|text) \d+/g) ?? [];
    expect(
      words.filter((one, at) => words.indexOf(one) !== at),
      'doubled',
    ).toEqual([]);
    expect(
      words.filter((one) => replaced.has(one) && !unsure.has(one)),
      'put back',
    ).toEqual([]);
    // After the second round of saves, each device must show as many rows as the server.
    for (const device of devices) expect(rowsOf(device.plan).length).toBe(marks.length);
  },
);
