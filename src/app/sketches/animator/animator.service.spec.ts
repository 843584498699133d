/*
 * Tests the animator service against a small imitation of the server and of the modal that holds
 * the editor. A test speaks as the editor by sending real message events to the window, then
 * checks the requests in "asked" and the answers in "posted". The imitated server keeps one
 * document and title, which saves overwrite and tests change to play another device. These
 * variables are set anew before each test, and the last editor is closed after it.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { from, map, of, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { AnalyticsService } from '../../core/analytics.service';
import { ApiService } from '../../core/api.service';
import { FeedbackService } from '../../core/diagnostics/feedback.service';
import { queryOf, type Values } from '../../core/http/query';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { defaultSettings, SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../../folders/folders.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { AnimatorService } from './animator.service';

/**
 * The origin has no slash at the end, unlike the configured address, because message events carry
 * origins in this form.
 */
const EDITOR = 'https://animator.test';
const HOCKEY = { sportName: 'Hockey', sportCodeId: 1001 };
/**
 * The space in the session checks that the service encodes it: the address must contain "A%20B".
 */
const coach = { user: { userAccountId: 7, userName: 'coach', psfId: 70 }, kvJSession: 'A B' };

let service: AnimatorService;
/** The folder that was opened last. */
const folder = { sessionFolderId: 99, authorId: 7 };
/**
 * One text for each request that the server answers: the end of the path, then the first query
 * parameter or the names of the form's fields.
 */
let asked: string[];
let posted: object[];
let addresses: string[];
/**
 * Ends the editor that was opened last, as if its modal had been dismissed. Opening another one
 * replaces this function.
 */
let close: (() => void) | undefined;
/** The replies to the three forms of a save. */
let saves: object[];
const alerts = { say: vi.fn(), confirm: vi.fn(), choose: vi.fn() };
const actions = { recordOnce: vi.fn() };
const updateMedia = vi.fn();
const leaveFor = vi.fn();
const duringUnlessLeft = vi.fn((work: () => Promise<unknown>) => work());
/** The document and title of the stored animation. */
let stored: string;
let title: string;
/** The server answers a save only when this resolves. */
let gate: Promise<void>;
const dismiss = vi.fn(async () => close?.());
/** Whether the server answers when an animation is opened. */
let isReadable: boolean;

beforeEach(async () => {
  [asked, posted, addresses] = [[], [], []];
  [stored, title] = ['A', 'Run'];
  // Used up in order, one for each form. A save that succeeds needs all three, and the last one
  // names the animation, so tests with several saves must refill the list.
  saves = [{ ok: 1 }, { ok: 2 }, { animatorId: 5 }];
  // This forgets the calls but keeps the implementations, so "dismiss" still closes the editor in
  // the next test.
  vi.clearAllMocks();
  alerts.choose.mockResolvedValue(`${EDITOR}/`);
  [isReadable, gate] = [true, Promise.resolve()];
  // A failed read is not recorded in "asked". Opening with the id -1 creates item 6, while any
  // other id gives animation 5. Paths without "Open" return an item in folder 70.
  const getKv = (path: string, query: Values) => {
    if (!isReadable) return throwError(() => 500);
    asked.push(`${path.split('/').pop()} ${queryOf(query).split('&')[0]}`);
    return of(
      path.includes('Open')
        ? { animatorId: query['animatorId'] === -1 ? 6 : 5, uaId: 7, data: stored, title }
        : { customPracticeId: query['cpId'], sessionFolderId: 70 },
    );
  };
  // The document and title are stored at once, but the reply waits for the gate. A test can thus
  // hold a save that has reached the server and is not confirmed yet. A form without these fields
  // leaves them unchanged.
  const postKvText = (_path: string, _query: Values, { body }: { body: FormData }) => {
    asked.push(`Save.do ${[...body.keys()].join()}`);
    if (body.has('data')) stored = String(body.get('data'));
    if (body.has('title')) title = String(body.get('title'));
    return from(gate).pipe(map(() => JSON.stringify(saves.shift())));
  };
  const create = ({ componentProps }: { componentProps: { src: string } }) => {
    addresses.push(componentProps.src);
    const dismissed = new Promise<void>((resolve) => (close = resolve));
    const contentWindow = {
      // Records a text only if it is addressed to the editor's exact origin, so an answer sent to
      // any other target is missing from "posted".
      postMessage: (text: string, origin: string) =>
        origin === EDITOR && posted.push(JSON.parse(text)),
    };
    return Promise.resolve({
      present: () => Promise.resolve(),
      onDidDismiss: () => dismissed,
      dismiss,
      // Stands for the search for the frame inside the modal; the service gets the imitated window
      // whatever it looks for.
      querySelector: () => ({ contentWindow }),
    });
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv, postKvText } },
      {
        provide: FoldersService,
        useValue: { updateMedia, getFolder: folder },
      },
      { provide: AlertService, useValue: alerts },
      { provide: ToastService, useValue: { presentToast: vi.fn() } },
      { provide: ModalController, useValue: { create } },
      { provide: LoadingOverlayService, useValue: { duringUnlessLeft } },
      { provide: BackNavigationService, useValue: { leaveFor } },
      { provide: UserActionService, useValue: actions },
      { provide: AnalyticsService, useValue: { logEvent: vi.fn() } },
      { provide: FeedbackService, useValue: { sendFeedback: vi.fn() } },
      {
        provide: SETTINGS,
        useValue: { ...defaultSettings('https://k.test'), animatorAddress: `${EDITOR}/` },
      },
    ],
  });
  service = TestBed.inject(AnimatorService);
});

