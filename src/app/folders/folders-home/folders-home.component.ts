import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollableElement,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  untracked,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { injectUser } from '../../account/signed-in';
import { joinUrl } from '../../core/http/addresses';
import { whenReturned } from '../../core/offline.service';
import { SETTINGS } from '../../core/settings';
import { PendingFileRowsComponent } from '../../sketches/pending-file-rows';
import { UploaderService } from '../../sketches/uploads/uploader.service';
import { animateScroll } from '../../ui/animate-scroll';
import { BackToTopDirective } from '../../ui/directives/back-to-top.directive';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { titleWindow } from '../../ui/page-title.service';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { injectTouch, WIDE } from '../../ui/screen-width';
import { AddFabComponent } from '../add-folder/add-fab.component';
import { FoldersService } from '../folders.service';
import { type FolderItem, keyOf, type SessionFolder } from '../session-folder';
import { CardSize } from './card-size';
import { FolderActions } from './folder-actions';
import { FolderCardComponent } from './folder-card.component';
import { type GridCell, gridRows, type GridRow } from './folder-grid';
import { FolderView } from './folder-view';
import { ItemOpener } from './item-opener';
import { OpenFolder } from './open-folder';

const ROW_HEIGHT = 180;
const OPENING_PAUSE = 800;
const SCROLL_MS = 400;

/**
 * One folder as a grid of cards. The folders tab has one such page for each folder on the way to
 * the open one. The home page opens it for folders of a group or of Kestrova.
 */
@Component({
  selector: 'app-folders-home',
  imports: [
    AddFabComponent,
    BackToTopDirective,
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollableElement,
    CdkVirtualScrollViewport,
    CloseMenuOnScrollDirective,
    FolderCardComponent,
    FollowSizeDirective,
    IconComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    IonSelect,
    IonSelectOption,
    IonSpinner,
    NgTemplateOutlet,
    PageMessageComponent,
    PendingFileRowsComponent,
    SafePipe,
    TranslatePipe,
  ],
  providers: [CardSize, FolderActions, FolderView, ItemOpener, OpenFolder],
  host: {
    '(window:beforeunload)': 'open.store()',
    '(window:focus)': 'onReturn()',
  },
  templateUrl: './folders-home.component.html',
  styleUrl: './folders-home.component.scss',
})
export class FoldersHomeComponent {
  /**
   * Set by the home page: the folder, and the id of the first folder that was opened from there.
   */
  readonly folder = input<SessionFolder>();
  readonly sportHub = input(false);
  readonly sportHubRootId = input(-1);

  /**
   * Set by the folders tab: the folder's id from the address, and the address of the parent folder.
   */
  readonly folderId = input<number>();
  /** The item in the address, each time it is to be opened. */
  readonly item = input<{ id: string }>();
  private readonly awaited = linkedSignal(() => this.item());
  readonly parentAddress = input('/app/folders');
  /** Whether this page is visible. */
  readonly isShown = input(true);

  protected readonly open = inject(OpenFolder);
  protected readonly size = inject(CardSize);
  protected readonly view = inject(FolderView);
  protected readonly actions = inject(FolderActions);
  private readonly opener = inject(ItemOpener);
  private readonly folders = inject(FoldersService);
  private readonly uploader = inject(UploaderService);
  private readonly router = inject(Router);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  protected readonly rowHeight = ROW_HEIGHT;
  /** Placeholders for three rows of cards while the folder loads. */
  protected readonly shapes = computed(() => [
    ...Array(this.size.width() && 3 * this.size.columns()).keys(),
  ]);
  protected readonly viewData = computed(() =>
    gridRows(
      { folders: this.view.folders(), items: this.view.items() },
      this.view.filter(),
      this.size.columns(),
    ),
  );
  protected readonly cardCount = computed(() =>
    this.viewData().reduce((count, { cells }) => count + cells.length, 0),
  );
  protected readonly isEmptyFolder = computed(() => {
    const { folders, items } = this.open.contents() ?? {};
    return !folders?.length && !items?.length;
  });
  private readonly activeRow = computed(() => {
    const shown = this.opener.shownItem();
    return shown === undefined
      ? undefined
      : this.viewData().findIndex(({ cells }) => cells.some((cell) => this.isShownCell(cell)));
  });

