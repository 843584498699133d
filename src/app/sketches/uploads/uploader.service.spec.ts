import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, of, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { ToastService } from '../../core/toast.service';
import { WebsocketService } from '../../live/websocket.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { type ArrivedFile, ArrivedFilesService } from '../arrived-files.service';
import { UploaderService } from './uploader.service';

const WORD = 'application/msword';
const setUp = { policy: 'p', signature: 's', theDirectoryKey: '/upload/users/7/k' };
const signingOut = new Subject<void>();
const session = { sessionEntityId: 5, resourceLocation: '/there' };

/** Requests, files sent to the storage and messages over the live connection, in order. */
let steps: string[];
let replies: Record<string, unknown>;
let storage: {
  status: number;
  broken?: boolean;
  silent?: boolean;
  form?: FormData;
  /** Called when the browser begins to send the file. Replace it to keep the file waiting. */
  begin?: (report: () => void) => void;
};
let toasts: string[];
let refused: string[];
let arrived: ArrivedFile[];
let uploader: UploaderService;
/** The user record, which is edited in place and emitted again. */
let user: BehaviorSubject<object>;
/** Messages from the live connection, by their method. */
let liveMessages: Subject<Record<string, unknown>>;
/** Called at each step. */
let meanwhile: (step: string) => unknown;

class FakeRequest {
  readonly upload: { onprogress?: (event: object) => void } = {};
  status = 0;
  responseText = '';
  onabort?: () => void;
  onload?: () => void;
  onerror?: () => void;
  open = vi.fn();
  setRequestHeader = vi.fn();
  abort(): void {
    this.onabort?.();
  }
  send(form: FormData): void {
    steps.push('storage');
    storage.form = form;
    meanwhile('storage');
    this.status = storage.status;
    const report = () => this.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 2 });
    if (storage.begin) storage.begin(report);
    else report();
    if (!storage.silent) setTimeout(() => (storage.broken ? this.onerror?.() : this.onload?.()));
  }
}

const isRecord = (body: unknown) => typeof body === 'object';

beforeEach(() => {
  steps = [];
  toasts = [];
  refused = [];
  arrived = [];
  meanwhile = () => undefined;
  storage = { status: 201 };
  replies = {
    'Sketch/SetupAws': { ...setUp, sketch: { customPracticeId: 3 } },
    'Session/SetupAws': { ...setUp, session },
    'Session/Save': session,
    'Session/MakePdfThumbs': session,
    'Sketch/LambdaResizeImages': 'done',
    'Sketch/DesktopTranscodeVideo': 'done',
    'JSON/CustomPractice': { customPracticeId: 3 },
  };
  vi.stubGlobal('XMLHttpRequest', FakeRequest);
  vi.stubGlobal(
    'URL',
    Object.assign(URL, { createObjectURL: () => 'blob:a', revokeObjectURL: vi.fn() }),
  );
  const getApiData = (path: string, _: unknown, { responseType }: { responseType?: string }) => {
    const action = path.replace(/^\/drills\/|\.do$/g, '');
    steps.push(action);
    meanwhile(action);
    const body = replies[action];
    return of({ body: responseType === 'text' && isRecord(body) ? JSON.stringify(body) : body });
  };
  user = new BehaviorSubject<object>({ user: { userAccountId: 7 } });
  const account = {
    currentUser: () => user.value,
    loggedInUser: user,
    signingOut,
    sportService: { currentSport: new BehaviorSubject({ sportCodeId: 1001 }) },
  };
  const offer = async (names: string) => void toasts.push(names);
  const takeBack = () => void toasts.pop();
  const presentToastWithOptions = async (text: string, header: string) =>
    void (header.startsWith('These files can') ? refused.push(text) : toasts.push(header));
  liveMessages = new Subject();
  const getMyData = (method: string, record: Record<string, unknown>) => record[method];
  const push = ({ method }: { method: string }) => steps.push(`live ${method}`);
  TestBed.configureTestingModule({
    providers: [
      { provide: OverlayService, useValue: {} },
      { provide: ApiService, useValue: { getApiData } },
      { provide: UserAccountService, useValue: account },
      { provide: WebsocketService, useValue: { push, socketData: liveMessages, getMyData } },
      { provide: ToastService, useValue: { offer, takeBack, presentToastWithOptions } },
    ],
  });
  uploader = TestBed.inject(UploaderService);
  TestBed.inject(ArrivedFilesService).files.subscribe((file) => arrived.push(file));
});
afterEach(() => vi.unstubAllGlobals());

