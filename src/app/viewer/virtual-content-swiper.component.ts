import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import type { BehaviorSubject, Observable, Subscription } from 'rxjs';
import { capitalizeName } from '../account/person-name';
import { UserAccountService } from '../account/user-account.service';
import { notifyOpened } from '../core/focus/opened';
import { PlayerRegistryService } from '../core/player-registry.service';
import { FooterNavService } from '../frame/footer-nav.service';
import { CarouselComponent, type SlideChange } from '../ui/carousel/carousel.component';
import { StepButtonsComponent } from '../ui/carousel/step-buttons.component';
import { ScrollVanishDirective } from '../ui/directives/scroll-vanish.directive';
import { FabService } from '../ui/fab.service';
import type { IconName } from '../ui/icon/icon-name';
import { IconComponent } from '../ui/icon/icon.component';
import { titleWindow } from '../ui/page-title.service';
import { SafePipe } from '../ui/pipes/safe.pipe';
import { injectMedia } from '../ui/screen-width';
import { capitalizeWords } from '../ui/texts';
import type { ContentItem, MoreProps, SlideRenderedEvent } from './content-item';
import { openerOf } from './return-to-list/openers';
import { ReturnToListService } from './return-to-list/return-to-list.service';
import { VIEWER_SECTIONS } from './sections';
import { SlideComponent } from './slides/slide.component';
import { SwipeHintService } from './swipe-hint.service';
import { contentSplicedWithAdverts, sameItems, withLinkedSketch } from './viewer-list';
import { ViewerTracking } from './viewer-tracking';

/**
 * Swipes can't start on these elements. While staff edit a question, a swipe could lose their
 * changes.
 */
const NO_SWIPE =
  'app-answers:has(app-edit-answer-text), app-display-practice, ion-fab, ion-fab-button, app-drills-related, button, lib-reel-player, .rich-text';

/** Icons for the kind of the shown item, for lists that mix kinds. */
const KIND_PICTURES: Record<string, string> = {
  session: './assets/gfx/icon-plansNewsfeed.svg',
  drill: './assets/gfx/sportsDrillsW.svg',
  community: './assets/gfx/publicMedia.svg',
};
const KIND_ICONS: Record<string, IconName> = { answer: 'fas-comments', profile: 'fas-user' };

/** The viewer in which every section opens its items. The user swipes from one to the next. */
@Component({
  selector: 'app-virtual-content-swiper',
  imports: [
    CarouselComponent,
    IconComponent,
    SafePipe,
    ScrollVanishDirective,
    SlideComponent,
    StepButtonsComponent,
    TranslatePipe,
  ],
  providers: [ViewerTracking],
  host: { '[class.darkGrey]': 'props().isSOW' },
  templateUrl: './virtual-content-swiper.component.html',
  styleUrl: './virtual-content-swiper.component.scss',
})
export class VirtualContentSwiperComponent {
  readonly content = input<ContentItem[]>([]);
  readonly initialIndex = input(0);
  readonly moreProps = input<MoreProps>();
  readonly swiperListener = input<BehaviorSubject<number>>();
  readonly contentObservable = input<Observable<ContentItem[]>>();

  private readonly account = inject(UserAccountService);
  private readonly players = inject(PlayerRegistryService);
  private readonly fab = inject(FabService);
  private readonly footer = inject(FooterNavService);
  private readonly returnToList = inject(ReturnToListService);
  private readonly hint = inject(SwipeHintService);
  private readonly tracking = inject(ViewerTracking);
  private readonly sections = inject(VIEWER_SECTIONS);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly isDesktop = inject(Platform).is('desktop');
  protected readonly noSwipe = NO_SWIPE;

  protected readonly props = computed((): MoreProps => this.moreProps() ?? {});
  /**
   * The list of the page that opened the viewer. It changes only if the page passes other items.
   */
  private readonly opened = computed(() => this.content(), { equal: sameItems });
  private readonly start = computed(() => {
    const items = this.opened();
    const index = untracked(this.initialIndex);
    const isPupil = this.account.currentUser().user?.isStudentUser;
    const hasAdverts = this.props().parentFolder && !isPupil && this.sections.slides.Advert;
    return hasAdverts ? contentSplicedWithAdverts(items, index) : { items, index };
  });
  /** The same list, including items loaded later. */
  private readonly list = linkedSignal(() => this.opened());
  /** The slides of the carousel: that list with adverts. */
  protected readonly pageContent = linkedSignal(() => this.start().items);
  /** The footer turns to the next slide, so a single one has none. */
  protected readonly hasFooter = computed(() => this.pageContent().length > 1);
  protected readonly initialPageIndex = computed(() => this.start().index);
  protected readonly pagination = computed(() => (this.list().length > 5 ? 'fraction' : 'bullets'));

