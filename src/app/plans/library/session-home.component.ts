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
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { injectSport } from '../../account/signed-in';
import { takePress } from '../../core/focus/last-used-element';
import { whenReturned } from '../../core/offline.service';
import { animateScroll } from '../../ui/animate-scroll';
import { pictureHeight, PLAN_SHAPE } from '../../ui/cards/picture-shapes';
import { SessionCardComponent } from '../../ui/cards/session-card.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { BackToTopDirective } from '../../ui/directives/back-to-top.directive';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../../ui/directives/row-keys.directive';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { TextScale } from '../../ui/text-scale';
import { keepScrollPosition } from '../../viewer/result-grids/keep-scroll-position';
import { PlansService } from '../plans.service';
import { planAddress, type PublishedPlan } from '../published-plan';
import { SessionHomeService } from '../session-home.service';
import { byDate, byRating, tileRows, tilesInRow } from './plan-rows';

/** How long the grey placeholders are shown, in ms. */
const PLACEHOLDER_MS = 200;
const RESIZE_PLACEHOLDER_MS = 300;
const SORT_PLACEHOLDER_MS = 700;
const SCROLL_MS = 500;

const LIST_ROW = 130;
/** Height of the text below a tile's picture, with the gap to the next row, in px. */
const TILE_TEXT_HEIGHT = 170;

