import { DestroyRef, EnvironmentInjector, inject, Injectable } from '@angular/core';
import { UserActionService } from '../account/user-action.service';
import { AnalyticsService } from '../core/analytics.service';
import { AppPlatformLocation } from '../core/app-platform-location';
import { isAppAddress } from '../core/http/own-addresses';
import type { ContentItem, MoreProps } from './content-item';
import { questionAddress } from './question-address';
import { type OpenerService, VIEWER_SECTIONS } from './sections';
import { planPath, variantId } from './viewer-list';

/** Fields of the shown records that hold an address. */
interface Addressed {
  linkHref?: string;
  pageName?: string;
  publishId?: string;
  publishedSessionUrl?: string;
  sportDetail?: { sportDirectory?: string };
}

export interface ShownSlide {
  index: number;
  /** The list of the page that opened the viewer. */
  content: ContentItem[];
  /** The same list with adverts. */
  pageContent: ContentItem[];
  moreProps: MoreProps;
}

/**
 * Updates the opener's list, the browser's address and the analytics when another slide is shown.
 */
@Injectable()
export class ViewerTracking {
  private readonly injector = inject(EnvironmentInjector);
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly sections = inject(VIEWER_SECTIONS);
  private readonly analytics = inject(AnalyticsService);
  private readonly userActions = inject(UserActionService);
  private readonly destroyRef = inject(DestroyRef);

  recordSwipe(): void {
    this.userActions.recordUserAction('slideContent');
  }

  async follow({ index, content, pageContent, moreProps }: ShownSlide): Promise<void> {
    const item = pageContent[index];
    const record = (content[index]?.content ?? {}) as Addressed;
    if (moreProps.parentFolder && item?.contentType !== 'Advert') {
      await this.followDrill(item, content, moreProps.parentFolder);
    }
    const page = planPath(record.publishedSessionUrl);
    if (moreProps.inAnswers) {
      const address = questionAddress(record.pageName);
      // An address that already leads to this question may also name the answer to scroll to.
      if (address && !location.pathname.endsWith(address)) this.showAddress(address);
      if (page !== undefined) this.analytics.trackPageView(`/app${page}`);
    }
    const { sportDirectory } = record.sportDetail ?? {};
    // The address of a shared link already leads to this drawing.
    const isLinked = location.pathname.endsWith(`/${record.publishId}`);
    if (moreProps.fromCommunity && sportDirectory && !isLinked) {
      this.showAddress(`/kv/app/community/${sportDirectory}`);
    }
    if (moreProps.inPlans) {
      const opener = await this.opener('inPlans');
      if (this.destroyRef.destroyed) return;
      opener?.setCurrentIndex?.(index);
      if (page !== undefined) {
        this.showAddress(`/kv/app${page}`);
        this.analytics.trackPageView(`/app${page}`);
      }
    }
    if (moreProps.fromNewsfeed || moreProps.isSOW) {
      this.analytics.logEvent('swiped_trending_content');
    }
  }

  private async followDrill(
    item: ContentItem,
    content: ContentItem[],
    category: string,
  ): Promise<void> {
    const drill = (item.content ?? {}) as Addressed;
    const index = content.findIndex((other) => variantId(other) === variantId(item));
    const opener = await this.opener('parentFolder');
    // The user may have returned to the category meanwhile.
    if (this.destroyRef.destroyed || location.pathname.endsWith(`/${category}`)) return;
    // Must come before the address changes, because the opener keeps the address of the previous
    // drill.
    opener?.setCurrentIndex?.(index);
    if (drill.linkHref) this.showAddress(`/kv/app/${drill.linkHref}`);
    const page = planPath(drill.publishedSessionUrl);
    this.analytics.trackPageView(page === undefined ? '/advertShown' : `/app${page}`);
  }

  slideReported(index: number, { fromActivity, fromNewsfeed, fromCommunity }: MoreProps): void {
    const feed =
      (fromActivity && 'activity') ||
      (fromNewsfeed && 'newsfeed') ||
      (fromCommunity && 'community');
    if (feed) this.analytics.trackFakePage(`/${feed}/${index}`);
  }

  /** The addresses come from records, so they may lead elsewhere. */
  private showAddress(address: string): void {
    if (isAppAddress(address)) this.platformLocation.show(address);
  }

  private async opener(flag: keyof MoreProps): Promise<OpenerService | undefined> {
    const service = await this.sections.openers[flag]?.();
    return service && this.injector.get(service);
  }
}