  protected readonly carousel = viewChild(CarouselComponent<ContentItem>);
  protected readonly carouselElement = viewChild(CarouselComponent, {
    read: ElementRef<HTMLElement>,
  });
  /** Index of the active slide, the only one that loads its data, plays videos and reports. */
  readonly realIndex = signal(0);
  protected readonly preTransition = signal(true);
  private settling: ReturnType<typeof setTimeout> | undefined;
  private width = 0;
  private growth: Subscription | undefined;

  protected readonly showNavFooter = toSignal(this.footer.getNavFooter());
  protected readonly report = signal<SlideRenderedEvent>({});
  protected readonly isPaginationHidden = signal(false);

  private readonly opener = computed(() => openerOf(this.props()));
  /**
   * True if the viewer lies on a stack beside or over a list, and not in the section's own page.
   */
  protected readonly isOnStack = computed(() => !!this.opener()?.stack);
  protected readonly canReturnToList = computed(() => this.isOnStack() || !!this.opener()?.address);
  protected readonly hasBar = computed(() => this.canReturnToList() && !this.props().inAnswers);
  private readonly isWide = injectMedia('(width >= 768px)');
  /** True if the surrounding page already shows a heading and a back button. */
  protected readonly hasOwnHeader = computed(() => {
    const isInDrills = this.report().contentType === 'drill' && !this.isOnStack();
    return isInDrills || !!this.props().inPlans || this.isWide();
  });
  /** Short words are written small in titles, but not in people's names. */
  protected readonly heading = computed(() => {
    const { contentType, heading = '' } = this.report();
    return contentType === 'profile' ? capitalizeName(heading) : capitalizeWords(heading);
  });
  protected readonly kind = computed(() => {
    const kind = (this.isOnStack() && this.report().contentType) || '';
    return { picture: KIND_PICTURES[kind], icon: KIND_ICONS[kind] };
  });

  /** True if the viewer lies over another viewer on the same stack. */
  private isOver = false;

  constructor() {
    const destroyRef = inject(DestroyRef);
    titleWindow(() => this.report().heading);
    const hadFooter = !!this.showNavFooter();
    this.comeToFront();
    effect(() => this.hasFooter() && untracked(() => this.footer.setNavFooter(true)));
    effect(() => {
      // Scrolling up shows the footer again, even if the open item has none, so hide it here. Another
      // viewer over this one may need it.
      if (this.showNavFooter() && !this.hasFooter() && this.footer.viewers().at(-1) === this)
        untracked(() => this.footer.setNavFooter(false));
    });
    this.players.pauseCurent();
    const sizes = new ResizeObserver(([{ contentRect }]) => this.resized(contentRect.width));
    sizes.observe(this.host);
    effect((onCleanup) => {
      const listener = this.props().fromCommunity && this.swiperListener();
      const sub = listener && listener.subscribe((index) => this.followOpener(index));
      onCleanup(() => sub && sub.unsubscribe());
    });
    // The carousel also changes its slide without a move: at the start, and when its list changes.
    effect(() => {
      const index = this.carousel()?.index();
      if (index === undefined || index === this.realIndex()) return;
      untracked(() => this.onSlideChange({ index, previous: 0, dragged: false }));
    });
    destroyRef.onDestroy(() => {
      sizes.disconnect();
      this.growth?.unsubscribe();
      clearTimeout(this.settling);
      const { fromRelated, fromClipboard, inMediaBrowser } = this.props();
      this.footer.viewers.update((list) => list.filter((viewer) => viewer !== this));
      // Restores the footer if another viewer was below this one.
      const isDialog = fromRelated || fromClipboard || inMediaBrowser;
      this.footer.setNavFooter(!!(isDialog || this.isOver) && hadFooter);
      // An advert hides the floating menu, so show it again.
      if (this.report().contentType === 'Advert') this.fab.setVisilibility('visible', this);
    });
  }

