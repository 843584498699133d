import { computed, inject, Service, signal, type Type } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { ContentService } from '../frame/content.service';
import { RightBarService } from '../frame/right-bar.service';
import type { SessionFolder } from '../folders/session-folder';
import { FabService } from '../ui/fab.service';
import type { ContentViewerParams } from '../viewer/content-item';
import { detailStack } from '../ui/detail-stack';
import { hubFolder } from './hub/hub-groups';

/** Opens things from the home page on its stack; a second tap meanwhile opens nothing more. */
@Service()
export class HomeViewerService {
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly fab = inject(FabService);
  private readonly heading = inject(ContentService);
  private readonly rightBar = inject(RightBarService);
  /** What was tapped, until it is there. */
  private readonly opening = signal<{ isLoading: boolean } | undefined>(undefined);
  readonly isOpening = computed(() => !!this.opening());

  /**
   * Opens the content viewer; `heading` is the phone's. True once it is there. `isOver`: what is open
   * stays below it, for the way back.
   */
  async open(params: ContentViewerParams, heading: string, isOver = false): Promise<boolean> {
    const viewer = import('../viewer/virtual-content-swiper.component');
    const isOpen = await this.push(
      async () => (await viewer).VirtualContentSwiperComponent,
      params,
      isOver,
    );
    if (isOpen && !isOver) this.heading.setHeading(heading, 'home');
    return isOpen;
  }

  /** A folder that the house or a group made, with the way back to it. */
  openFolder(folder: SessionFolder): Promise<boolean> {
    const browser = import('../folders/folders-home.page');
    const params = { folder, sportHub: true, sportHubRootId: folder.sessionFolderId };
    return this.push(async () => (await browser).FoldersHomeComponent, params);
  }

  /** What the user's groups lend them; who gets nothing finds their own folders, where these live. */
  async openResources(): Promise<void> {
    const folder = hubFolder(this.account.currentUser().voucherGroups);
    if (!folder) this.fab.tabSetter.next('folders');
    else if (await this.openFolder(folder)) this.analytics.logEvent('opened_school_resources');
  }

  /** Gives up what was tapped; false when it has come to the stack already. */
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
    this.fab.fabMessages.next('closeIfOpen');
    try {
      const component = await page();
      if (isCancelled()) return false;
      this.rightBar.updateRightBar('closeClipboard');
      // On a wide screen the one beside the feed gives its place to the next.
      if (!isOver && (await stack.canGoBack())) await stack.popToRoot({ animated: false });
      if (isCancelled()) return false;
      own.isLoading = false;
      return await stack.push(component, params);
    } finally {
      if (!isCancelled()) this.opening.set(undefined);
    }
  }
}
