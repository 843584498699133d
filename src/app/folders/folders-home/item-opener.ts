import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject, filter, firstValueFrom, race, timer } from 'rxjs';
import { ContentService } from '../../frame/content.service';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ContentItem, ContentViewerParams } from '../../viewer/content-item';
import { detailStack } from '../../ui/detail-stack';
import { FoldersService } from '../folders.service';
import { type FolderItem, isPlan, type SessionFolder } from '../session-folder';

/** Opens a folder's items in the viewer beside it, and tells which one the viewer shows. */
@Injectable()
export class ItemOpener {
  private readonly folders = inject(FoldersService);
  private readonly heading = inject(ContentService);
  private readonly related = inject(RelatedNavModalService);
  private readonly isDesktop = inject(Platform).is('desktop');

  /** The viewer reports here where it stands in the list that it was opened with. */
  private readonly swiperListener = new BehaviorSubject(0);
  private readonly index = toSignal(this.swiperListener, { requireSync: true });
  private readonly opened = signal<readonly FolderItem[]>([]);
  private readonly follows = signal(false);
  private readonly rightOpen = toSignal(this.folders.getChildRoot(), { requireSync: true });
  private isOpening = false;

  /** The item that the viewer shows; by the item itself, since filters and orders change its place. */
  readonly shownItem = computed(() =>
    this.follows() && this.rightOpen() ? keyOf(this.opened()[this.index()]) : undefined,
  );

  /** `list` is everything that the viewer can be swiped to. */
  async open(item: FolderItem, list: readonly FolderItem[], folder?: SessionFolder): Promise<void> {
    if (this.isOpening) return;
    this.isOpening = true;
    try {
      await this.show(item, list, folder);
    } finally {
      this.isOpening = false;
    }
  }

  private async show(
    item: FolderItem,
    list: readonly FolderItem[],
    folder?: SessionFolder,
  ): Promise<void> {
    const initialIndex = Math.max(
      0,
      list.findIndex((one) => keyOf(one) === keyOf(item)),
    );
    const viewer = import('../../viewer/virtual-content-swiper.component');
    await this.emptyStack();
    this.opened.set(list);
    this.follows.set(true);
    if (this.isDesktop) this.swiperListener.next(initialIndex);
    const params: ContentViewerParams = {
      content: contentOf(list),
      initialIndex,
      moreProps: { fromFolders: true, fromOther: true },
      swiperListener: this.swiperListener,
    };
    const { VirtualContentSwiperComponent } = await viewer;
    this.folders.setChildRoot('Open');
    // The column has its size from the next picture on.
    await new Promise(requestAnimationFrame);
    await detailStack('rightFolderNav')?.push(VirtualContentSwiperComponent, params);
    this.heading.setHeading(folder?.folderName ?? '', 'Folders');
  }

  /** A viewer that is left closes the column: the next one opens it again after that. */
  private async emptyStack(): Promise<void> {
    const stack = detailStack('rightFolderNav');
    if (!(await stack?.canGoBack())) return;
    const isLeft = this.folders.getChildRoot().pipe(filter((isOpen) => !isOpen));
    await stack?.popToRoot({ animated: false });
    await firstValueFrom(race(isLeft, timer(300)));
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

/** Tells plans and media apart, whose ids are counted alone. */
export function keyOf(item: FolderItem | undefined): string | undefined {
  if (!item) return undefined;
  return isPlan(item) ? `plan ${item.sessionEntityId}` : `media ${item.customPracticeId}`;
}
