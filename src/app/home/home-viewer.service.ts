import { computed, inject, Service, signal, type Type } from '@angular/core';
import { Subject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { afterNextPaint } from '../core/timing';
import type { SessionFolder } from '../folders/session-folder';
import { ContentService } from '../frame/content.service';
import { RightBarService } from '../frame/right-bar.service';
import { detailStack } from '../ui/detail-stack';
import { FabService } from '../ui/fab.service';
import type { ContentViewerParams } from '../viewer/content-item';
import { hubFolder } from './hub/hub-groups';

/** Opens items over or beside the home page. Ignores further taps while one is loading. */
@Service()
export class HomeViewerService {
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly fab = inject(FabService);
  private readonly heading = inject(ContentService);
  private readonly rightBar = inject(RightBarService);
  /** Set while an item is being opened. */
  private readonly opening = signal<{ isLoading: boolean } | undefined>(undefined);
  readonly isOpening = computed(() => !!this.opening());
  /** Emits when the last open item has closed, and no other one takes its place. */
  readonly closed = new Subject<void>();

  /**
   * Opens the content viewer, with `heading` as its title on a phone. With `isOver`, the user can
   * go back to the page below. Resolves to true when the viewer is open.
   */
  async open(params: ContentViewerParams, heading: string, isOver = false): Promise<boolean> {
    const viewer = async () =>
      (await import('../viewer/virtual-content-swiper.component')).VirtualContentSwiperComponent;
    const isOpen = await this.push(viewer, params, isOver);
    if (isOpen && !isOver) this.heading.setHeading(heading, 'home');
    return isOpen;
  }

  /** Opens a folder made by Kestrova or by a group. */
  openFolder(folder: SessionFolder): Promise<boolean> {
    const browser = import('../folders/folders-home.page');
    const params = { folder, sportHub: true, sportHubRootId: folder.sessionFolderId };
    return this.push(async () => (await browser).FoldersHomeComponent, params);
  }

  /** Opens the folder that the user's groups share, or else the user's own folders. */
  async openResources(): Promise<void> {
    const folder = hubFolder(this.account.currentUser().voucherGroups);
    if (!folder) this.fab.openTab('folders');
    else if (await this.openFolder(folder)) this.analytics.logEvent('opened_school_resources');
  }

  /** Stops opening an item. Returns false if it is already open. */
  cancel(): boolean {
    if (!this.opening()?.isLoading) return false;
    this.opening.set(undefined);
    return true;
  }

  private async push(
    page: () => Promise<Type<unknown>>,
    params: Record<string, unknown>,
    isOver = false,
  ): Promise<boolean> {
    const stack = detailStack('newsfeedNav');
    if (!stack || this.opening()) return false;
    const own = { isLoading: true };
    this.opening.set(own);
    const isCancelled = () => this.opening() !== own;
    try {
      // Show the press on the card first, because a slow phone needs time for the rest.
      await afterNextPaint();
      this.fab.fabMessages.next('closeIfOpen');
      const component = await page();
      if (isCancelled()) return false;
      this.rightBar.updateRightBar('closeClipboard');
      // On a wide screen, the new item replaces the one beside the feed.
      if (!isOver && (await stack.canGoBack())) await stack.popToRoot({ animated: false });
      if (isCancelled()) return false;
      own.isLoading = false;
      return await stack.push(component, params);
    } finally {
      if (!isCancelled()) this.opening.set(undefined);
    }
  }
}
