import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable, Subject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { clipboardIdIn } from '../clipboard/clipboard-entries';
import { ApiService } from '../core/api.service';
import { hasValues } from '../core/compare';
import { safeLocalStorage } from '../core/device/safe-local-storage';
import type { Values } from '../core/http/query';
import { sendAndConfirm } from '../core/http/send-and-confirm';
import { noteOwnChange } from '../search/own-changes';
import { ArrivedFilesService } from '../sketches/arrived-files.service';
import { DetailColumn } from '../viewer/split-view/detail-column';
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
 * Keeps the contents of all folders that were opened. Code that saves, moves or deletes a plan,
 * item or folder reports it here, so that open folders update without a request.
 */
@Service()
export class FoldersService extends DetailColumn {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly reader = inject(FolderReader);

  private readonly folderData = new Map<number, Contents>();
  /** Ids of folders that are being loaded. */
  private readonly loading = new Set<number>();
  /**
   * Number of local changes to each folder. A reply requested before the latest change is out of
   * date.
   */
  private readonly edits = new Map<number, number>();
  private readonly unread = new Subject<{ id: number; isRefused: boolean }>();
  /** Emits folders that could not be loaded. `isRefused` means that the user may not see them. */
  readonly notLoaded = this.unread.asObservable();
  private readonly read = new Subject<FolderContents>();
  /** Emits the contents each time a folder is loaded, because others may have changed them. */
  readonly loadedContents = this.read.asObservable();
  private readonly edited = new Subject<FolderPlan>();
  /**
   * Emits each plan that was saved or moved on this device, and each document uploaded on any of the
   * user's devices.
   */
  readonly changedPlans = this.edited.asObservable();
  private readonly redrawn = new Subject<FolderMedia>();
  /** Emits each drawing, picture or video that the user has saved or moved on this device. */
  readonly changedMedia = this.redrawn.asObservable();
  private readonly plucked = new Subject<FolderPlan>();
  /** Emits each plan that is deleted or moved to another folder. */
  readonly removedPlans = this.plucked.asObservable();
  private readonly renewed = new Subject<SessionFolder>();
  /** Emits the record of each folder that is renamed, moved, shared, or made public or private. */
  readonly changedFolders = this.renewed.asObservable();
  private readonly dropped = new Subject<SessionFolder>();
  /** Emits each folder that is deleted. */
  readonly deletedFolders = this.dropped.asObservable();
  private folder: SessionFolder | undefined;
  private readonly webinarTopFolders = [14_045_818];

  constructor() {
    super();
    this.account.signingOut.subscribe(() => safeLocalStorage.remove(LAST_FOLDER));
    inject(ArrivedFilesService).files.subscribe(({ sketch, session }) => {
      if (sketch) this.putMedia(sketch);
      else this.updateSession(session, { ...session, longStory: '' });
    });
  }

  // --- Loading ------------------------------------------------------------------------------

  /** Emits the folder's contents; undefined until they have loaded. */
  getFolders(
    folderId: number | string,
    userProfileId?: number,
  ): Observable<FolderContents | undefined> {
    const id = Number(folderId);
    const contents =
      this.folderData.get(id) ?? new BehaviorSubject<FolderContents | undefined>(undefined);
    this.folderData.set(id, contents);
    // Also loads the folder again if the first try failed.
    if (!contents.value && !this.loading.has(id)) this.getFoldersGetFresh(id, userProfileId);
    return contents.asObservable();
  }

  /**
   * Loads a folder again, because other devices may have changed it. Returns false if it is already
   * loading.
   */
  renew(folderId: number | string, userProfileId?: number): boolean {
    const id = Number(folderId);
    if (!this.folderData.get(id)?.value || this.loading.has(id)) return false;
    this.getFoldersGetFresh(id, userProfileId);
    return true;
  }

  getFoldersGetFresh(folderId: number | string, userProfileId?: number): void {
    const id = Number(folderId);
    const edits = this.edits.get(id);
    const take = (contents?: FolderContents, isRefused = false) => {
      this.loading.delete(id);
      if (!contents) {
        this.unread.next({ id, isRefused });
        return;
      }
      const isBehind = edits !== this.edits.get(id);
      const entry = this.folderData.get(id);
      if (!isBehind || !entry?.value) entry?.next(contents);
      if (isBehind) this.getFoldersGetFresh(id, userProfileId);
      else this.read.next(contents);
    };
    this.loading.add(id);
    this.reader.read(folderId, userProfileId).subscribe({
      next: (contents) => take(contents || undefined, contents === ''),
      error: () => take(),
    });
  }

