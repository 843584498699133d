import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { catchError, filter, map, of, Subject, Subscription, switchMap } from 'rxjs';
import { FolderSportsService } from '../../account/folder-sports.service';
import { injectUser } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import type { FolderSport } from '../../account/user-details';
import { firstSignedInUser, ownerOf } from '../../account/user-record';
import { ApiService } from '../../core/api.service';
import { DateUtilsService } from '../../core/date-utils.service';
import { isSignedOut } from '../../core/device/page-load';
import { safeLocalStorage } from '../../core/device/safe-local-storage';
import { readJson } from '../../core/read-json';
import type { Sport } from '../../core/sports/sport-definition';
import { ToastService } from '../../core/toast.service';
import { accessIn, isViewOnly, mayAdd } from '../folder-rights';
import { FoldersService } from '../folders.service';
import {
  type FolderContents,
  type FolderItem,
  type FolderPlan,
  HUB_CHOOSER,
  keyOf,
  LAST_FOLDER,
  type SessionFolder,
} from '../session-folder';
import { listContents, type ListedContents, sortFolders } from './folder-grid';

const PERSONAL = 'personal private folder';

/** The folder of one page: its record, its contents and the user's rights. */
@Injectable()
export class OpenFolder {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly folderSports = inject(FolderSportsService);
  private readonly dates = inject(DateUtilsService);
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly user = injectUser();

  /** Undefined for the root folder. */
  private folderId: number | undefined;
  private contentsOf: Subscription | undefined;
  private lookingUp = Subscription.EMPTY;
  private followsSport = false;

  /** The folder's record; undefined until it is known. */
  readonly record = signal<SessionFolder | undefined>(undefined);
  /** Id of the loaded folder, to which new items are added. */
  readonly sfId = signal<number | undefined>(undefined);
  readonly isRoot = signal(false);
  /** Whether the folder was opened from the home page. */
  readonly isHub = signal(false);
  private delivered: FolderContents | undefined;
  private readonly removed = new Subject<FolderItem[]>();
  /** Emits the items that were deleted or moved on another device. */
  readonly removedElsewhere = this.removed.asObservable();
  /** The contents from the server. The root folder also has the webinars and a free plan. */
  readonly whole = signal<FolderContents | undefined>(undefined, {
    equal: () => false, // one record, edited in place and published again
  });
  readonly hasFailed = signal(false);
  readonly isLoading = signal(false);
  private freeSession: FolderPlan | undefined;
  /** Id of the free plan that was requested last; undefined if it has to be requested again. */
  private freeSessionId: number | undefined;
  private readonly sport = toSignal(this.account.sportService.currentSport, { requireSync: true });

  private readonly hubFolders = computed(() => {
    const { sessionFolderId, subFolders } = this.record() ?? {};
    return sessionFolderId === HUB_CHOOSER ? subFolders : undefined;
  });
  /** Sorted copies of the folder's contents; undefined until they have loaded. */
  readonly contents = computed((): ListedContents | undefined => {
    const hubFolders = this.hubFolders();
    if (hubFolders) return { folders: sortFolders(hubFolders), items: [] };
    const whole = this.whole();
    return whole && listContents(whole, (date) => this.dates.convertStringDate(date));
  });

  /** Whether this is the user's own top folder. */
  readonly homeFolder = computed(() => {
    const record = this.record();
    if (this.isRoot() || !record) return this.isRoot();
    const { psfId } = this.user().user ?? {};
    return record.description === PERSONAL || record.sessionFolderId === Number(psfId);
  });
  readonly readOnly = computed(() => {
    const record = this.record();
    return !this.isRoot() && !!record && isViewOnly(record, this.user().user?.userAccountId);
  });
  readonly isOwn = computed(() => {
    const record = this.record();
    return !!record && accessIn(record, this.user().user?.userAccountId) === 'owner';
  });
  readonly canAdd = computed(() => {
    const record = this.record();
    if (this.isRoot()) return true;
    const isFolder = !!record && record.sessionFolderId !== HUB_CHOOSER;
    return isFolder && mayAdd(accessIn(record, this.user().user?.userAccountId));
  });