const pick = (...files: [name: string, type: string, content?: string][]) => pickFor(0, ...files);
const pickFor = (folder: number, ...files: [name: string, type: string, content?: string][]) => {
  const picked = files.map(
    ([name, type, content = 'x']) => new File([content], name, { type, lastModified: 1 }),
  );
  return uploader.filesSelected({ target: { files: picked } } as never, folder);
};
const list = async () =>
  (await firstValueFrom(uploader.getPendingUploads()))?.map(({ name }) => name);

it.each([
  [
    'a.png',
    'image/png',
    'Sketch/SetupAws storage Sketch/LambdaResizeImages live sketchSaveExternalFilePath JSON/CustomPractice',
  ],
  [
    'a.mp4',
    'video/mp4',
    'Sketch/SetupAws storage Sketch/DesktopTranscodeVideo live sketchSaveExternalFilePath JSON/CustomPractice',
  ],
  [
    'a.pdf',
    'application/pdf',
    'Session/SetupAws storage Session/Save Session/MakePdfThumbs live sessionSave',
  ],
  ['a.doc', WORD, 'Session/SetupAws storage Session/Save'],
])('uploads %s in the right steps, and removes it from the list', async (name, type, order) => {
  await pick([name, type]);
  await Promise.all([uploader.uploadAllFiles(), uploader.uploadAllFiles()]);
  expect(steps.join(' ')).toBe(order);
  expect([...(storage.form?.keys() ?? [])].pop()).toBe('file');
  expect(storage.form?.get('key')).toMatch(/^standard\/upload\/users\/7\/k\/a-\d+\.\w+$/);
  expect(await list()).toEqual([]);
  // Some networks block the live connection.
  const item = { sketch: { customPracticeId: 3 }, status: 'Stored' };
  expect(arrived).toEqual(order.startsWith('Session') ? [{ session, status: 'Done' }] : [item]);
});

