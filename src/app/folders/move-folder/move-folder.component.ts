/*
 * Shows the contents of one folder and moves the chosen item into it. The first page takes its
 * list from inputs, while pages pushed later load theirs from FoldersService; the flags
 * `fromMoveNav` and `backToBase` tell these cases apart. From them follow the folder shown, the
 * destination and the way back. The item to move is handed on unchanged from page to page. Moving
 * goes through FolderMover, and the page closes only once that has succeeded; a failure leaves it
 * open with a message.
 */
import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { UserAccountService } from '../../account/user-account.service';
import { isOthers, pupilIdOf } from '../../account/user-record';
import { joinUrl } from '../../core/http/addresses';
import { notSaved, failureMessage } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { injectErrorMessage } from '../../ui/error-message';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { FolderFormComponent, type FolderTexts } from '../add-folder/folder-form.component';
import { FolderMaker } from '../add-folder/folder-maker.service';
import { isForOthers, isViewOnly } from '../folder-rights';
import { isListed, sortFolders } from '../folders-home/folder-grid';
import { FoldersService } from '../folders.service';
import { OPTIONS_NAV } from '../options-modal/options-nav.component';
import { type FolderItem, isFolder, isPlan, type SessionFolder } from '../session-folder';
import { FolderMover } from './folder-mover.service';
import { isSameItem, type Movable } from './movable';

/**
 * A page for choosing where to move an item. Each page shows one folder; opening a subfolder adds
 * another page.
 */
@Component({
  selector: 'app-move-folder',
  imports: [
    BusyTextComponent,
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    FolderFormComponent,
    FollowSizeDirective,
    IconComponent,
    IonSpinner,
  ],
  templateUrl: './move-folder.component.html',
  styleUrl: './move-folder.component.scss',
})
export class MoveFolderComponent implements OnInit {
  /**
   * Stays the same on all pages, while `file` changes with the folder that is opened.
   */
  readonly fileToMove = input.required<Movable>();
  /**
   * The item to move on the first page, otherwise the folder shown; undefined for the root folder.
   */
  readonly file = input<Movable>();
  /** Contents of the open folder, for the first page. */
  readonly myFolders = input<SessionFolder[]>([]);
  readonly mySessionsAndDrills = input<FolderItem[]>([]);
  readonly parentFolder = input<SessionFolder>();
  /** Whether the first page shows the user's root folder. */
  readonly hasBase = input(true);
  /**
   * True on pages pushed for a subfolder; these have a page beneath them to return to.
   */
  readonly fromMoveNav = input(false);
  /**
   * True on the root folder's page, which is pushed when the user goes back from a first page that
   * showed a subfolder.
   */
  readonly backToBase = input(false);
  /** Id of the folder to which "MOVE HERE" moves the item. */
  readonly psfId = input<number>();

  private readonly folders = inject(FoldersService);
  private readonly maker = inject(FolderMaker);
  private readonly mover = inject(FolderMover);
  protected readonly close = injectClose();
  private readonly destroyRef = inject(DestroyRef);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly user = inject(UserAccountService).currentUser();

  /**
   * Only the first page gets its contents through inputs; a page with either flag has to load
   * them.
   */
  protected readonly isFirst = computed(() => !this.fromMoveNav() && !this.backToBase());
  /**
   * The root page comes first, then the id given by the opener. On a first page without an id, a
   * folder gets its present parent, while a plan or media item gets undefined, which moveFolder
   * takes as nowhere to move.
   */
  protected readonly destination = computed(() => {
    if (this.backToBase()) return Number(this.user.user?.psfId);
    const file = this.fileToMove();
    return this.psfId() ?? (isFolder(file) ? file.parentSessionFolderId : undefined);
  });
  /** Undefined while the folder loads. */
  private readonly listed = signal<Movable[] | undefined>(undefined);
  /**
   * Kept apart from `listed`, which is an empty list both after a failure and for an empty folder.
   */
  protected readonly hasFailed = signal(false);
  /** The item itself is left out, because it can't be moved into itself. */
  protected readonly fullData = computed(() =>
    this.listed()?.filter((one) => !isSameItem(one, this.fileToMove())),
  );
  /** The folder that is shown; undefined for the root folder. */
  private readonly shownFolder = computed(() => {
    // A first page inside a subfolder shows the parent of the item, not the item.
    if (this.isFirst() && !this.hasBase()) return this.parentFolder();
    const file = this.file();
    // `file` is the shown folder on pushed subfolder pages only. On the first page it is the item
    // to move, which may itself be a folder.
    return this.fromMoveNav() && file && isFolder(file) ? file : undefined;
  });
  /** Id of the folder that is shown. */
  private readonly shownId = computed(
    () =>
      this.destination() ?? Number(this.shownFolder()?.sessionFolderId ?? this.user.user?.psfId),
  );
  protected readonly folderName = computed(() =>
    this.isFirst() && !this.hasBase()
      ? (this.shownFolder()?.folderName ?? '')
      : this.shownFolder()?.folderName,
  );
  /**
   * The root folder has nothing above it, whether it is the first page or was pushed by going
   * back.
   */
  protected readonly canGoBack = computed(
    () => this.fromMoveNav() || (this.isFirst() && !this.hasBase()),
  );

  protected readonly showAddFolder = signal(false);
  protected readonly isAdding = signal(false);
  protected readonly moveButtonLoading = signal(false);
  protected readonly problem = injectErrorMessage();
  protected readonly isFolder = isFolder;
  protected readonly isPlan = isPlan;
  private readonly form = viewChild(FolderFormComponent);