// An editor left open would go on handling messages, which all tests send to the same window.
afterEach(() => close?.());

/**
 * The pause lets the chain of promises behind a message run on, so that tests can check the
 * results directly afterwards. An empty message has no action and serves just to wait.
 */
async function say(message: object, origin = EDITOR): Promise<void> {
  dispatchEvent(new MessageEvent('message', { origin, data: JSON.stringify(message) }));
  await new Promise((resolve) => setTimeout(resolve, 10));
}

/**
 * The data is in the editor's old escaping and is decoded to "[€]". The picture loses everything
 * up to "base64," and leaves "AAA".
 */
const drawing = {
  action: 'save',
  uaId: 7,
  title: 'Run',
  data: '%5B%u20AC%5D',
  svgData: '<svg/>',
  imageData: 'data:image/png;base64,AAA',
};
const READ = 'Open.do animatorId=5';
const NEW = 'Open.do animatorId=-1';
/**
 * The names follow the order in which saveForms builds its fields. Width and height are missing
 * because the drawing has none, and undefined fields are left out.
 */
const FORMS = [
  'Save.do animatorId,uaId,dec,title,data',
  'Save.do animatorId,uaId,dec,imageData',
  'Save.do svgData,animatorId,uaId,dec',
];

it('begins a new animation in the last folder that the user may add to', async () => {
  await service.newAnimator(HOCKEY as never, coach);
  expect(addresses[0]).toMatch(
    /^https:\/\/animator.test\/\?sport=Hockey&sportId=1001&uaId=7&animatorId=-1&folderId=99&privateContent=true&jsessionid=A%20B&dt=id\d+$/,
  );
  // The first folder belonged to the user, as author 7. Now the author is 8, and the new animation
  // goes to folder 70, the psfId of the coach.
  Object.assign(folder, { authorId: 8, live: true });
  await service.newAnimator(HOCKEY as never, coach);
  expect(addresses[1]).toContain('&folderId=70&');
  expect(actions.recordOnce).toHaveBeenCalledWith('hasUsedAnimator');
});

it('opens the editor only for sports with a pitch, except for staff', async () => {
  const tennis = { sportName: 'Tennis', sportCodeId: 1010 } as never;
  await service.newAnimator(tennis, coach);
  expect([addresses.length, alerts.say.mock.calls.length]).toEqual([0, 1]);
  await service.newAnimator(tennis, { user: { ...coach.user, adminAccess: true } });
  expect(addresses).toHaveLength(1);
});

// The first save is held at the gate while its editor closes and a second one opens. When the
// reply comes, the first call must resolve to true and the second, which saved nothing, to false.
it('counts a late save for the editor that it came from, not for the one that is open now', async () => {
  const edit = async () => {
    const isSaved = service.editAnimator(5, 'Hockey', 1001, coach, 70);
    await say({});
    return isSaved;
  };
  let answer = (): void => undefined;
  gate = new Promise((resolve) => (answer = resolve));
  const first = edit();
  await say({});
  await say({ ...drawing, animatorId: 5 });
  close?.();
  const second = edit();
  await say({});
  answer();
  expect(await first).toBe(true);
  close?.();
  expect(await second).toBe(false);
});