describe('a failed upload', () => {
  it.each<[string, () => void, string]>([
    ['no set-up', () => delete replies['Sketch/SetupAws'], 'Error: Failed to set up rows'],
    [
      'an incomplete set-up',
      () => (replies['Sketch/SetupAws'] = { ...setUp, signature: '' }),
      'Error: On Set Up AWS',
    ],
    ['a refusal by the storage', () => (storage.status = 403), 'The storage answered 403'],
    [
      'a reply that is not from the storage',
      () => (storage.status = 200),
      'The storage answered 200',
    ],
    ['a lost connection', () => (storage.broken = true), 'The upload failed'],
    ['no registration', () => delete replies['Sketch/LambdaResizeImages'], 'The upload failed'],
    [
      'a refused registration',
      () => (replies['Sketch/LambdaResizeImages'] = 'no role'),
      'The upload failed',
    ],
  ])(
    'stays in the list with an error message after %s, and can be sent again',
    async (_, spoil, problem) => {
      const good = { ...replies };
      await pick(['a.png', 'image/png'], ['b.doc', WORD]);
      spoil();
      const [upload] = (await uploader.uploadAllFiles()) ?? [];
      expect(upload.lastError()).toBe(problem);
      expect(toasts.join()).toContain('a.png');
      expect(await list()).toContain('a.png');
      replies = good;
      storage = { status: 201 };
      await uploader.uploadAllFiles();
      expect(await list()).toEqual([]);
    },
  );

  it.each([
    ['Sketch/SetupAws storage', 'storage', () => (storage.broken = true)],
    [
      'Sketch/LambdaResizeImages JSON/CustomPractice',
      'JSON/CustomPractice Sketch/LambdaResizeImages',
      () => delete replies['Sketch/LambdaResizeImages'],
    ],
  ])(
    'continues after "%s" with "%s", without creating a second item',
    async (first, next, spoil) => {
      const good = { ...replies };
      await pick(['a.png', 'image/png']);
      spoil();
      await uploader.uploadAllFiles();
      replies = good;
      storage = { status: 201 };
      await uploader.uploadAllFiles();
      expect(steps.join(' ')).toContain(`${first} ${next}`);
      expect([steps.filter((step) => step.includes('SetupAws')).length, await list()]).toEqual([
        1,
        [],
      ]);
    },
  );

  it.each([
    ['a.png', 'image/png', 'Sketch/LambdaResizeImages', 'JSON/CustomPractice', 'externalFilePath'],
    ['a.doc', WORD, 'Session/Save', 'JSON/Session', 'resourceLocation'],
  ])(
    'is not reported if only the reply for %s was lost',
    async (name, type, action, look, field) => {
      await pick([name, type]);
      meanwhile = (step) => {
        if (step !== action) return;
        const path = `${storage.form?.get('key')}`.replace('standard', '');
        replies[look] = { customPracticeId: 3, sessionEntityId: 5, [field]: path };
        delete replies[action];
      };
      await uploader.uploadAllFiles();
      expect([await list(), toasts, arrived.length]).toEqual([[], [], 1]);
    },
  );

  it('is stored at the next try, even if the permission to store it has expired', async () => {
    await pick(['a.png', 'image/png']);
    storage.broken = true;
    await uploader.uploadAllFiles();
    storage = { status: 403 };
    // A new permission is accepted.
    meanwhile = (step) => void (step === 'Sketch/SetupAws' && (storage.status = 201));
    await uploader.uploadAllFiles();
    expect([await list(), toasts]).toEqual([[], []]);
  });

  it('is stored at once with a new permission if the first has expired while it waited', async () => {
    await pick(['a.png', 'image/png']);
    storage.status = 403;
    meanwhile = (step) => {
      if (step === 'Sketch/SetupAws' && steps.includes('storage')) storage.status = 201;
    };
    await uploader.uploadAllFiles();
    expect([await list(), toasts]).toEqual([[], []]);
  });

  it('is registered at the next try, without sending the file again', async () => {
    await pick(['a.doc', WORD]);
    Object.assign(replies, { 'Session/Save': {}, 'JSON/Session': 'null' });
    await uploader.uploadAllFiles();
    expect(await list()).toEqual(['a.doc']);
    replies['Session/Save'] = session;
    await uploader.uploadAllFiles();
    expect([await list(), steps.filter((step) => step === 'storage').length]).toEqual([[], 1]);
  });

  it('is sent once if the user picks it again, unless that is for another folder', async () => {
    await pick(['a.png', 'image/png'], ['b.png', 'image/png']);
    storage.broken = true;
    await uploader.uploadAllFiles();
    storage = { status: 201 };
    await pick(['a.png', 'image/png']);
    expect(await list()).toEqual(['b.png', 'a.png']);
    await pickFor(70, ['a.png', 'image/png']);
    await uploader.uploadAllFiles();
    expect(steps.filter((step) => step.includes('SetupAws'))).toHaveLength(3);
  });

  it('is listed in a message with the others until they are sent again', async () => {
    await pick(['a.png', 'image/png'], ['b.png', 'image/png'], ['c.doc', WORD]);
    storage.status = 503;
    await uploader.uploadAllFiles();
    expect(toasts).toEqual(['a.png, b.png, c.doc']);
    await pick(['d.doc', WORD], ['e.doc', WORD]);
    await uploader.uploadAllFiles();
    expect(toasts).toEqual(['a.png, b.png, c.doc and 2 more']);
    storage.status = 201;
    await uploader.uploadAllFiles();
    expect(toasts).toEqual([]);
  });

  it('can be sent again, even if the upload window was closed meanwhile', async () => {
    await pick(['a.png', 'image/png']);
    storage.status = 503;
    meanwhile = (step) => step === 'storage' && uploader.rmAllFromPending();
    await uploader.uploadAllFiles();
    expect([await list(), toasts]).toEqual([['a.png'], ['a.png']]);
  });

  it('is not reported if only the pictures of a PDF are missing', async () => {
    delete replies['Session/MakePdfThumbs'];
    await pick(['a.pdf', 'application/pdf']);
    await uploader.uploadAllFiles();
    expect([steps.at(-1), await list(), toasts]).toEqual(['live sessionSave', [], []]);
  });

  it('can be sent again once the storage has been silent for a minute, but not while it waits for other files', async () => {
    await pick(['a.png', 'image/png']);
    vi.useFakeTimers();
    let begin: (() => void) | undefined;
    storage.silent = true;
    storage.begin = (report) => (begin = report);
    const sent = uploader.uploadAllFiles();
    await vi.advanceTimersByTimeAsync(600_000);
    expect(toasts).toEqual([]);
    begin?.();
    await vi.advanceTimersByTimeAsync(61_000);
    const [upload] = (await sent) ?? [];
    vi.useRealTimers();
    expect([upload.uploadStatus(), toasts]).toEqual(['error', ['a.png']]);
    storage = { status: 201 };
    await uploader.uploadAllFiles();
    expect(await list()).toEqual([]);
  });

  it('can be sent again after the device has aborted it', async () => {
    await pick(['a.png', 'image/png']);
    meanwhile = (step) => {
      if (step !== 'storage') return;
      meanwhile = () => undefined;
      void firstValueFrom(uploader.getPendingUploads()).then((files) => files?.[0].xhr?.abort());
    };
    const [upload] = (await uploader.uploadAllFiles()) ?? [];
    expect([upload.uploadStatus(), toasts]).toEqual(['aborted', ['a.png']]);
    await uploader.uploadAllFiles();
    expect(upload.uploadStatus()).toBe('complete');
  });

  it('sends no request if the file is empty', async () => {
    const empty = new File([], 'a.png', { type: 'image/png' });
    await uploader.addFileToPending(await uploader.getKvFile(empty));
    const [upload] = (await uploader.uploadAllFiles()) ?? [];
    expect([upload.lastError(), steps]).toEqual(['Error: No size', []]);
  });
});