  constructor() {
    // The form exists only while it is shown, so the effect runs again when the query finds it and
    // focuses it after rendering.
    afterRenderEffect(() => this.form()?.focus());
  }

  /**
   * Inputs are not set in the constructor yet, and reading the required one there would throw.
   */
  ngOnInit(): void {
    if (this.isFirst()) this.listed.set([...this.myFolders(), ...this.mySessionsAndDrills()]);
    else this.loadFolders();
  }

  private loadFolders(): void {
    // Kept in a constant, so that a later failure is compared with the folder that was asked for.
    const id = this.shownId();
    const pupil = this.backToBase() ? pupilIdOf(this.user) : undefined;
    // Undefined marks the list as loading, and tells the failure handler below that no contents
    // have arrived.
    this.listed.set(undefined);
    this.folders
      .getFolders(id, pupil)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((contents) => {
        // Without contents the list stays as it is, still loading unless a failure has ended that.
        if (!contents) return;
        const { folders = [], media = [], sessions = [] } = contents;
        // Clears the message only if loading had failed, so that one about adding or moving stays.
        if (this.hasFailed()) this.problem.show('');
        this.hasFailed.set(false);
        this.listed.set([...sortFolders(folders.filter(isListed)), ...sessions, ...media]);
      });
    this.folders.notLoaded.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((failed) => {
      // Failures are reported for other folders too. One for this folder is ignored if contents
      // are already listed, so they are not replaced by an empty list.
      if (failed.id !== id || this.listed()) return;
      this.listed.set([]);
      this.hasFailed.set(true);
      this.problem.show('What is in this folder could not be loaded.');
    });
  }

  protected isReadOnly(folder: SessionFolder): boolean {
    return isViewOnly(folder, this.user.user?.userAccountId);
  }

  /** Returns who else can open a folder, as a note after its name. */
  protected noteFor(folder: SessionFolder): string {
    // Comes first, so a public folder that the user can't change is marked as view only.
    if (this.isReadOnly(folder)) return ' (view only)';
    return folder.live ? ' (public)' : isForOthers(folder) ? ' (shared)' : '';
  }

  protected nameOf(one: Movable): string {
    return isFolder(one) ? one.folderName : one.title || 'Untitled';
  }

  protected pictureOf({ icon }: SessionFolder): string | undefined {
    return icon && joinUrl(this.mainServer, icon);
  }

  /**
   * Plans get negative ids, so that folder 5 and plan 5 have the different keys 5 and -5. Media
   * items are tracked by reference, so a new object counts as a new row.
   */
  protected byId = (_index: number, one: Movable): unknown =>
    isFolder(one) ? one.sessionFolderId : isPlan(one) ? -one.sessionEntityId : one;

  // --- Navigation ---------------------------------------------------------------------------

  private stack(): HTMLIonNavElement | null {
    // Null if the navigation element is not in the document; the callers then do nothing.
    return document.getElementById(OPTIONS_NAV) as HTMLIonNavElement | null;
  }

  protected goToFolder(folder: SessionFolder): void {
    // The new page shows `folder` and, through `psfId`, also moves the item there.
    void this.stack()?.push(MoveFolderComponent, {
      file: folder,
      fileToMove: this.fileToMove(),
      fromMoveNav: true,
      hasBase: true,
      psfId: folder.sessionFolderId,
      parentFolder: this.file(),
    });
  }

  protected goBack(): void {
    if (this.fromMoveNav()) {
      void this.stack()?.pop();
      return;
    }
    // The first page has no page beneath it, so the root folder is pushed as a new one, with the
    // animation for going back.
    const params = { hasBase: true, backToBase: true, fileToMove: this.fileToMove() };
    void this.stack()?.push(
      MoveFolderComponent,
      { ...params, fromMoveNav: false },
      { direction: 'back' },
    );
  }

  // --- Changes ------------------------------------------------------------------------------

  protected async addFolder(texts: FolderTexts): Promise<void> {
    this.isAdding.set(true);
    this.problem.show('');
    try {
      // Uses the shown folder, because the destination can be undefined on the first page.
      await this.maker.add(texts, this.shownId());
      this.showAddFolder.set(false);
      // The first page's list was copied from its inputs, which a new folder does not change.
      if (this.isFirst()) this.loadFolders();
    } catch (error) {
      this.problem.show(notSaved(error, 'folder'));
    } finally {
      this.isAdding.set(false);
    }
  }

  protected async moveFolder(): Promise<void> {
    // Read together before the first wait, so the move works with the values from when the button
    // was pressed.
    const [destination, file, folder] = [this.destination(), this.fileToMove(), this.shownFolder()];
    // Stops at a missing id, including the NaN that a missing root id becomes, and at a second
    // press during a move.
    if (!destination || this.moveButtonLoading()) return;
    this.moveButtonLoading.set(true);
    this.problem.show('');
    try {
      // Tells the mover whether others can open the destination, which decides the text for
      // received plans.
      await this.mover.move(file, destination, !!folder && isForOthers(folder));
      void this.close();
    } catch (error) {
      // Received plans are left out, because moving one moves only the user's own link to it, so
      // the author's access is no likely reason.
      const hasAuthor = isOthers(file, this.user) && !('receivedFrom' in file && file.receivedFrom);
      const refused = hasAuthor
        ? 'It could not be moved here. Its author may not have access to this folder.'
        : 'It could not be moved here.';
      this.problem.show(failureMessage(error, refused, 'it was moved'));
    } finally {
      this.moveButtonLoading.set(false);
    }
  }
}
