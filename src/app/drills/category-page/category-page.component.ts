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
import type { SportDefinition } from '../../core/sports/sport-definition';
import { injectIsPainted } from '../../ui/after-paint';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { titleWindow } from '../../ui/page-title.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { RowKeysDirective } from '../../ui/directives/row-keys.directive';
import { glide } from '../../ui/glide';
import { CleanNumbersFromTitlePipe } from '../../ui/pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import type { IDrill } from '../../core/records/drill';
import type { SportCategory } from '../drill';
import { DrillsService } from '../drills.service';

const SCROLL_MS = 300;
/** So many px of rows lie ready above and below those in sight. */
const RESERVE = 600;

/** The drills of one category, however many; the open one stands out and stays in sight. */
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
    IconComponent,
    PageMessageComponent,
    RouterLink,
    RowKeysDirective,
  ],
  templateUrl: './category-page.component.html',
  styleUrl: './category-page.component.scss',
})
export class CategoryPageComponent {
  private readonly router = inject(Router);
  private readonly service = inject(DrillsService);

  /** Unset while they load. */
  readonly drills = input<IDrill[]>();
  /** Unset while it is looked up, null when there is none. */
  readonly cat = input<SportCategory | null>();
  readonly currentSport = input<Partial<SportDefinition>>({});
  readonly hasFailed = input(false);
  readonly askedAgain = output<void>();
  /** The row that was tapped. */
  readonly chosen = output<number>();

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly rowHeight = computed(() => (this.isWide() ? 82 : 72));
  protected readonly start = computed(() => ['/app/drills', this.currentSport().drillsDirectory]);
  protected readonly openDrillIndex = toSignal(this.service.getCurrentOpenDrillIndex(), {
    requireSync: true,
  });
  private readonly rows = viewChild<ElementRef<HTMLElement>>('rows');
  private readonly list = viewChild(CdkFixedSizeVirtualScroll);
  private readonly isPainted = injectIsPainted(this.rows);
  /** A list that comes at once needs nothing in its place. */
  protected readonly isLate = injectIsPainted();
  private halt = (): void => undefined;

  constructor() {
    titleWindow(() => this.cat()?.catTitle);
    afterRenderEffect(() => {
      const rows = this.rows()?.nativeElement;
      const index = this.openDrillIndex();
      if (rows) this.scrollTo(rows, index);
    });
    afterRenderEffect({
      // Amid a drawing of the list its rows would come to stand in the wrong place.
      read: () => {
        // None at first, so that a tap on the category is answered at once.
        const reserve = this.isPainted() ? RESERVE : 0;
        const { _scrollStrategy: drawing } = this.list() ?? {};
        drawing?.updateItemAndBufferSize(this.rowHeight(), reserve / 2, reserve);
      },
    });
    inject(DestroyRef).onDestroy(() => {
      this.halt();
      this.service.setCurrentIndex(-1);
    });
  }

  /** Brings the open drill to the second place from the top; the first three stay where they are. */
  private scrollTo(rows: HTMLElement, index: number): void {
    if (index <= 2) return;
    this.halt();
    const top = (index - 1) * this.rowHeight();
    this.halt = glide(rows, 'scrollTop', top, SCROLL_MS);
  }

  protected toCategories(): void {
    void this.router.navigate(this.start());
  }
}