it('keeps running uploads in the list when the others are removed, and the screen on', async () => {
  const release = vi.fn();
  const request = vi.fn(async () => ({ release }));
  vi.stubGlobal('navigator', { wakeLock: { request } });
  await pick(['a.png', 'image/png']);
  let left: string[] | undefined;
  meanwhile = async (step) => {
    if (step !== 'storage') return;
    await pick(['b.png', 'image/png']);
    uploader.rmUnsentFromPending();
    left = await list();
    expect([request.mock.calls.length, release.mock.calls.length]).toEqual([1, 0]);
  };
  await uploader.uploadAllFiles();
  expect([left, await list()]).toEqual([['a.png'], []]);
  await vi.waitFor(() => expect(release).toHaveBeenCalledOnce());
});

it.each([
  ['Sketch/SetupAws', 'Sketch/SetupAws'],
  ['storage', 'Sketch/SetupAws storage'],
  ['Sketch/LambdaResizeImages', 'Sketch/SetupAws storage Sketch/LambdaResizeImages'],
])('stops an upload at %s when the user signs out', async (turn, order) => {
  await pick(['a.png', 'image/png']);
  meanwhile = (step) => {
    if (step === turn) signingOut.next();
  };
  await uploader.uploadAllFiles();
  expect([steps.join(' '), await list(), toasts]).toEqual([order, undefined, []]);
});

it.each([
  ['none', 2],
  ['one from the live connection', 1],
])(
  'loads an upload again after ten seconds, unless its pictures were reported; report: %s',
  async (who, looks) => {
    vi.useFakeTimers();
    await pick(['a.png', 'image/png']);
    void uploader.uploadAllFiles();
    await vi.advanceTimersByTimeAsync(5000);
    if (!who.startsWith('none'))
      liveMessages.next({ lambdaResizeImages: { sketch: { customPracticeId: 3 } } });
    await vi.advanceTimersByTimeAsync(6000);
    vi.useRealTimers();
    expect(steps.filter((step) => step === 'JSON/CustomPractice')).toHaveLength(looks);
  },
);

it('tells the user if a file is in their own folder, because the chosen one did not accept it', async () => {
  replies['JSON/CustomPractice'] = { customPracticeId: 3, sessionFolderId: 70 };
  await pickFor(70, ['a.png', 'image/png']);
  await pickFor(71, ['b.png', 'image/png']);
  await uploader.uploadAllFiles();
  expect(toasts).toEqual(['“b.png” is in your own folder']);
});

it('lists picked files that are empty or of an unknown type as refused, and accepts the others', async () => {
  await pick(
    ['a.HEIC', ''],
    ['b.xyz', ''],
    ['c.mov', ''],
    ['d', ''],
    ['e.pdf', 'application/pdf', ''],
    ['f.docx', ''],
  );
  expect([await list(), refused]).toEqual([['a.HEIC', 'c.mov', 'f.docx'], ['b.xyz, d, e.pdf']]);
});

it('asks for a sport until there is one, or until the user signs out', async () => {
  const sport = TestBed.inject(UserAccountService).sportService
    .currentSport as BehaviorSubject<object>;
  sport.next({});
  const open = vi.fn().mockResolvedValueOnce({});
  TestBed.inject(OverlayService).open = open;
  open.mockImplementation(async () => sport.next({ sportCodeId: 1001 }));
  await pick(['a.png', 'image/png']);
  expect([await list(), open.mock.calls.length]).toEqual([['a.png'], 2]);
  sport.next({});
  open.mockImplementation(async () => signingOut.next());
  await pick(['b.png', 'image/png']);
  expect([await list(), open.mock.calls.length]).toEqual([undefined, 3]);
});

it("lists an upload without a folder among those of the user's own folder", async () => {
  user.next(Object.assign(user.value, { user: { userAccountId: 7, psfId: 70 } }));
  await pick(['a.png', 'image/png']);
  await pickFor(71, ['b.png', 'image/png']);
  const names = async (folder: number) =>
    (await firstValueFrom(uploader.getFolderPendingUploads(folder)))?.map(({ name }) => name);
  expect([await names(70), await names(71)]).toEqual([['a.png'], ['b.png']]);
});
