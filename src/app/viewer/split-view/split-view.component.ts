import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonNav } from '@ionic/angular/ion-nav';
import { switchMap } from 'rxjs';
import { injectSport } from '../../account/signed-in';
import { idle, sleep } from '../../core/timing';
import { ContentService } from '../../frame/content.service';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { LEAVING, type StackName } from '../../ui/detail-stack';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { SLIDE_MS } from '../../ui/keep-while-closing';
import { injectMedia, isNarrow, WIDE } from '../../ui/screen-width';
import type { ContentViewerParams } from '../content-item';
import type { DetailColumn } from './detail-column';
import { SearchBlankComponent } from './search-blank.component';
import { whenClosed } from './when-closed';

const loadViewer = () => import('../virtual-content-swiper.component');

/**
 * Shows a section's list and the item opened from it: side by side, or one over the other on a
 * phone. The list opens items with `inject(SplitViewComponent).show(params)`. A section whose items
 * have their own addresses projects an element with the attribute "detail" instead, sets no `stack`
 * and handles `closing`.
 */
@Component({
  selector: 'app-split-view',
  imports: [HeaderToolbarComponent, IconComponent, IonContent, IonNav],
  templateUrl: './split-view.component.html',
  styleUrls: ['./sliding-column.scss', './split-view.component.scss'],
})
export class SplitViewComponent {
  /** The section's service, which knows whether the column is open. */
  readonly column = input.required<Pick<DetailColumn, 'getChildRoot' | 'setChildRoot'>>();
  /** Title of the phone's header. */
  readonly heading = input.required<string>();
  /** Class of the `ion-nav` for details, by which its pages find it. */
  readonly stack = input<StackName>();
  /**
   * True if the list depends on the current sport. The open item is then closed when the sport
   * changes.
   */
  readonly isOfSport = input(false);
  /**
   * Emits when the open item is closed, even if it has not appeared yet, but not when the sport
   * changes. Sections without a `stack` must then close the item themselves.
   */
  readonly closing = output<void>();

  private readonly fab = inject(FabService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly nav = viewChild(IonNav, { read: ElementRef<HTMLIonNavElement> });
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly blank = SearchBlankComponent;
  protected readonly rootParams = {};

  readonly isOpen = toSignal(
    toObservable(this.column).pipe(switchMap((column) => column.getChildRoot())),
    { initialValue: false },
  );
  /** True while one item replaces another. The column stays open meanwhile. */
  private readonly isTurning = signal(false);
  /** The item that was tapped last, until it is open or cancelled. */
  private readonly wanted = signal<ContentViewerParams | undefined>(undefined);
  /** What the list has asked the viewer to show last. */
  readonly latest = signal<ContentViewerParams | undefined>(undefined);
  /** True from the tap on, although the column slides in only when the item is ready. */
  private readonly isInUse = computed(() => this.isOpen() || !!this.wanted());

  constructor() {
    inject(BackNavigationService).add({
      isOpen: this.isInUse,
      hasAddress: () => !this.stack(),
      isInFront: () => this.host.checkVisibility(),
      close: () => this.close(),
    });
    effect(() => {
      if (!this.isOpen() && !this.isTurning()) untracked(() => void this.emptyStack());
    });
    // An item may have changed the heading.
    const headings = inject(ContentService);
    whenClosed({ isOpen: this.isInUse }, () => {
      if (this.host.checkVisibility()) headings.setHeading(this.heading());
    });
    this.followSport();
    afterNextRender(() => {
      const stack = this.nav()?.nativeElement;
      if (!stack) return;
      // Pages on the stack have their own buttons to close the column.
      stack.addEventListener(LEAVING, (event: Event) => {
        event.preventDefault();
        this.close();
      });
      // Preload the viewer, so that the first tap opens as quickly as the next ones.
      void idle()
        .then(loadViewer)
        .catch(() => undefined);
    });
  }

  /**
   * Opens items in the content viewer and replaces what was open. If the user taps several, only
   * the last one is opened.
   */
  async show(params: ContentViewerParams): Promise<void> {
    this.wanted.set(params);
    this.latest.set(params);
    if (this.isTurning()) return;
    this.isTurning.set(true);
    this.fab.fabMessages.next('closeIfOpen');
    try {
      for (let next = this.wanted(); next; next = this.wanted()) {
        await this.push(next);
        if (this.wanted() === next) this.wanted.set(undefined);
      }
    } finally {
      this.wanted.set(undefined);
      this.isTurning.set(false);
    }
  }

  private followSport(): void {
    const sport = injectSport();
    let before: number | undefined;
    effect(() => {
      const { sportCodeId } = sport();
      const isOther = !!before && before !== sportCodeId;
      before = sportCodeId;
      if (isOther && untracked(this.isOfSport)) untracked(() => this.fold());
    });
  }

  private async push(params: ContentViewerParams): Promise<void> {
    const { VirtualContentSwiperComponent } = await loadViewer();
    const stack = this.nav()?.nativeElement;
    if (!stack || this.wanted() !== params) return;
    await stack.popToRoot({ animated: false });
    await stack.push(VirtualContentSwiperComponent, params, { animated: false });
    if (this.wanted() !== params) {
      await stack.popToRoot({ animated: false });
      return;
    }
    this.column().setChildRoot('Open');
  }

  close(): void {
    this.closing.emit();
    if (this.stack()) this.fold();
  }

  private fold(): void {
    this.wanted.set(undefined);
    this.column().setChildRoot('Closed');
  }

  /** On a phone, the page is removed only after the column has slid out. */
  private async emptyStack(): Promise<void> {
    const stack = this.nav()?.nativeElement;
    if (!(await stack?.canGoBack())) return;
    if (isNarrow()) await sleep(SLIDE_MS);
    if (!this.isOpen() && !this.isTurning()) await stack?.popToRoot({ animated: false });
  }

  protected stackChanged(): void {
    const pages = this.nav()?.nativeElement.childElementCount;
    if (pages === 1 && this.isOpen() && !this.isTurning()) this.close();
  }
}
