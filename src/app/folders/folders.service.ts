import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable, Subject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { smallStore } from '../core/device/small-store';
import { haveDone } from '../core/http/have-done';
import type { Values } from '../core/http/query';
import { holds } from '../core/same-words';
import { ArrivedFilesService } from '../sketches/arrived-files.service';
import { FolderReader } from './folder-reader.service';
import {
  type FolderContents,
  type FolderMedia,
  type FolderPlan,
  LAST_FOLDER,
  type SessionFolder,
} from './session-folder';
import { webinarFolder } from './webinars';

const FIND = 'drills/Docs/FindFolder.do';

type Contents = BehaviorSubject<FolderContents | undefined>;

/**
 * The contents of every folder that some screen has asked for. Whoever saves, moves or deletes a plan,
 * an item or a folder reports it here, so that open folders follow without asking the server.
 */
@Service()
export class FoldersService {
  private readonly api = inject(ApiService);
  private readonly reader = inject(FolderReader);

  private readonly folderData = new Map<number, Contents>();
  /** The folders that the server is being asked for. */
  private readonly loading = new Set<number>();
  /** Counts what was changed here: a reply that was asked for before is behind. */
  private readonly edits = new Map<number, number>();
  private readonly childOpenSubject = new BehaviorSubject(false);
  private readonly unread = new Subject<{ id: number; isRefused: boolean }>();
  /** Folders that could not be read, and whether because the server keeps them from this user. */
  readonly notLoaded = this.unread.asObservable();
  private readonly reread = new Subject<FolderContents>();
  /** Contents as the server has them now: others may have changed what was read before. */
  readonly news = this.reread.asObservable();
  private readonly edited = new Subject<FolderPlan>();
  /** Plans that were saved here, whatever list they stand in. */
  readonly changedPlans = this.edited.asObservable();
  private readonly plucked = new Subject<FolderPlan>();
  /** Plans that were deleted, or went to another folder. */
  readonly removedPlans = this.plucked.asObservable();
  private readonly renewed = new Subject<SessionFolder>();
  /** The records of folders that were changed: renamed, moved, shared or made public. */
  readonly changedFolders = this.renewed.asObservable();
  private folder: SessionFolder | undefined;
  private readonly webinarTopFolders = [14_045_818];
  private owner = '';

  constructor() {
    inject(UserAccountService).loggedInUser.subscribe((user) => this.changeHands(ownerOf(user)));
    inject(ArrivedFilesService).files.subscribe(({ sketch, session }) => {
      if (sketch) this.updateMedia(sketch);
      else this.updateSession(Object.assign(session, { longStory: '' }));
    });
  }

  /** What one user or pupil had open is not for the next. */
  private changeHands(owner: string): void {
    if (owner === this.owner) return;
    const hadOwner = !!this.owner;
    this.owner = owner;
    if (!hadOwner) return;
    this.folder = undefined;
    smallStore.remove(LAST_FOLDER);
    const left = [...this.folderData.values()];
    this.folderData.clear();
    this.loading.clear();
    for (const contents of left) contents.next(undefined);
  }

  // --- Loading ------------------------------------------------------------------------------

  /** The folder's contents; nothing until they are there. */
  getFolders(
    folderId: number | string,
    userProfileId?: number,
  ): Observable<FolderContents | undefined> {
    const id = Number(folderId);
    const contents =
      this.folderData.get(id) ?? new BehaviorSubject<FolderContents | undefined>(undefined);
    this.folderData.set(id, contents);
    // Also where it did not load the first time.
    if (!contents.value && !this.loading.has(id)) this.getFoldersGetFresh(id, userProfileId);
    return contents.asObservable();
  }

  /** Reads a folder again that other devices may have changed since; false when it is being read. */
  renew(folderId: number | string, userProfileId?: number): boolean {
    const id = Number(folderId);
    if (!this.folderData.get(id)?.value || this.loading.has(id)) return false;
    this.getFoldersGetFresh(id, userProfileId);
    return true;
  }

  getFoldersGetFresh(folderId: number | string, userProfileId?: number): void {
    const { owner } = this;
    const id = Number(folderId);
    const edits = this.edits.get(id);
    const take = (contents?: FolderContents, isRefused = false) => {
      if (owner !== this.owner) return;
      this.loading.delete(id);
      if (!contents) {
        this.unread.next({ id, isRefused });
        return;
      }
      const isBehind = edits !== this.edits.get(id);
      const entry = this.folderData.get(id);
      if (!isBehind || !entry?.value) entry?.next(contents);
      if (isBehind) this.getFoldersGetFresh(id, userProfileId);
      else this.reread.next(contents);
    };
    this.loading.add(id);
    this.reader.read(folderId, userProfileId).subscribe({
      next: (contents) => take(contents || undefined, contents === ''),
      error: () => take(),
    });
  }

  /** What is in a folder at this moment, for a look that changes no screen; fails without an answer. */
  async readNow(folderId: number, userProfileId?: number): Promise<FolderContents> {
    const contents = await firstValueFrom(this.reader.read(folderId, userProfileId));
    if (!contents) throw new Error('The folder could not be read');
    return contents;
  }

  /** As far as it has been read. */
  known(folderId: number): FolderContents {
    return this.folderData.get(folderId)?.value ?? {};
  }

  // --- What others have saved ---------------------------------------------------------------

  updateFolderInList(folder: SessionFolder): void {
    const { sessionFolderId: id } = folder;
    this.edit(folder.parentSessionFolderId, 'folders', (list) =>
      put(list, folder, (one) => one.sessionFolderId === id),
    );
    this.renewed.next(folder);
  }

