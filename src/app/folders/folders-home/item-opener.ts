import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { focusedField } from '../../core/focus/in-use';
import { titleIn } from '../../core/focus/last-used-element';
import { enter } from '../../core/focus/opened';
import { openDialogs } from '../../core/ionic/layers';
import { ToastService } from '../../core/toast.service';
import { ContentService } from '../../frame/content.service';
import { hasOpenParts } from '../../ui/open-parts';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ContentItem, ContentViewerParams } from '../../viewer/content-item';
import { SplitViewComponent } from '../../viewer/split-view/split-view.component';
import { type FolderItem, isPlan, keyOf, kindOf, type SessionFolder } from '../session-folder';
import { OpenFolder } from './open-folder';

/** Opens a folder's items in the viewer, and knows which one it shows. */
@Injectable()
export class ItemOpener {
  private readonly folder = inject(OpenFolder);
  private readonly heading = inject(ContentService);
  private readonly related = inject(RelatedNavModalService);
  /** Null when another section shows the folder. */
  private readonly split = inject(SplitViewComponent, { optional: true });
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  /** The viewer emits the index of its current item here. */
  private readonly swiperListener = new BehaviorSubject(0);
  private readonly index = toSignal(this.swiperListener, { requireSync: true });
  /**
   * The items of the latest viewer. Each viewer has a list of its own, because the one before may
   * still be saving a text.
   */
  private content = new BehaviorSubject<ContentItem[]>([]);
  private readonly params = signal<ContentViewerParams | undefined>(undefined);

  /**
   * Key of this page's item in the viewer, which a subfolder's page may have filled since. The index
   * would not do, because filtering and sorting change it.
   */
  readonly shownItem = computed(() => {
    const isOwn = !!this.params() && this.split?.latest() === this.params();
    const item = this.content.value[this.index()]?.content as FolderItem | undefined;
    return isOwn && this.split?.isOpen() && item ? keyOf(item) : undefined;
  });

  constructor() {
    this.folder.removedElsewhere
      .pipe(takeUntilDestroyed())
      .subscribe((items) => this.leaveRemoved(items));
  }

  private leaveRemoved(items: readonly FolderItem[]): void {
    // The user could lose a text that they are writing, also in an editor over the item.
    if (focusedField() || hasOpenParts() || openDialogs().length) return;
    for (const item of items) {
      if (keyOf(item) === this.shownItem())
        void this.toasts.presentToast(`This ${kindOf(item).toLowerCase()} is no longer here.`);
      this.leave(item);
    }
  }

  /** `list` contains all items that the user can swipe to. */
  async open(item: FolderItem, list: readonly FolderItem[]): Promise<void> {
    const initialIndex = Math.max(
      0,
      list.findIndex((one) => keyOf(one) === keyOf(item)),
    );
    this.content = new BehaviorSubject(contentOf(list));
    this.swiperListener.next(initialIndex);
    const params = {
      content: this.content.value,
      initialIndex,
      moreProps: { fromFolders: true },
      swiperListener: this.swiperListener,
      contentObservable: this.content,
    };
    this.params.set(params);
    await this.split?.show(params);
    // Back may have cancelled it.
    if (this.split?.isOpen()) this.heading.setHeading(this.folderName(), 'Folders');
  }

  private folderName(): string {
    if (this.folder.homeFolder()) return this.texts.instant('folder.home');
    return this.folder.record()?.folderName ?? '';
  }

  /**
   * Moves the focus to the item in the viewer. Call this if the user asked for it on another page or
   * in a dialog, because that has returned the focus to its own opener.
   */
  focusItem(): void {
    const viewer = document.querySelector<HTMLElement>('.rightFolderNav > :last-child');
    if (viewer && this.split?.isOpen() && !focusedField())
      enter(viewer, true, () => titleIn(viewer));
  }

  /** Closes the viewer if it shows this deleted item, or removes it from the viewer's list. */
  leave(item: FolderItem): void {
    if (keyOf(item) === this.shownItem()) this.split?.close();
    else
      this.content.next(
        this.content.value.filter(({ content }) => keyOf(content as FolderItem) !== keyOf(item)),
      );
  }

  /** Opens the item over the page, for folders opened from other sections. */
  async openOver(
    item: FolderItem,
    list: readonly FolderItem[],
    folder: SessionFolder,
  ): Promise<void> {
    const { MediaBrowserComponent } =
      await import('../../viewer/media-browser/media-browser.component');
    await this.related.show(MediaBrowserComponent, {
      relatedTo: { type: 'folder', folder },
      content: contentOf(list),
      initialIndex: Math.max(
        0,
        list.findIndex((one) => keyOf(one) === keyOf(item)),
      ),
    });
  }
}

function contentOf(list: readonly FolderItem[]): ContentItem[] {
  return list.map((content) => ({ contentType: isPlan(content) ? 'SESSION' : 'SKETCH', content }));
}
