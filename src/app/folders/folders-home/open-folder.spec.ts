import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, EMPTY, NEVER, of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { FolderSportsService } from '../../account/folder-sports.service';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import { OpenFolder } from './open-folder';

const MASTERCLASS = { sessionFolderId: 101, folderName: 'Hockey Masterclass' };

it.each([
  ['their own items at their address', 70, undefined, [70, 3], 0],
  ['their own items and a message at any other address', 9, undefined, [70, 3], 1],
  ['a folder of the home page like everybody else', undefined, MASTERCLASS, [101, undefined], 0],
])('shows a pupil %s, also when it loads again', (_, folderId, record, expected, messages) => {
  const user = {
    user: { userAccountId: 7, psfId: 70, isStudentUser: true },
    userProfile: { userProfileId: 3 },
  };
  const folders = {
    notLoaded: NEVER,
    changedFolders: NEVER,
    getFolders: vi.fn(() => of({ folders: [] })),
    renew: vi.fn(() => false),
    getFoldersGetFresh: vi.fn(),
    getWebinarFolderBySportId: () => undefined,
  };
  const presentToastWithOptions = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      OpenFolder,
      { provide: ToastService, useValue: { presentToastWithOptions } },
      { provide: ApiService, useValue: { getKv: () => EMPTY } },
      { provide: FolderSportsService, useValue: { getSOW: () => EMPTY } },
      { provide: FoldersService, useValue: folders },
      {
        provide: UserAccountService,
        useValue: {
          loggedInUser: new BehaviorSubject(user),
          currentUser: () => user,
          sportService: { currentSport: new BehaviorSubject({}) },
        },
      },
    ],
  });
  const open = TestBed.inject(OpenFolder);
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
