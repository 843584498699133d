import { effect, inject, Injectable, signal, untracked } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Subscription } from 'rxjs';
import { ApiService } from '../core/api.service';
import { SETTINGS } from '../core/settings';
import { ToastService } from '../core/toast.service';
import type { ContentItem } from '../viewer/content-item';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { CommunityListing } from './community-listing';
import type { CommunitySketch } from './community-sketch';

/** Opens drawings beside the list, and keeps list and viewer in step. */
@Injectable()
export class CommunityViewer {
  private readonly api = inject(ApiService);
  private readonly server = inject(SETTINGS).productionServer;
  private readonly listing = inject(CommunityListing);
  private readonly split = inject(SplitViewComponent);
  private readonly toasts = inject(ToastService);

  /** Index of the drawing that the viewer shows. */
  readonly newIndex = signal(0);
  /**
   * Carries the index of the current drawing between the list and the viewer. Each viewer has its
   * own.
   */
  private swiperListener = new BehaviorSubject(0);
  private following: Subscription | undefined;
  /** Changes whenever the viewer shows another drawing. */
  private turn = {};
  private readonly content = new BehaviorSubject<ContentItem[]>([]);

  constructor() {
    effect(() => this.content.next([...this.listing.sketches()]));
  }

  /** Opens the drawing of a card. */
  open(index: number): void {
    if (!this.split.isOpen()) this.show(index);
    else this.swiperListener.next(index);
  }

  /**
   * Shows the drawing at an index, or `linked`, a drawing from a shared link that isn't in the
   * list.
   */
  private show(index: number, linked?: CommunitySketch): void {
    this.listing.keepOrder();
    this.following?.unsubscribe();
    this.swiperListener = new BehaviorSubject(linked ? -1 : index);
    this.following = this.swiperListener.subscribe((index) => this.follow(index));
    const others: ContentItem[] = [...this.listing.sketches()];
    void this.split.show({
      content: linked ? [{ contentType: 'SKETCH', content: linked }, ...others] : others,
      initialIndex: index,
      moreProps: { fromCommunity: true, urlSketch: !!linked },
      swiperListener: this.swiperListener,
      contentObservable: this.content,
    });
  }

  /**
   * Opens the drawing of a shared link, unless the user has opened something else while it loads.
   * Resolves to false if it isn't public any more, and shows a message then.
   */
  async openLinked(publishId: string, isWanted: () => boolean): Promise<boolean> {
    const index = this.listing
      .sketches()
      .findIndex(({ content }) => content.publishId === publishId);
    if (index >= 0) {
      this.show(index);
      return true;
    }
    const { turn } = this;
    const query = { id: publishId, fw: 'js' };
    const request = this.api.getKv<CommunitySketch | null>(`${this.server}/drills/OCB.do`, query);
    const sketch = await firstValueFrom(request).catch(() => undefined);
    if (!isWanted() || turn !== this.turn) return true;
    const exists = !!sketch?.customPracticeId;
    if (exists) this.show(0, sketch);
    else if (sketch === undefined) void this.toasts.presentToast('This drawing did not load');
    else void this.toasts.presentToast('This drawing is not here any more');
    return exists || sketch === undefined;
  }

  private follow(index: number): void {
    this.turn = {};
    this.newIndex.set(index);
    // Load more when one of the last two drawings is open.
    const isNearEnd = index > untracked(this.listing.sketches).length - 3;
    if (index >= 0 && isNearEnd) this.listing.loadMore();
  }
}