  constructor() {
    this.folders.notLoaded.pipe(takeUntilDestroyed()).subscribe(({ id, isRefused }) => {
      if (id !== this.sfId()) return;
      this.isLoading.set(false);
      this.hasFailed.set(true);
      // The folder was deleted or is no longer shared with the user, so hide its contents.
      if (isRefused) this.show(undefined);
    });
    this.folders.changedFolders.pipe(takeUntilDestroyed()).subscribe((folder) => {
      const { sessionFolderId: id } = folder;
      const record = this.record();
      if (id === record?.sessionFolderId) this.record.set(folder);
      // The list of groups isn't loaded from the server.
      const subFolders = record?.subFolders?.map((one) =>
        one.sessionFolderId === id ? folder : one,
      );
      if (record && subFolders) this.record.set({ ...record, subFolders });
    });
    this.folders.deletedFolders.pipe(takeUntilDestroyed()).subscribe(({ sessionFolderId: id }) => {
      const record = this.record();
      const subFolders = record?.subFolders?.filter((one) => one.sessionFolderId !== id);
      if (record && subFolders) this.record.set({ ...record, subFolders });
    });
    this.destroyRef.onDestroy(() => this.contentsOf?.unsubscribe());
  }

  personalId(): number {
    return Number(this.user().user?.psfId);
  }

  /**
   * Id of the pupil whose items the folder shows. Folders opened from the home page show the same to
   * everybody.
   */
  private pupilId(): number | undefined {
    return this.isHub() ? undefined : this.account.currentUser().userProfile?.userProfileId;
  }

  /** Loads the folder as soon as the user is known. */
  begin(folderId: number | undefined, record?: SessionFolder, isHub = false): void {
    this.isHub.set(isHub);
    this.record.set(record);
    this.folderId = record?.sessionFolderId ?? folderId;
    this.account.loggedInUser
      .pipe(firstSignedInUser(), takeUntilDestroyed(this.destroyRef))
      .subscribe(({ user }) => {
        const isOther = !!this.folderId && Number(this.folderId) !== Number(user?.psfId);
        if (isOther && this.pupilId())
          void this.toasts.presentToastWithOptions('Pupils can’t open this folder');
        this.getParams();
      });
  }

  /** `fresh` loads the folder again even if it has been loaded. */
  getParams(fresh = false): void {
    if (this.folderId === HUB_CHOOSER) return;
    const { user } = this.account.currentUser();
    const pupil = this.pupilId();
    // Pupils see their own root folder at any address.
    const isRoot = !this.folderId || !!pupil;
    const id = Number(isRoot ? user?.psfId : this.folderId);
    this.isRoot.set(isRoot);
    this.sfId.set(id);
    if (isRoot) this.followSport(pupil);
    else if (!this.record()) this.recall(id);
    this.isLoading.set(true);
    this.hasFailed.set(false);
    if (!this.contentsOf) {
      this.contentsOf = this.folders.getFolders(id, pupil).subscribe((contents) => {
        if (contents) this.deliver(contents, id);
      });
      this.folders.renew(id, pupil);
    } else if (fresh) {
      this.folders.getFoldersGetFresh(id, pupil);
      if (!isRoot) this.lookUp();
    }
  }

  /** Loads changes from other devices without showing a spinner. */
  renew(): void {
    if (this.isRoot()) {
      this.show(this.delivered);
      this.askForWeek(this.sport());
    }
    const [id, pupil] = [this.sfId(), this.pupilId()];
    if (!id || !this.folders.renew(id, pupil)) return;
    if (!this.isRoot()) this.lookUp();
  }

  private deliver(contents: FolderContents, id: number): void {
    // Changes made on this device are already in the former record.
    const before = itemsIn(this.delivered);
    this.show(contents);
    const listed = new Set(itemsIn(contents).map(keyOf));
    const removed = before.filter((item) => !listed.has(keyOf(item)));
    if (removed.length) this.removed.next(removed);
    this.isLoading.set(false);
    this.hasFailed.set(false);
    if (!this.record()?.folderName && this.lookingUp.closed) this.lookUp(id);
  }

