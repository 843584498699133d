import { TestBed } from '@angular/core/testing';
import { NEVER, BehaviorSubject, firstValueFrom, of, Subject, throwError } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import type { SocketData } from '../live/socket-data';
import { WebsocketService } from '../live/websocket.service';
import { lastOwnChange } from '../search/own-changes';
import { FoldersService } from './folders.service';
import type { FolderContents } from './session-folder';

const loggedInUser = new BehaviorSubject<object>({});
const socketData = new Subject<SocketData>();
const formPost = vi.fn();
const getKv = vi.fn();
let replies: Subject<string>[];
let folders: FoldersService;
let seen: (FolderContents | undefined)[];

const pupil = (userProfileId: number) => ({
  user: { userAccountId: 5 },
  userProfile: { userProfileId },
});

beforeEach(() => {
  replies = [];
  seen = [];
  formPost.mockReset().mockImplementation(() => {
    const reply = new Subject<string>();
    replies.push(reply);
    return reply;
  });
  loggedInUser.next(pupil(1));
  const getMyData = (method: string, record: SocketData, broadcast = false) =>
    record.method === `${broadcast ? 'b' : 'r'}_${method}` ? record.data : undefined;
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { formPost, getKv } },
      {
        provide: UserAccountService,
        useValue: { currentUser: () => loggedInUser.value, loggedInUser, signingOut: NEVER },
      },
      { provide: WebsocketService, useValue: { socketData, getMyData } },
    ],
  });
  folders = TestBed.inject(FoldersService);
});

const answer = (contents: object, at = replies.length - 1) =>
  replies[at].next(JSON.stringify(contents));
const inFolder = (id: number) => firstValueFrom(folders.getFolders(id));

it('requests a folder only once, with its id as a number or as text', () => {
  folders.getFolders('42', 7).subscribe((contents) => seen.push(contents));
  folders.getFolders(42, 8);
  expect(formPost.mock.calls).toEqual([
    [
      'drills/Docs/FolderSearch.do',
      {
        sfId: 42,
        fast: true,
        options: '{sessions:true,media:true,folders:true}',
        includeSubFolders: false,
        upId: 7,
      },
      { ttl: 0, timeoutMs: 30_000 },
    ],
  ]);
  answer({ media: [] });
  expect(seen).toEqual([undefined, { media: [] }]);
});

it('reports a folder that did not load, and keeps the old contents', async () => {
  const failed: number[] = [];
  folders.notLoaded.subscribe(({ id }) => failed.push(id));
  await inFolder(1);
  answer({ media: [] });
  formPost.mockReturnValue(throwError(() => 500));
  folders.getFoldersGetFresh(1);
  for (const reply of ['', '[]', '{"media":null}']) {
    formPost.mockReturnValue(of(reply));
    folders.getFoldersGetFresh(1);
  }
  expect(failed).toEqual([1, 1, 1, 1]);
  expect(await inFolder(1)).toEqual({ media: [] });
});

it('reads a folder without changing what is shown, and rejects only without an answer', async () => {
  const [folder, item] = [{ sessionFolderId: 8 }, { customPracticeId: 8 }];
  expect(folders.known(1)).toEqual({});
  await inFolder(1);
  answer({ folders: [folder], media: [] });
  const look = folders.readNow(1);
  answer({ folders: [folder], media: [item] });
  expect(await look).toEqual({ folders: [folder], media: [item] });
  expect(folders.known(1)).toEqual({ folders: [folder], media: [] });
  // The folder was deleted, or is no longer shared.
  formPost.mockReturnValue(of(''));
  expect(await folders.readNow(1)).toEqual({});
  formPost.mockReturnValue(of('<p>Welcome to our Wi-Fi</p>'));
  await expect(folders.readNow(1)).rejects.toThrow();
});