/** The library's plans of the current sport, as tiles or as a list. */
@Component({
  selector: 'app-session-home',
  imports: [
    BackToTopDirective,
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    CloseMenuOnScrollDirective,
    FollowSizeDirective,
    IconComponent,
    PageMessageComponent,
    RouterLink,
    RowKeysDirective,
    SanitiseTextPipe,
    SessionCardComponent,
    SessionThumbComponent,
    StarRowComponent,
    TranslatePipe,
  ],
  templateUrl: './session-home.component.html',
  styleUrls: [
    '../../ui/choices.scss',
    '../../ui/fields/search-field.scss',
    '../../ui/long-list.scss',
    './session-home.component.scss',
  ],
})
export class SessionHomeComponent {
  private readonly library = inject(SessionHomeService);
  private readonly plans = inject(PlansService);
  private readonly fab = inject(FabService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly sport = injectSport();
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly tileView = signal(true);
  /** Whether the list is sorted by rating, not by date. */
  protected readonly mostPop = signal(true);
  protected readonly searchTerm = signal('');
  /** Undefined until a list has loaded. */
  protected readonly sessionArray = signal<PublishedPlan[] | undefined>(undefined);
  protected readonly newIndex = toSignal(this.plans.currentOpenSessionIndex, {
    requireSync: true,
  });
  protected readonly hasFailed = toSignal(this.library.hasFailed, { requireSync: true });

  protected readonly width = signal(0);
  protected readonly tiles = computed(() => tilesInRow(this.width()));
  protected readonly rows = computed(() => tileRows(this.sessionArray() ?? [], this.tiles()));
  private readonly textScale = inject(TextScale).factor;
  protected readonly tileHeight = computed(
    () =>
      pictureHeight(this.width(), this.tiles(), PLAN_SHAPE) + TILE_TEXT_HEIGHT * this.textScale(),
  );
  protected readonly listHeight = computed(() => LIST_ROW * this.textScale());

  private readonly grid = computed(() =>
    this.tileView()
      ? { columns: this.tiles(), height: this.tileHeight() }
      : { columns: 1, height: this.listHeight() },
  );
  /** Index of the open plan, or of the one that was closed last. */
  private lastOpen = -1;

  private readonly isWaiting = signal(false);
  protected readonly loading = computed(
    () => !this.hasFailed() && (this.isWaiting() || !this.sessionArray()),
  );
  private readonly viewport = viewChild(CdkVirtualScrollViewport);
  private waiting: ReturnType<typeof setTimeout> | undefined;
  private following: Subscription | undefined;
  private scrolledTo = '';
  /**
   * Id of the plan that was open when the user last sorted the list. The list does not scroll to
   * it.
   */
  private openPlanAtSort: number | undefined;
  private stopScrolling = (): void => undefined;
  /** Whether there may be new plans, because the user was away. */
  private readonly mayBeOutdated = signal(false);

  constructor() {
    const sizes = new ResizeObserver(() => this.onWidthChanges(this.host.offsetWidth));
    sizes.observe(this.host);
    const code = computed(() => this.sport().sportCodeId);
    effect(() => {
      if (code()) untracked(() => this.load());
    });
    whenReturned(() => this.mayBeOutdated.set(true));
    effect(() => {
      // Another list would also replace the open plan, below which the user may be writing.
      if (this.mayBeOutdated() && this.newIndex() < 0) untracked(() => this.renew());
    });
    this.library.changedPlan.pipe(takeUntilDestroyed()).subscribe((changed) => {
      const isIt = ({ sessionEntityId }: PublishedPlan) =>
        sessionEntityId === changed.sessionEntityId;
      const shown = this.sessionArray();
      if (shown) this.show(shown.map((plan) => (isIt(plan) ? changed : plan)));
    });
    effect(() => {
      if (this.newIndex() >= 0) this.lastOpen = this.newIndex();
    });
    keepScrollPosition(this.viewport, this.grid, () => this.lastOpen);
    afterRenderEffect(() => this.updateScrollPosition());
    inject(DestroyRef).onDestroy(() => {
      sizes.disconnect();
      clearTimeout(this.waiting);
      this.following?.unsubscribe();
      this.stopScrolling();
    });
  }

  protected load(): void {
    const { sportCodeId, drillsDirectory = '' } = this.sport();
    if (!sportCodeId) return;
    this.following?.unsubscribe();
    this.sessionArray.set(undefined);
    this.following = this.library
      .getPlansList({ sportCodeId, drillsDirectory })
      .subscribe((list) => list && this.setFilteredItems());
  }

  private renew(): void {
    this.mayBeOutdated.set(false);
    const { sportCodeId, drillsDirectory = '' } = this.sport();
    if (sportCodeId) this.library.getPlansList({ sportCodeId, drillsDirectory });
  }

  private onWidthChanges(width: number): void {
    if (!width || width === this.width()) return;
    const isFirst = !this.width();
    this.width.set(width);
    if (!isFirst) this.showPlaceholders(RESIZE_PLACEHOLDER_MS);
  }

  protected search(term: string): void {
    this.stopScrolling();
    this.searchTerm.set(term);
    this.setFilteredItems();
  }

  private setFilteredItems(): void {
    this.showPlaceholders(PLACEHOLDER_MS);
    const order = this.mostPop() ? byRating : byDate;
    this.show(order(this.library.filterArray(this.searchTerm())));
  }

  protected orderByRating(): void {
    this.mostPop.set(true);
    this.sort(byRating);
  }

  protected orderByDate(): void {
    this.mostPop.set(false);
    this.sort(byDate);
  }

  private sort(order: typeof byDate): void {
    const shown = this.sessionArray();
    if (!shown) return;
    this.showPlaceholders(SORT_PLACEHOLDER_MS);
    // Sorting creates a new viewer, which would take the focus from the pressed button.
    takePress();
    this.show(order(shown));
    this.openPlanAtSort = this.plans.openPlanId;
    this.stopScrolling();
    this.viewport()?.scrollToOffset(0);
  }

  /** Shows the plans, and gives the viewer beside the list the same plans in the same order. */
  private show(plans: PublishedPlan[]): void {
    this.sessionArray.set(plans);
    this.plans.updateSessionArray(plans);
  }

  protected changeView(): void {
    this.tileView.update((isTiled) => !isTiled);
    this.openPlanAtSort = undefined;
    this.showPlaceholders(PLACEHOLDER_MS);
  }

  /** Shows grey placeholders for a moment, so that the cards don't visibly jump. */
  private showPlaceholders(ms: number): void {
    clearTimeout(this.waiting);
    this.isWaiting.set(true);
    this.waiting = setTimeout(() => this.isWaiting.set(false), ms);
  }

  protected address(plan: PublishedPlan): string | undefined {
    return planAddress(plan);
  }

  protected closeMenu(): void {
    this.fab.fabMessages.next('closeIfOpen');
  }

  /**
   * Scrolls the open plan's row to the top, except after sorting: then the list stays at its
   * beginning.
   */
  private updateScrollPosition(): void {
    const index = this.newIndex();
    const viewport = this.viewport();
    if (index < 0 || !viewport || this.loading()) return;
    // This also holds when the number of tiles in a row changes after sorting.
    if (this.plans.openPlanId === this.openPlanAtSort) return;
    const view = [this.plans.openPlanId, this.tileView(), this.tiles()].join();
    if (view === this.scrolledTo) return;
    this.scrolledTo = view;
    const [row, height] = this.tileView()
      ? [Math.floor(index / this.tiles()), this.tileHeight()]
      : [index, this.listHeight()];
    this.stopScrolling();
    const list = viewport.elementRef.nativeElement;
    this.stopScrolling = animateScroll(
      list,
      'scrollTop',
      Math.max(0, row * height - 10),
      SCROLL_MS,
    );
  }
}