  // --- Lifecycle on a navigation stack ------------------------------------------------------

  ionViewDidEnter(): void {
    this.isOver = this.host.previousElementSibling?.tagName === this.host.tagName;
    this.players.pauseCurent();
    this.growth?.unsubscribe();
    this.growth = this.contentObservable()?.subscribe((list) => this.grow(list));
  }

  ionViewDidLeave(): void {
    this.growth?.unsubscribe();
  }

  // --- The carousel -------------------------------------------------------------------------

  protected onSwiper(): void {
    this.players.pauseCurent();
    this.settling = setTimeout(() => this.preTransition.set(false), 200);
    void this.hint.show(this.host);
  }

  protected onSlideChange({ index, previous, dragged }: SlideChange): void {
    this.realIndex.set(index);
    if (dragged || previous > 0) this.tracking.recordSwipe();
    this.players.pauseCurent();
    const moreProps = this.props();
    const isApart = moreProps.urlSketch && !moreProps.fromFolders;
    this.swiperListener()?.next(isApart ? index - 1 : index);
    void this.tracking.follow({
      index,
      content: this.list(),
      pageContent: this.pageContent(),
      moreProps,
    });
  }

  /**
   * Shows the slide that the community page asks for by its index in its own list. That list lacks
   * a sketch opened by link.
   */
  private followOpener(index: number | undefined): void {
    if (index === undefined || index < 0) return;
    this.slideTo(this.props().urlSketch ? index + 1 : index);
  }

  /** Shows an item by its index in the opener's list. */
  show(index: number): void {
    const slide = this.pageContent().indexOf(this.opened()[index]);
    if (this.carousel() && slide !== this.carousel()?.index()) notifyOpened(this.host);
    this.slideTo(slide);
  }

  slideTo(index: number | undefined): void {
    if (index !== undefined && index >= 0) untracked(() => this.carousel()?.slideTo(index));
  }

  prev(): void {
    this.carousel()?.prev();
  }

  next(): void {
    this.carousel()?.next();
  }

  protected step(by: number): void {
    if (by > 0) this.next();
    else this.prev();
  }

  protected activeSlideProps(event: SlideRenderedEvent): void {
    if (event.hideShowPagination) {
      this.isPaginationHidden.set(event.hideShowPagination === 'hidden');
    } else {
      const before = this.report().contentType;
      if (before === 'Advert') this.fab.setVisilibility('visible', this);
      else if (event.contentType === 'Advert') this.fab.setVisilibility('hidden', this);
      this.report.set(event);
    }
    this.tracking.slideReported(this.realIndex(), this.props());
  }

  private grow(published: ContentItem[]): void {
    const shown = this.pageContent();
    const list = this.props().urlSketch ? withLinkedSketch(published, shown) : published;
    const carousel = this.carousel();
    if (list.length < shown.length && this.props().fromFolders) this.shrink(list);
    if (!carousel || list.length <= shown.length) return;
    this.list.set(list);
    this.pageContent.set(list);
  }

  /** Removes a deleted item from the list, and goes on showing the same one. */
  private shrink(list: ContentItem[]): void {
    const index = list.indexOf(this.pageContent()[this.realIndex()]);
    if (index < 0) return;
    this.list.set(list);
    this.pageContent.set(list);
    this.carousel()?.slideTo(index, false);
  }

  private comeToFront(): void {
    const others = (list: readonly object[]) => list.filter((viewer) => viewer !== this);
    untracked(() => this.footer.viewers.update((list) => [...others(list), this]));
  }

  private resized(width: number): void {
    if (width === this.width) return;
    if (!this.width) {
      this.comeToFront();
      // The frame hides the footer when the user goes to another section.
      if (!this.isPaginationHidden()) this.footer.setNavFooter(this.hasFooter());
    }
    // A width of 0 means that another page covers this one, so an advert no longer hides the menu.
    if (this.report().contentType === 'Advert' && !width !== !this.width)
      this.fab.setVisilibility(width ? 'hidden' : 'visible', this);
    this.width = width;
    if (!width) this.players.pauseCurent();
  }

  // --- Way back ----------------------------------------------------------------------------

  protected back(): void {
    this.returnToList.stepBack(this.props(), this.host);
  }
}
