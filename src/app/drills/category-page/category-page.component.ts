import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollableElement,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { IDrill } from '../../core/records/drill';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { injectIsPainted } from '../../ui/after-paint';
import { animateScroll } from '../../ui/animate-scroll';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../../ui/directives/row-keys.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { titleWindow } from '../../ui/page-title.service';
import { CleanNumbersFromTitlePipe } from '../../ui/pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { TextScale } from '../../ui/text-scale';
import type { SportCategory } from '../drill';
import { DrillsService } from '../drills.service';

const SCROLL_MS = 300;
/** Height of a drill's title and text in px. */
const TEXT_HEIGHT = 56;
/** Height of the rows rendered above and below the visible ones, in px. */
const RESERVE = 600;

/** Lists the drills of a category. The open drill is highlighted and scrolled into view. */
@Component({
  selector: 'app-category-page',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollableElement,
    CdkVirtualScrollViewport,
    CleanNumbersFromTitlePipe,
    CleanTextPipe,
    CloseMenuOnScrollDirective,
    DrillThumbComponent,
    FollowSizeDirective,
    IconComponent,
    PageMessageComponent,
    RouterLink,
    RowKeysDirective,
    TranslatePipe,
  ],
  templateUrl: './category-page.component.html',
  styleUrl: './category-page.component.scss',
})
export class CategoryPageComponent {
  private readonly router = inject(Router);
  private readonly service = inject(DrillsService);

  /** Undefined while loading. */
  readonly drills = input<IDrill[]>();
  /** Undefined while loading, null if there is no such category. */
  readonly cat = input<SportCategory | null>();
  readonly currentSport = input<Partial<SportDefinition>>({});
  readonly hasFailed = input(false);
  readonly retry = output<void>();

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  private readonly textScale = inject(TextScale).factor;
  protected readonly rowHeight = computed(
    () => TEXT_HEIGHT * this.textScale() + (this.isWide() ? 26 : 16),
  );
  protected readonly start = computed(() => ['/app/drills', this.currentSport().drillsDirectory]);
  protected readonly openDrillIndex = toSignal(this.service.getCurrentOpenDrillIndex(), {
    requireSync: true,
  });
  private readonly rows = viewChild<ElementRef<HTMLElement>>('rows');
  private readonly list = viewChild(CdkFixedSizeVirtualScroll);
  private readonly isPainted = injectIsPainted(this.rows);
  /** Shows the placeholder only if the list doesn't arrive at once. */
  protected readonly isLate = injectIsPainted();
  private halt = (): void => undefined;
  private lastHeight = 0;

  constructor() {
    titleWindow(() => this.cat()?.catTitle);
    afterRenderEffect(() => {
      const rows = this.rows()?.nativeElement;
      const index = this.openDrillIndex();
      if (rows) this.scrollTo(rows, index);
    });
    afterRenderEffect({
      // Runs after rendering. A change while the list is being rendered would misplace its rows.
      read: () => {
        // Start without extra rows, so that the page opens faster.
        const reserve = this.isPainted() ? RESERVE : 0;
        const { _scrollStrategy: drawing } = this.list() ?? {};
        const height = this.rowHeight();
        drawing?.updateItemAndBufferSize(height, reserve / 2, reserve);
        this.keepScrollPosition(height);
      },
    });
    inject(DestroyRef).onDestroy(() => {
      this.halt();
      this.service.setCurrentIndex(-1);
    });
  }

  /** Keeps the same drills in view when the height of the rows changes. */
  private keepScrollPosition(height: number): void {
    const before = this.lastHeight;
    this.lastHeight = height;
    const rows = this.rows()?.nativeElement;
    if (rows && before && before !== height) rows.scrollTop *= height / before;
  }

  /** Scrolls the open drill to the second row from the top. The first three drills don't scroll. */
  private scrollTo(rows: HTMLElement, index: number): void {
    if (index <= 2) return;
    this.halt();
    const top = (index - 1) * this.rowHeight();
    this.halt = animateScroll(rows, 'scrollTop', top, SCROLL_MS);
  }

  protected toCategories(): void {
    void this.router.navigate(this.start());
  }
}