  protected readonly isTouch = injectTouch();
  protected readonly isRefreshing = computed(() => !!this.open.contents() && this.open.isLoading());
  private refresher: HTMLIonRefresherElement | undefined;
  private readonly rows = viewChild<ElementRef<HTMLElement>>('rows');
  private readonly searchField = viewChild<ElementRef<HTMLElement>>('search');
  private haltScroll = (): void => undefined;
  private lastColumns = 0;

  protected readonly picture = computed(() => {
    const icon = this.open.record()?.icon;
    return icon && joinUrl(this.mainServer, icon);
  });
  private readonly user = injectUser();
  protected readonly canAdd = computed(
    () => !!this.open.contents() && this.open.canAdd() && !this.user().user?.isStudentUser,
  );
  /** Files that are being uploaded to this folder. */
  protected readonly pendingFiles = computed(() => {
    const id = this.open.sfId();
    return id ? this.uploader.getFolderPendingUploads(id) : undefined;
  });
  protected readonly canGoBack = computed(() => {
    const record = this.open.record();
    if (this.sportHub()) return record?.sessionFolderId !== this.sportHubRootId();
    return !this.open.isRoot() && !!this.folderId();
  });

  constructor() {
    titleWindow(() => (this.open.homeFolder() ? undefined : this.open.record()?.folderName));
    // The inputs are set when this first runs. Later changes are ignored, because a page always
    // shows the same folder.
    let hasBegun = false;
    effect(() => {
      const [folderId, folder] = [this.folderId(), this.folder()];
      if (hasBegun) return;
      hasBegun = true;
      untracked(() => this.open.begin(folderId, folder, this.sportHub()));
    });
    effect((onCleanup) => {
      const item = this.awaited();
      if (!item || !this.isShown() || !this.open.contents()) return;
      const timer = untracked(() => this.openNamed(Number(item.id)));
      onCleanup(() => clearTimeout(timer));
    });
    effect(() => {
      if (this.open.isLoading()) return;
      void this.refresher?.complete();
      this.refresher = undefined;
    });
    effect(() => {
      const isShown = this.isShown();
      untracked(() => (isShown ? this.onReturn() : this.leave()));
    });
    effect(() => {
      const columns = this.size.columns();
      untracked(() => this.keepScrollPosition(columns));
    });
    afterRenderEffect(() => {
      // Don't scroll when only the list changes: the user may be looking for a new item at its top.
      this.opener.shownItem();
      this.size.columns();
      untracked(() => this.scrollToRow(this.activeRow()));
    });
    afterRenderEffect(() => {
      if (this.isShown()) untracked(() => this.goOnSearching());
    });
    whenReturned(() => this.onReturn());
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  protected onReturn(): void {
    if (this.isShown() && document.visibilityState === 'visible') this.open.renew();
  }

  /** When the user returns to search results, focuses the search field. */
  private goOnSearching(): void {
    if (this.view.searchTerm() && innerWidth >= WIDE)
      this.searchField()?.nativeElement.focus({ preventScroll: true });
  }

  /** Applies a pending search now, so that it doesn't affect another page. */
  private leave(): void {
    if (this.view.loadingSearch()) this.view.applySearch();
  }

  protected goBack(event: Event): void {
    if (this.sportHub()) void (event.target as HTMLElement).closest('ion-nav')?.pop();
    else void this.router.navigateByUrl(this.parentAddress());
  }

  /** Returns to the first page of the home tab. */
  protected close(): void {
    void this.host.closest('ion-nav')?.popToRoot();
  }

  protected doRefresh(control?: HTMLIonRefresherElement): void {
    this.refresher = control;
    this.open.getParams(true);
    // The home page's list of folders is not loaded from the server, so there is nothing to wait
    // for.
    if (!this.open.isLoading()) void control?.complete();
  }

  protected byRowIndex = (_index: number, row: GridRow): number => row.rowIndex;

  // --- Opening ------------------------------------------------------------------------------

  protected openCell(cell: GridCell): void {
    this.awaited.set(undefined);
    if (cell.type === 'folder') this.goToFolder(cell.item);
    else void this.openItem(cell.item);
  }

  private async openItem(item: FolderItem): Promise<void> {
    const [list, folder] = [this.view.items(), this.open.record()];
    if (!this.sportHub()) await this.opener.open(item, list);
    else if (folder) await this.opener.openOver(item, list, folder);
  }

  /** Opens the item from the address as soon as the folder's contents include it. */
  private openNamed(id: number): ReturnType<typeof setTimeout> | undefined {
    const isNamed = (item: FolderItem) =>
      ('sessionEntityId' in item && Number(item.sessionEntityId) === id) ||
      ('customPracticeId' in item && Number(item.customPracticeId) === id);
    const item = this.view.ordered().find(isNamed);
    if (!item) return undefined;
    // The user may have searched the folder before making the item.
    if (!this.view.items().includes(item)) this.view.endSearch();
    return setTimeout(async () => {
      this.awaited.set(undefined);
      await this.openItem(item);
      this.opener.focusItem();
    }, OPENING_PAUSE);
  }

  private goToFolder(folder: SessionFolder): void {
    const parentClass = this.open.record()?.bespokeClass;
    if (this.sportHub()) {
      void this.pushFolder(folder, parentClass);
      return;
    }
    const isWebinar = [folder.bespokeClass, parentClass].includes('webinars');
    this.folders.getFolder =
      isWebinar && parentClass ? { ...folder, bespokeClass: parentClass } : folder;
    void this.router.navigateByUrl(`/app/folders/${folder.sessionFolderId}`);
  }

  private async pushFolder(folder: SessionFolder, parentClass: string | undefined): Promise<void> {
    const bespokeClass = parentClass === 'preseason' ? 'preseasonSub' : parentClass;
    await this.host.closest('ion-nav')?.push(FoldersHomeComponent, {
      folder: bespokeClass ? { ...folder, bespokeClass } : folder,
      sportHub: true,
      sportHubRootId: this.sportHubRootId(),
    });
  }

  // --- Following the viewer -----------------------------------------------------------------

  protected isShownCell(cell: GridCell): boolean {
    return cell.type === 'session' && keyOf(cell.item) === this.opener.shownItem();
  }

  /** Keeps the first visible card in view when the number of columns changes. */
  private keepScrollPosition(columns: number): void {
    const before = this.lastColumns;
    this.lastColumns = columns;
    const rows = this.rows()?.nativeElement;
    if (!rows || !before || before === columns) return;
    const firstRow = rows.scrollTop / ROW_HEIGHT;
    const row = Math.floor((Math.floor(firstRow) * before) / columns);
    afterNextRender(() => (rows.scrollTop = (row + (firstRow % 1)) * ROW_HEIGHT), {
      injector: this.injector,
    });
  }

  private scrollToRow(row: number | undefined): void {
    const rows = untracked(this.rows)?.nativeElement;
    if (!rows || row === undefined || row < 0) return;
    this.haltScroll();
    this.haltScroll = animateScroll(rows, 'scrollTop', row * ROW_HEIGHT, SCROLL_MS);
  }

  // --- Dialogs ------------------------------------------------------------------------------

  protected hasMenu({ item, type }: GridCell): boolean {
    const folder = this.open.record();
    if (this.sportHub() || !folder || folder.bespokeClass === 'webinars') return false;
    if (type !== 'folder') return !('freeSession' in item && item.freeSession);
    return item.bespokeClass !== 'webinars' && !this.open.readOnly();
  }
}
