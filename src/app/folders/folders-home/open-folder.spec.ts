import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, EMPTY, NEVER, of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { FolderSportsService } from '../../account/folder-sports.service';
import { UserAccountService } from '../../account/user-account.service';
import type { UserDetails } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { noteSignOut } from '../../core/device/page-load';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import { HUB_CHOOSER, type SessionFolder } from '../session-folder';
import { OpenFolder } from './open-folder';

const MASTERCLASS = { sessionFolderId: 101, folderName: 'Hockey Masterclass' };
const PUPIL = {
  user: { userAccountId: 7, userName: 'class@school.test', psfId: 70, isStudentUser: true },
  userProfile: { userProfileId: 3 },
};

function setUp(user: UserDetails = PUPIL) {
  const loggedInUser = new BehaviorSubject(user);
  const folders = {
    notLoaded: NEVER,
    changedFolders: NEVER,
    deletedFolders: new Subject<SessionFolder>(),
    getFolders: vi.fn(() => of({ folders: [] })),
    renew: vi.fn(() => false),
    getFoldersGetFresh: vi.fn(),
    getWebinarFolderBySportId: () => undefined,
  };
  const presentToastWithOptions = vi.fn();
  const currentSport = new BehaviorSubject<object>({});
  const weeks = new Subject<object>();
  const getKv = (path: string, { seId }: { seId?: number }) =>
    path.includes('Session.do') ? of({ sessionEntityId: seId, title: `Free ${seId}` }) : EMPTY;
  TestBed.configureTestingModule({
    providers: [
      OpenFolder,
      { provide: ToastService, useValue: { presentToastWithOptions } },
      { provide: ApiService, useValue: { getKv } },
      { provide: FolderSportsService, useValue: { getSOW: () => weeks, sessionOfWeek: weeks } },
      { provide: FoldersService, useValue: folders },
      {
        provide: UserAccountService,
        useValue: {
          loggedInUser,
          currentUser: () => loggedInUser.value,
          sportService: { currentSport },
        },
      },
    ],
  });
  const open = TestBed.inject(OpenFolder);
  return { open, loggedInUser, folders, presentToastWithOptions, currentSport, weeks };
}

it.each([
  ['their own items at their address', 70, undefined, [70, 3], 0],
  ['their own items and a message at any other address', 9, undefined, [70, 3], 1],
  ['a folder of the home page like everybody else', undefined, MASTERCLASS, [101, undefined], 0],
])('shows a pupil %s, also when it loads again', (_, folderId, record, expected, messages) => {
  const { open, folders, presentToastWithOptions } = setUp();
  open.begin(folderId, record, !!record);
  open.renew();
  open.getParams(true);
  const asked = [folders.getFolders, folders.renew, folders.getFoldersGetFresh].flatMap(
    ({ mock }) => mock.calls as unknown[],
  );
  expect(asked).toEqual(asked.map(() => expected));
  expect(asked).toHaveLength(4);
  expect(presentToastWithOptions).toHaveBeenCalledTimes(messages);
});

const COACH = { user: { userAccountId: 8, userName: 'coach@club.test', psfId: 80 } };

it.each([
  ['knows the name after a reload', COACH, 'Hockey Masterclass'],
  [
    'learns no name from another user’s visit',
    { user: { ...COACH.user, userAccountId: 9 } },
    undefined,
  ],
])('a folder %s', (_, next, name) => {
  localStorage.clear();
  const before = setUp(COACH);
  before.open.begin(undefined, MASTERCLASS);
  before.open.store();
  TestBed.resetTestingModule();
  const { open } = setUp(next);
  open.begin(MASTERCLASS.sessionFolderId);
  expect(open.record()?.folderName).toBe(name);
});

it('stores the last folder for the user who opened it, and not for anybody after them', () => {
  const { open, loggedInUser } = setUp();
  open.begin(undefined, MASTERCLASS, true);
  open.store();
  expect(localStorage.getItem('folder')).toContain('Hockey Masterclass');
  localStorage.clear();
  // The user signs out in another tab, and this one reloads.
  noteSignOut();
  open.store();
  expect(localStorage.getItem('folder')).toBeNull();
  loggedInUser.next({});
  open.store();
  expect(localStorage.getItem('folder')).toBeNull();
});

it('the list of groups loses a deleted folder', () => {
  const { folders, open } = setUp(COACH);
  const subFolders = [MASTERCLASS, { sessionFolderId: 102, folderName: 'Our club' }];
  open.begin(undefined, { sessionFolderId: HUB_CHOOSER, folderName: '', subFolders }, true);
  folders.deletedFolders.next(MASTERCLASS);
  expect(open.contents()?.folders.map(({ folderName }) => folderName)).toEqual(['Our club']);
});

it('has the free plan of the current sport and week, which moves no cards when it arrives', () => {
  const { open, currentSport, weeks } = setUp(COACH);
  const titles = () => open.contents()?.items.map(({ title }) => title);
  const offer = (sportCodeId: number, sessionEntityId: number) =>
    weeks.next({ sportCodeId, data: { freeSession: { sessionEntityId } } });
  currentSport.next({ sportCodeId: 1 });
  open.begin(undefined);
  offer(2, 50);
  expect(titles()).toEqual([]);
  offer(1, 51);
  expect(titles()).toEqual(['Free 51']);
  offer(1, 52);
  expect(titles()).toEqual(['Free 51']);
  open.renew();
  expect(titles()).toEqual(['Free 52']);
  currentSport.next({ sportCodeId: 2 });
  open.renew();
  expect(titles()).toEqual([]);
});

it('requests the free plan only once, even if the user returns while it loads', () => {
  const { open, currentSport, weeks } = setUp(COACH);
  const reply = new Subject<object>();
  const request = vi.spyOn(TestBed.inject(ApiService), 'getKv').mockReturnValue(reply);
  const week = { sportCodeId: 1, data: { freeSession: { sessionEntityId: 51 } } };
  currentSport.next({ sportCodeId: 1 });
  open.begin(undefined);
  weeks.next(week);
  open.renew();
  weeks.next(week);
  expect(request.mock.calls.filter(([path]) => path.includes('Session.do'))).toHaveLength(1);
  reply.next({ sessionEntityId: 51, title: 'Free 51' });
  expect(open.contents()?.items.map(({ title }) => title)).toEqual(['Free 51']);
});