describe('changes made elsewhere in the app', () => {
  const kinds = [
    {
      list: 'folders',
      record: (id: number) => ({ sessionFolderId: id, parentSessionFolderId: 1, folderName: 'a' }),
      update: 'updateFolderInList',
      pluck: 'pluckFolder',
    },
    {
      list: 'sessions',
      record: (id: number) => ({ sessionEntityId: id, sessionFolderId: 1 }),
      update: 'updateSession',
      pluck: 'pluckSession',
    },
    {
      list: 'media',
      record: (id: number) => ({ customPracticeId: id, sessionFolderId: 1 }),
      update: 'updateMedia',
      pluck: 'pluckMedia',
    },
  ] as const;

  it.each(kinds)(
    'changes $list of loaded folders alone',
    async ({ list, pluck, record, update }) => {
      const change = (name: typeof update | typeof pluck, id: number) =>
        folders[name]({ ...record(id), title: 'new' } as never);
      change(update, 1);
      expect(formPost).not.toHaveBeenCalled();
      await inFolder(1);
      change(update, 1);
      expect(await inFolder(1)).toBeUndefined();
      // The server may leave out an empty list.
      answer({});
      change(update, 8);
      // This reply is older than the change, so the folder is requested again.
      answer({});
      expect((await inFolder(1))?.[list]).toHaveLength(1);
      answer({ [list]: [record(1), record(2)] });
      change(update, 2);
      change(update, 3);
      change(pluck, 1);
      expect((await inFolder(1))?.[list]).toEqual([
        { ...record(2), title: 'new' },
        { ...record(3), title: 'new' },
      ]);
    },
  );

  it('replaces and removes plans whose ids the server writes as text', async () => {
    await inFolder(1);
    answer({ sessions: [{ sessionEntityId: '77' }, { sessionEntityId: '78' }] });
    folders.updateSession({ sessionEntityId: 77, sessionFolderId: 1, title: 'New' });
    folders.pluckSession({ sessionEntityId: 78, sessionFolderId: 1 });
    expect((await inFolder(1))?.sessions).toMatchObject([{ sessionEntityId: 77, title: 'New' }]);
  });

  it('make saved searches and the feed out of date, except for the clipboard', () => {
    loggedInUser.next({ user: { userAccountId: 5, clipboardId: 77 } });
    const isNoted = (id: number) => {
      localStorage.clear();
      folders.updateSession({ sessionEntityId: id, sessionFolderId: 1 });
      return lastOwnChange() > 0;
    };
    expect([77, 78].map(isNoted)).toEqual([false, true]);
  });

  it('also arrive over the live connection', async () => {
    await inFolder(1);
    answer({});
    const sketch = { customPracticeId: 4, sessionFolderId: 1 };
    socketData.next({});
    socketData.next({ method: 'b_transcodeComplete', data: { sketch } });
    socketData.next({ method: 'r_lambdaResizeImages', data: { error: 'error' } });
    // The server sends this to all pupils of a class.
    const others = { ...sketch, customPracticeId: 5, userProfileId: 2 };
    socketData.next({ method: 'b_transcodeComplete', data: { sketch: others } });
    const session = { sessionEntityId: 6, sessionFolderId: 1, longStory: 'Long' };
    const changed = firstValueFrom(folders.changedPlans);
    socketData.next({ method: 'r_sessionSave', data: { session } });
    // The plan's page shows the whole story, the folder's list none.
    expect(await changed).toMatchObject({ longStory: 'Long' });
    expect(await inFolder(1)).toEqual({
      media: [sketch],
      sessions: [{ ...session, longStory: '' }],
    });
  });
});

it.each([
  [{ folderName: 'New name' }, { fn: 'New name', psfId: 3, description: 'Theirs' }],
  [{ parentSessionFolderId: 4 }, { fn: 'Their name', psfId: 4, description: 'Theirs' }],
])('changes %o of a folder, and keeps what another device has changed', async (changes, sent) => {
  const old = { sessionFolderId: 8, folderName: 'Old name', parentSessionFolderId: 2 };
  const stored = {
    ...old,
    folderName: 'Their name',
    description: 'Theirs',
    parentSessionFolderId: 3,
  };
  getKv.mockImplementation((path: string) =>
    of(path.includes('Find') ? { folder: stored } : { ...stored, ...changes }),
  );
  expect(await folders.updateFolder(old, changes)).toEqual({ ...stored, ...changes });
  expect(getKv).toHaveBeenLastCalledWith(
    'drills/MyStuff/UpdateFolder.do',
    expect.objectContaining({ sfId: 8, ...sent }),
  );
});

it.each([true, false])('checks for the new name when the reply is lost: %o', async (isDone) => {
  const old = { sessionFolderId: 8, folderName: 'Old name', parentSessionFolderId: 2 };
  let stored = old;
  getKv.mockImplementation((path: string) => {
    if (path.includes('Find')) return of({ folder: stored });
    if (isDone) stored = { ...old, folderName: 'New name' };
    return throwError(() => 0);
  });
  const renaming = folders.updateFolder(old, { folderName: 'New name ' });
  if (isDone) expect((await renaming).folderName).toBe('New name ');
  else await expect(renaming).rejects.toThrow();
});

it("renames and deletes a group's folder in the account's record, too", () => {
  const folder = { sessionFolderId: 9, folderName: 'Old' };
  const group = { folders: [folder, { sessionFolderId: 8 }] };
  loggedInUser.next({ ...pupil(1), voucherGroups: [{}, group] });
  folders.updateFolderInList({ sessionFolderId: 9, folderName: 'New' });
  expect(folder.folderName).toBe('New');
  folders.dropFolder(folder);
  expect(group.folders).toEqual([{ sessionFolderId: 8 }]);
});