describe('once the editor is open', () => {
  beforeEach(() => service.newAnimator(HOCKEY as never, coach));

  // Only a positive number counts as a stored id, so -1 and the text "5" first create an item.
  // Animation 5 is saved without a read before it, because it was not opened here and no version
  // is known to compare.
  it.each([
    ['a stored animation', 5, FORMS],
    ['a new animation', -1, [NEW, ...FORMS]],
    ['an animation whose id is a text', '5', [NEW, ...FORMS]],
    ["an animation with part of another program's name in its title", 5, FORMS, 'Polarkreis'],
  ])('saves %s', async (_, animatorId, steps, title = 'Run') => {
    await say({ ...drawing, animatorId, title });
    expect(asked).toEqual(steps);
    expect(posted).toEqual([{ animatorId: 5, action: 'save-complete' }]);
  });

  it('reuses the item of a failed save at the next try, and creates another one for the next animation', async () => {
    // Without the third reply the save fails after its item has been created. The next try must
    // not create another (0 rows); once that has succeeded, the following animation needs its own
    // (1 row).
    saves.pop();
    await say({ ...drawing, animatorId: -1 });
    expect([posted, alerts.say.mock.calls.length]).toEqual([[], 1]);
    const asks = () => asked.splice(0).filter((one) => one.startsWith(NEW));
    expect(asks()).toHaveLength(1);
    for (const rows of [0, 1]) {
      saves = [{ ok: 1 }, { ok: 2 }, { animatorId: 5 }];
      await say({ ...drawing, animatorId: -1 });
      expect(asks()).toHaveLength(rows);
    }
  });

  it.each([
    ['replaces it', 'Replace the other one', FORMS, 0],
    [
      'saves another one, and shows that in its folder',
      'Save as a new animation',
      [NEW, ...FORMS],
      1,
    ],
    ['sends nothing if the user cancels', undefined, [], 0],
  ])(
    'asks only if another device has changed the animation, and then %s',
    async (_, answer, steps, shown) => {
      const save = async (data: string) => {
        saves = [{ ok: 1 }, { ok: 2 }, { animatorId: 5 }];
        await say({ ...drawing, animatorId: 5, data });
        return asked.splice(0);
      };
      void service.editAnimator(5, 'Hockey', 1001, coach, 70);
      await say({});
      // Opening makes "A" the known version. Without this step, the first save would not compare
      // anything with the server.
      await say({ action: 'open', animatorId: 5 });
      asked = [];
      // Answers with the value behind the button of that text. With no such button the result is
      // undefined, as when the user cancels.
      alerts.choose
        .mockClear()
        .mockImplementation(
          async (_question: string, choices: [string, unknown][]) =>
            choices.find(([text]) => text === answer)?.[1],
        );
      // Each save reads the server first, finds the version last opened or sent from here ("A",
      // then "B"), and goes on without a question.
      for (const data of ['B', 'C']) expect(await save(data)).toEqual([READ, ...FORMS]);
      expect(alerts.choose).not.toHaveBeenCalled();
      stored = 'from another device';
      expect(await save('D')).toEqual([READ, ...steps]);
      expect(alerts.choose).toHaveBeenCalledOnce();
      await say({ action: 'close' });
      // Only the copy leads to a folder: 70 comes from the item's reply, and 6 is the id of the
      // new item. For 0 the expected list is empty, so no navigation may happen.
      expect(leaveFor.mock.calls).toEqual(Array(shown).fill(['/app/folders/70/6', 'forward']));
    },
  );

  it('stays where the user is if they leave while the finished animation loads', async () => {
    void service.editAnimator(5, 'Hockey', 1001, coach, 70);
    await say({});
    updateMedia.mockClear();
    // The work still runs to its end, but the result says that the user has left meanwhile.
    duringUnlessLeft.mockImplementationOnce((work) => work().then(() => 'left'));
    await say({ action: 'closeAndUpdate', animatorId: 5 });
    // Waits for the update first, as the check for no navigation could otherwise pass before the
    // work is done.
    await vi.waitFor(() => expect(updateMedia).toHaveBeenCalledOnce());
    expect(leaveFor).not.toHaveBeenCalled();
  });

  it('saves one version after the other, and closes only once that has succeeded', async () => {
    // Closes the gate for the saves that follow. The returned function opens it and waits until
    // they have gone on.
    const hold = () => {
      let release = (): void => undefined;
      gate = new Promise((resolve) => (release = resolve));
      return async () => {
        release();
        await say({});
      };
    };
    let release = hold();
    saves = [{ ok: 1 }, { ok: 2 }, { animatorId: 6 }, { ok: 1 }, { ok: 2 }, { animatorId: 6 }];
    for (const data of ['B', 'C']) await say({ ...drawing, animatorId: -1, data });
    // "C" must wait while the first form of "B" is held. After the release it uses the item
    // created for "B", hence a single creation and "C" as the stored document.
    expect(asked).toEqual([NEW, FORMS[0]]);
    await release();
    expect([asked.filter((one) => one === NEW).length, stored]).toEqual([1, 'C']);

    dismiss.mockClear();
    release = hold();
    // With no replies left, the save of "D" fails. The close that waited for it must be dropped to
    // keep the drawing; the second one has no save to wait for and succeeds.
    saves = [];
    await say({ ...drawing, animatorId: 6, data: 'D' });
    await say({ action: 'close' });
    await release();
    expect(dismiss).not.toHaveBeenCalled();
    await say({ action: 'close' });
    expect(dismiss).toHaveBeenCalledOnce();
  });

  // The failed second read replaces the known version "A" with an empty list. The save therefore
  // asks, although the server still has "A", and the cancelled question leaves it untouched.
  it('asks before it replaces an animation that did not load, even if it did before', async () => {
    await say({ action: 'open', animatorId: 5 });
    isReadable = false;
    await say({ action: 'open', animatorId: 5 });
    expect(alerts.say).toHaveBeenCalledOnce();
    isReadable = true;
    alerts.choose.mockClear().mockResolvedValue(undefined);
    await say({ ...drawing, animatorId: 5 });
    expect([alerts.choose.mock.calls.length, stored]).toEqual([1, 'A']);
  });

  it('keeps a title from another device, unless it was changed here, too', async () => {
    await say({ action: 'open', animatorId: 5 });
    title = 'Run wide';
    // "Run" is the title shown at opening, so it is no change and "Run wide" stays. The second row
    // checks that the service remembers what the editor showed, not what was sent; otherwise "Run"
    // would look like a new title. "Run far" is a real change and wins.
    for (const [typed, expected] of [
      ['Run', 'Run wide'],
      ['Run', 'Run wide'],
      ['Run far', 'Run far'],
    ]) {
      saves = [{ ok: 1 }, { ok: 2 }, { animatorId: 5 }];
      await say({ ...drawing, animatorId: 5, title: typed });
      expect(title).toBe(expected);
    }
  });

  it('stops saving when the server refuses, and tells the user why', async () => {
    saves = [{ errorCode: 'no', errorMessage: 'Not yours' }];
    await say({ ...drawing, animatorId: 5 });
    // The refusal of the first form keeps the other two from being sent, and the editor gets no
    // "save-complete".
    expect([asked, posted]).toEqual([[FORMS[0]], []]);
    expect(alerts.say.mock.calls[0][0]).toContain('Not yours');
  });

  // Here the first two forms are accepted and only the last is refused. The editor receives the
  // error itself, and the item in the folder is still updated.
  it('tells the editor if the drawing was refused, and offers to close it', async () => {
    saves[2] = { errorCode: 'size', errorMessage: 'Too much' };
    alerts.confirm.mockResolvedValue(true);
    await say({ ...drawing, animatorId: 5 });
    expect(posted).toEqual([{ errorCode: 'size', errorMessage: 'Too much' }]);
    expect(updateMedia).toHaveBeenCalledWith({ customPracticeId: 5, sessionFolderId: 70 });
  });

  it('ignores messages from other sites, and handles each message once after the editor was opened again', async () => {
    await say({ ...drawing, animatorId: 5 }, 'https://elsewhere.test');
    expect(asked).toEqual([]);
    await say({ action: 'close' });
    await say({ ...drawing, animatorId: 5 });
    expect(asked).toEqual([]);
    await service.newAnimator(HOCKEY as never, coach);
    await say({ ...drawing, animatorId: 5 });
    // The three forms appear exactly once, so the closed editor no longer listens beside the new
    // one.
    expect(asked).toEqual(FORMS);
  });
});
