/*
 * Provides the state of the category column: which list to show, whether loading it failed, and
 * whether the sheet is out. The list and the failures come from DrillsService and are matched
 * against the current sport. The sheet's flag resets to false whenever isOpen changes, so opening
 * or leaving a category folds the sheet away. Toggling the sheet also moves the focus.
 */
import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollableElement,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import {
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { enter } from '../../core/focus/opened';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../../ui/directives/row-keys.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { categoriesAddress, DrillsService } from '../drills.service';
import { RecentDrillsSliderComponent } from '../recent/recent-drills-slider.component';

/** Height of a heading or category in px. */
const ROW = 44;

/**
 * Lists the sport's categories in a column. While a category is open, the list folds away and can
 * be opened as a sheet over it.
 */
@Component({
  selector: 'app-sport-categories',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollableElement,
    CdkVirtualScrollViewport,
    CloseMenuOnScrollDirective,
    FollowSizeDirective,
    IconComponent,
    PageMessageComponent,
    RecentDrillsSliderComponent,
    RouterLink,
    RowKeysDirective,
    TranslatePipe,
  ],
  templateUrl: './sport-categories.component.html',
  styleUrl: './sport-categories.component.scss',
  host: { '(keydown.escape)': 'closeSheet()' },
})
export class SportCategoriesComponent {
  private readonly drills = inject(DrillsService);
  private readonly router = inject(Router);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  /** True while a category is open beside the list. */
  readonly isOpen = input(false);
  readonly openFolder = input<string>();
  readonly retry = output<void>();

  protected readonly rowHeight = ROW;
  protected readonly sport = injectSport();
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  /** True while the sheet lies over an open category. */
  protected readonly wideList = linkedSignal({ source: this.isOpen, computation: () => false });

  private readonly published = toSignal(this.drills.getCurrentSportCategory());
  /**
   * With requireSync the signal has a value from the start, but the observable must emit on
   * subscription, or toSignal throws.
   */
  private readonly missing = toSignal(this.drills.getMissingLists(), { requireSync: true });
  /**
   * After a change of sport, the published list can still be the previous sport's. It is returned
   * only if the service's sport code matches the current one, and otherwise the result is
   * undefined, as before the first list.
   */
  protected readonly categories = computed(() => {
    const list = this.published();
    return this.drills.sportCatsSport === this.sport().sportCodeId ? list : undefined;
  });
  /**
   * A failure is recorded by address, so another sport's missing list doesn't mark this one as
   * failed.
   */
  protected readonly hasFailed = computed(() =>
    this.missing().includes(categoriesAddress(this.sport().drillsDirectory ?? '')),
  );

  private readonly strip = viewChild<ElementRef<HTMLElement>>('strip');
  private readonly back = viewChild<ElementRef<HTMLElement>>('back');

  /**
   * The flag changes first, because the focus target depends on it: the back button if the sheet
   * is now out, otherwise the strip. The target is passed as a function, so that the element is
   * looked up when it is needed and not before the view has changed.
   */
  protected toggleWide(): void {
    this.wideList.update((isOut) => !isOut);
    enter(this.host, true, () => (this.wideList() ? this.back : this.strip)()?.nativeElement);
  }

  /**
   * Handles Escape anywhere in the component. The check matters, because toggling a closed sheet
   * would open it.
   */
  protected closeSheet(): void {
    if (this.wideList()) this.toggleWide();
  }

  protected toCommunity(): void {
    void this.router.navigateByUrl('/app/community');
  }

  /**
   * Folds the sheet away without moving the focus, unlike closeSheet().
   */
  protected closeWide(): void {
    this.wideList.set(false);
  }
}
