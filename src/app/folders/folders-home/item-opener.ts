import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject } from 'rxjs';
import { ContentService } from '../../frame/content.service';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ContentItem } from '../../viewer/content-item';
import { SplitViewComponent } from '../../viewer/split-view/split-view.component';
import { FoldersService } from '../folders.service';
import { type FolderItem, isPlan, keyOf, type SessionFolder } from '../session-folder';

/** Opens a folder's items in the viewer beside it, and tells which one the viewer shows. */
@Injectable()
export class ItemOpener {
  private readonly folders = inject(FoldersService);
  private readonly heading = inject(ContentService);
  private readonly related = inject(RelatedNavModalService);
  /** Folders that other sections show have none. */
  private readonly split = inject(SplitViewComponent, { optional: true });
  private readonly isDesktop = inject(Platform).is('desktop');

  /** The viewer reports here where it stands in the list that it was opened with. */
  private readonly swiperListener = new BehaviorSubject(0);
  private readonly index = toSignal(this.swiperListener, { requireSync: true });
  private readonly opened = signal<readonly FolderItem[]>([]);
  private readonly follows = signal(false);
  private readonly rightOpen = toSignal(this.folders.getChildRoot(), { requireSync: true });

  /** The item that the viewer shows; by the item itself, since filters and orders change its place. */
  readonly shownItem = computed(() =>
    this.follows() && this.rightOpen() ? keyOf(this.opened()[this.index()]) : undefined,
  );

  /** `list` is everything that the viewer can be swiped to. */
  async open(item: FolderItem, list: readonly FolderItem[], folder?: SessionFolder): Promise<void> {
    const initialIndex = Math.max(
      0,
      list.findIndex((one) => keyOf(one) === keyOf(item)),
    );
    this.opened.set(list);
    this.follows.set(true);
    if (this.isDesktop) this.swiperListener.next(initialIndex);
    await this.split?.show({
      content: contentOf(list),
      initialIndex,
      moreProps: { fromFolders: true, fromOther: true },
      swiperListener: this.swiperListener,
    });
    this.heading.setHeading(folder?.folderName ?? '', 'Folders');
  }

  /** Closes the column beside the list if it shows this item. */
  leave(item: FolderItem): void {
    if (keyOf(item) === this.shownItem()) this.split?.close();
  }

  /** Over the page, for folders that were opened from elsewhere. */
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