  /**
   * Loads a folder's contents without updating any page; rejects if that fails. A folder that the
   * user may not see, or that is gone, has none.
   */
  async readNow(folderId: number, userProfileId?: number): Promise<FolderContents> {
    const contents = await firstValueFrom(this.reader.read(folderId, userProfileId));
    if (contents === undefined) throw new Error('The folder could not be read');
    return contents || {};
  }

  /** Returns the folder's loaded contents; empty if it has not loaded yet. */
  known(folderId: number): FolderContents {
    return this.folderData.get(folderId)?.value ?? {};
  }

  // --- Changes made elsewhere in the app -------------------------------------------------------

  updateFolderInList(folder: SessionFolder): void {
    const { sessionFolderId: id } = folder;
    this.edit(folder.parentSessionFolderId, 'folders', (list) =>
      put(list, folder, (one) => one.sessionFolderId === id),
    );
    // The account's record has a copy of each group's folder.
    const { voucherGroups = [] } = this.account.currentUser();
    for (const copy of voucherGroups.flatMap(({ folders = [] }) => folders))
      if (copy.sessionFolderId === id) Object.assign(copy, folder);
    this.renewed.next(folder);
  }

  pluckFolder({ parentSessionFolderId, sessionFolderId }: SessionFolder): void {
    this.edit(parentSessionFolderId, 'folders', (list) =>
      list.filter((one) => one.sessionFolderId !== sessionFolderId),
    );
  }

  /** Removes a deleted folder everywhere. */
  dropFolder(folder: SessionFolder): void {
    const { sessionFolderId: id } = folder;
    this.pluckFolder(folder);
    for (const group of this.account.currentUser().voucherGroups ?? [])
      group.folders &&= group.folders.filter((one) => one.sessionFolderId !== id);
    this.dropped.next(folder);
  }

  /** `listed` is the record for the folder's list. */
  updateSession(plan: FolderPlan, listed = plan): void {
    const { sessionEntityId: id } = plan;
    this.edited.next(plan);
    const change = (list: FolderPlan[]) => put(list, listed, (one) => one.sessionEntityId === id);
    this.edit(plan.sessionFolderId, 'sessions', change, id);
  }

  pluckSession(plan: FolderPlan): void {
    const { sessionEntityId, sessionFolderId } = plan;
    const change = (list: FolderPlan[]) =>
      list.filter((one) => one.sessionEntityId !== sessionEntityId);
    this.edit(sessionFolderId, 'sessions', change, sessionEntityId);
    this.plucked.next(plan);
  }

  updateMedia(item: FolderMedia): void {
    this.putMedia(item);
    this.redrawn.next(item);
  }

  private putMedia(item: FolderMedia): void {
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

  /**
   * Changes one list of a loaded folder and emits the contents. Does nothing if the folder was
   * never opened.
   */
  private edit<Name extends keyof FolderContents>(
    folderId: number | string | undefined,
    name: Name,
    change: (list: NonNullable<FolderContents[Name]>) => FolderContents[Name],
    planId?: number,
  ): void {
    // Feeds and searches don't show the clipboard, which changes with each drill put on it.
    if (!planId || planId !== clipboardIdIn(this.account.currentUser())) noteOwnChange();
    const id = Number(folderId);
    const entry = this.folderData.get(id);
    if (!entry) return;
    this.edits.set(id, (this.edits.get(id) ?? 0) + 1);
    const contents = entry.value;
    if (!contents) return;
    contents[name] = change(contents[name] ?? ([] as unknown as NonNullable<FolderContents[Name]>));
    entry.next(contents);
  }

  // --- Requests that change folders; callers check the reply -----------------------------------

  addNewFolder(query: Values): Observable<SessionFolder | null> {
    return this.api.getKv('drills/MyStuff/CreateFolder.do', query);
  }

  /**
   * Renames or moves a folder. The server needs all fields, so the others are read again first;
   * outdated values would undo changes from other devices. Rejects unless the folder was changed.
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
    await sendAndConfirm(this.api.getKv('drills/MyStuff/UpdateFolder.do', query), {
      read: () => true,
      find: async () => hasValues(await this.readStored(sfId), changes),
    });
    return { ...folder, ...next };
  }

  /** Loads a folder's record from the server; rejects if there is none. */
  async readStored(sfId: number): Promise<SessionFolder> {
    const request = this.api.getKv<{ folder?: SessionFolder } | null>(FIND, { sfId });
    const folder = (await firstValueFrom(request))?.folder;
    if (!folder) throw new Error('The server has no such folder');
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

  /** Emits the changed folder as JSON text. */
  changeLiveAction(query: Values): Observable<string> {
    return this.ask('AlterFolderLive', query);
  }

  private ask(action: string, query: Values): Observable<string> {
    return this.api.getKvText(`drills/MyStuff/${action}.do`, query);
  }

  // --- State shared by the pages ---------------------------------------------------------------

  /** The folder that the user opened last. */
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