  pluckFolder({ parentSessionFolderId, sessionFolderId }: SessionFolder): void {
    this.edit(parentSessionFolderId, 'folders', (list) =>
      list.filter((one) => one.sessionFolderId !== sessionFolderId),
    );
  }

  updateSession(plan: FolderPlan): void {
    const { sessionEntityId: id } = plan;
    this.edited.next(plan);
    this.edit(plan.sessionFolderId, 'sessions', (list) =>
      // Some lists hold the id as a text.
      put(list, plan, (one) => Number(one.sessionEntityId) === id),
    );
  }

  pluckSession(plan: FolderPlan): void {
    const { sessionEntityId, sessionFolderId } = plan;
    this.edit(sessionFolderId, 'sessions', (list) =>
      list.filter((one) => one.sessionEntityId !== sessionEntityId),
    );
    this.plucked.next(plan);
  }

  updateMedia(item: FolderMedia): void {
    const { customPracticeId: id } = item;
    this.edit(item.sessionFolderId, 'media', (list) =>
      put(list, item, (one) => one.customPracticeId === id),
    );
  }

  pluckMedia({ customPracticeId, sessionFolderId }: FolderMedia): void {
    this.edit(sessionFolderId, 'media', (list) =>
      list.filter((one) => one.customPracticeId !== customPracticeId),
    );
  }

  /** Changes one list of a folder that is loaded, and shows it to everybody; others stay unloaded. */
  private edit<Name extends keyof FolderContents>(
    folderId: number | string | undefined,
    name: Name,
    change: (list: NonNullable<FolderContents[Name]>) => FolderContents[Name],
  ): void {
    const id = Number(folderId);
    const entry = this.folderData.get(id);
    if (!entry) return;
    this.edits.set(id, (this.edits.get(id) ?? 0) + 1);
    const contents = entry.value;
    if (!contents) return;
    contents[name] = change(contents[name] ?? ([] as unknown as NonNullable<FolderContents[Name]>));
    entry.next(contents);
  }

  // --- Changes on the server: the caller names the values and reads the reply ---------------

  addNewFolder(query: Values): Observable<SessionFolder | null> {
    return this.api.getKv('drills/MyStuff/CreateFolder.do', query);
  }

  /**
   * Renames or moves a folder. The server takes all its fields at once: those that are not changed here
   * are sent as they stand there by now, or a rename would move a folder back. Fails unless it is changed.
   */
  async updateFolder(
    folder: SessionFolder,
    changes: Partial<Pick<SessionFolder, 'folderName' | 'description' | 'parentSessionFolderId'>>,
  ): Promise<SessionFolder> {
    const { sessionFolderId: sfId } = folder;
    const next = { ...(await this.readStored(sfId)), ...changes };
    const query = {
      fn: next.folderName,
      psfId: next.parentSessionFolderId,
      description: next.description ?? '',
      ...('parentSessionFolderId' in changes && { shareSubFolders: next.shareSubFolders }),
      sfId,
    };
    await haveDone(this.api.getKv('drills/MyStuff/UpdateFolder.do', query), {
      read: () => true,
      find: async () => holds(await this.readStored(sfId), changes),
    });
    return { ...folder, ...next };
  }

  /** A folder's own record as the server has it; fails when it doesn't say. */
  async readStored(sfId: number): Promise<SessionFolder> {
    const request = this.api.getKv<{ folder?: SessionFolder } | null>(FIND, { sfId });
    const folder = (await firstValueFrom(request))?.folder;
    if (!folder) throw new Error('The server tells of no such folder');
    return folder;
  }

  deleteFolder({ sessionFolderId }: SessionFolder): Observable<string> {
    return this.ask('DeleteFolder', { sfId: sessionFolderId });
  }

  updateAccess(query: Values): Observable<string> {
    return this.ask('ShareFolder', query);
  }

  moveSession(query: Values): Observable<string> {
    return this.ask('MoveSession', query);
  }

  moveMedia(query: Values): Observable<string> {
    return this.api.getKvText('drills/SaveCustomPractice.do', query);
  }

  /** The reply is the changed folder as JSON text. */
  changeLiveAction(query: Values): Observable<string> {
    return this.ask('AlterFolderLive', query);
  }

  private ask(action: string, query: Values): Observable<string> {
    return this.api.getKvText(`drills/MyStuff/${action}.do`, query);
  }

  // --- What the screens share ---------------------------------------------------------------

  /** Whether the detail column is open. */
  getChildRoot(): Observable<boolean> {
    return this.childOpenSubject.asObservable();
  }

  setChildRoot(state: 'Open' | 'Closed'): void {
    this.childOpenSubject.next(state === 'Open');
  }

  /** The folder that was opened last. */
  get getFolder(): SessionFolder | undefined {
    return this.folder;
  }

  set getFolder(folder: SessionFolder | undefined) {
    this.folder = folder;
  }

  isInAWebinarTopFolder(folderId: number): boolean {
    return this.webinarTopFolders.includes(folderId);
  }

  getWebinarFolderBySportId(sportCodeId: number | undefined): SessionFolder | undefined {
    return webinarFolder(sportCodeId);
  }
}

function put<T>(list: T[], record: T, isSame: (one: T) => boolean): T[] {
  const index = list.findIndex(isSame);
  if (index < 0) list.push(record);
  else list[index] = record;
  return list;
}