  /** Loads the folder's record again, for example after its shares have changed. */
  lookUp(id = this.sfId()): void {
    this.lookingUp = this.api
      .getKv<{ folder?: SessionFolder } | null>('drills/Docs/FindFolder.do', { sfId: id })
      .pipe(
        catchError(() => of(null)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((reply) => {
        if (!reply?.folder) return;
        const { bespokeClass } = this.record() ?? {};
        this.record.set({ ...(bespokeClass && { bespokeClass }), ...reply.folder });
      });
  }

  /** Uses the folder's record from the previous page, or from before a reload. */
  private recall(id: number): void {
    const isMatch = (folder?: SessionFolder) => Number(folder?.sessionFolderId) === id;
    const last = this.folders.getFolder;
    if (isMatch(last)) return this.record.set(last);
    const { owner, folder } = storedFolder() ?? {};
    if (owner === ownerOf(this.user()) && isMatch(folder)) this.record.set(folder);
    // The user's rights may have changed since.
    this.lookUp(id);
  }

  // --- Extras in the root folder ---------------------------------------------------------------

  /**
   * Shows the contents. In the root folder, adds the webinars and the free plan. In a folder with
   * cards, the free plan is not added as soon as it has loaded, because that would move them while
   * the user taps.
   */
  private show(contents: FolderContents | undefined): void {
    this.delivered = contents;
    this.whole.set(contents && this.isRoot() ? this.withExtras(contents) : contents);
  }

  private withExtras(contents: FolderContents): FolderContents {
    const { folders = [], sessions = [] } = contents;
    const { sportCodeId } = this.sport();
    const free = this.freeSession?.sportCodeId === sportCodeId ? this.freeSession : undefined;
    const webinars = this.folders.getWebinarFolderBySportId(sportCodeId);
    const hasFree = sessions.some((plan) => plan.sessionEntityId === free?.sessionEntityId);
    const hasWebinars = folders.some(
      (folder) => Number(folder.sessionFolderId) === webinars?.sessionFolderId,
    );
    return {
      ...contents,
      folders: webinars && !hasWebinars ? [webinars, ...folders] : folders,
      sessions: free && !hasFree ? [...sessions, free] : sessions,
    };
  }

  /** Requests the sport's plans of this week. The reply also says which plan is free. */
  private askForWeek(sport: Sport): void {
    if (sport.sportCodeId) this.folderSports.getSOW(sport);
  }

  private followSport(pupil: number | undefined): void {
    if (this.followsSport) return;
    this.followsSport = true;
    this.followFreeSession();
    const { currentSport } = this.account.sportService;
    currentSport
      .pipe(
        filter((sport) => !!sport.sportCodeId),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((sport) => {
        this.askForWeek(sport);
        if (this.delivered) this.folders.getFoldersGetFresh(this.sfId() ?? 0, pupil);
      });
  }

  /**
   * Loads the plan that the sport's library offers for free this week. If the user leaves the
   * folder and returns before the plan has arrived, it is not requested a second time.
   */
  private followFreeSession(): void {
    this.folderSports.sessionOfWeek
      .pipe(
        map((week) => {
          const { sportCodeId, data } = (week ?? {}) as Partial<FolderSport>;
          return { sportCodeId, seId: data?.freeSession?.sessionEntityId };
        }),
        filter(({ sportCodeId }) => sportCodeId === this.sport().sportCodeId),
        filter(({ seId }) => !!seId && seId !== this.freeSessionId),
        switchMap(({ sportCodeId, seId }) => {
          this.freeSessionId = seId;
          return this.api.getKv<FolderPlan | null>('drills/JSON/Session.do', { seId }).pipe(
            catchError(() => of(null)),
            map(
              (plan): FolderPlan | null =>
                plan && { ...plan, sportCodeId, receivedFrom: true, freeSession: true },
            ),
          );
        }),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((plan) => {
        if (plan) this.freeSession = plan;
        else this.freeSessionId = undefined;
        const { folders, items } = this.contents() ?? {};
        if (!folders?.length && !items?.length) this.show(this.delivered);
      });
  }

  /**
   * Stores the folder's record, so that its name appears at once after a reload. The page also
   * reloads after a sign-out, in this tab or another, when the next user must not find it.
   */
  store(): void {
    const owner = ownerOf(this.user());
    if (!owner || isSignedOut()) return;
    const stored: StoredFolder = { owner, folder: this.record() };
    safeLocalStorage.write(LAST_FOLDER, JSON.stringify(stored));
  }
}

const itemsIn = ({ media = [], sessions = [] }: FolderContents = {}): FolderItem[] => [
  ...sessions,
  ...media,
];

interface StoredFolder {
  /** The user who opened the folder. Another one may have signed in since, in another tab. */
  owner: string;
  folder: SessionFolder | undefined;
}

function storedFolder(): Partial<StoredFolder> | undefined {
  return readJson(safeLocalStorage.read(LAST_FOLDER) ?? '');
}
