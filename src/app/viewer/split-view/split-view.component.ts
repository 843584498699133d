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
import { idle, pause } from '../../core/pause';
import { ContentService } from '../../frame/content.service';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { LEAVING, type StackName } from '../../ui/detail-stack';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { SLIDE_MS } from '../../ui/lingering';
import { injectMedia, isNarrow, WIDE } from '../../ui/screen-width';
import { StepsBackService } from '../../ui/steps-back.service';
import type { ContentViewerParams } from '../content-item';
import { VIEWER_SECTIONS } from '../sections';
import { openerOf } from '../way-back/openers';
import type { DetailColumn } from './detail-column';
import { SearchBlankComponent } from './search-blank.component';
import { whenClosed } from './when-closed';

const loadViewer = () => import('../virtual-content-swiper.component');

/**
 * A section's list, and beside it, or over it on a phone, what was opened there. The list inside asks
 * for it with `inject(SplitViewComponent).show(params)`. A section that opens things by address puts
 * its own element with the attribute "detail" there, names no stack and listens to `closing`.
 */
@Component({
  selector: 'app-split-view',
  imports: [HeaderToolbarComponent, IconComponent, IonContent, IonNav],
  templateUrl: './split-view.component.html',
  styleUrls: ['./sliding-column.scss', './split-view.component.scss'],
})
export class SplitViewComponent {
  /** The section's service. */
  readonly column = input.required<Pick<DetailColumn, 'getChildRoot' | 'setChildRoot'>>();
  /** Of the phone's header. */
  readonly heading = input.required<string>();
  /** The class of the detail stack, by which the pages on it find their way out. */
  readonly stack = input<StackName>();
  /** The list is of the current sport: what was opened from it goes with it. */
  readonly isOfSport = input(false);
  /** Somebody wants to close what stands in the place of the stack. */
  readonly closing = output<void>();

  private readonly fab = inject(FabService);
  private readonly sections = inject(VIEWER_SECTIONS);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly nav = viewChild(IonNav, { read: ElementRef<HTMLIonNavElement> });
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly blank = SearchBlankComponent;
  protected readonly rootParams = {};

  private readonly childRoot = toSignal(
    toObservable(this.column).pipe(switchMap((column) => column.getChildRoot())),
    { initialValue: false },
  );
  /** While one item gives its place to the next, the column stays as it is. */
  private readonly isTurning = signal(false);
  private readonly wasOpen = signal(false);
  readonly isOpen = computed(() => this.childRoot() || (this.isTurning() && this.wasOpen()));
  /** What was tapped last, until it is there or is closed before that. */
  private readonly wanted = signal<ContentViewerParams | undefined>(undefined);
  /** From the tap on: the column itself slides in once its item is there. */
  private readonly isInUse = computed(() => this.isOpen() || !!this.wanted());

  constructor() {
    inject(StepsBackService).add({
      isOpen: this.isInUse,
      hasAddress: () => !this.stack(),
      isInFront: () => this.host.checkVisibility(),
      close: () => this.close(),
    });
    effect(() => {
      if (!this.isOpen() && !this.isTurning()) untracked(() => void this.emptyStack());
    });
    // An item that was to open may have put the name of its list there.
    const headings = inject(ContentService);
    whenClosed({ isOpen: this.isInUse }, () => {
      if (this.host.checkVisibility()) headings.setHeading(this.heading());
    });
    this.followSport();
    afterNextRender(() => {
      const stack = this.nav()?.nativeElement;
      if (!stack) return;
      // The pages on it have ways out of their own.
      stack.addEventListener(LEAVING, (event: Event) => {
        event.preventDefault();
        this.close();
      });
      // The first tap then opens as quickly as the next ones.
      void idle()
        .then(loadViewer)
        .catch(() => undefined);
    });
  }

  /** Opens the content viewer in the place of what is open; of several taps the last one counts. */
  async show(params: ContentViewerParams): Promise<void> {
    this.wanted.set(params);
    if (this.isTurning()) return;
    this.wasOpen.set(this.isOpen());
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
      if (isOther && untracked(this.isOfSport) && untracked(this.isInUse))
        untracked(() => this.close());
    });
  }

  private async push(params: ContentViewerParams): Promise<void> {
    const section = openerOf(params.moreProps)?.flag;
    const [{ VirtualContentSwiperComponent }] = await Promise.all([
      loadViewer(),
      // By which the viewer closes the column, at once, when it is left.
      section && this.sections.openers[section]?.(),
    ]);
    const stack = this.nav()?.nativeElement;
    if (!stack || this.wanted() !== params) return;
    await stack.popToRoot({ animated: false });
    await stack.push(VirtualContentSwiperComponent, params, { animated: false });
    if (this.wanted() !== params) {
      await stack.popToRoot({ animated: false });
      return;
    }
    this.column().setChildRoot('Open');
    this.wasOpen.set(true);
  }

  /** Some slides have no way out of their own. */
  close(): void {
    if (!this.stack()) return this.closing.emit();
    this.wanted.set(undefined);
    this.wasOpen.set(false);
    this.column().setChildRoot('Closed');
  }

  /** On a phone the column is seen leaving with what it shows. */
  private async emptyStack(): Promise<void> {
    const stack = this.nav()?.nativeElement;
    if (!(await stack?.canGoBack())) return;
    if (isNarrow()) await pause(SLIDE_MS);
    if (!this.isOpen() && !this.isTurning()) await stack?.popToRoot({ animated: false });
  }

  protected stackChanged(): void {
    const pages = this.nav()?.nativeElement.childElementCount;
    if (pages === 1 && !this.isTurning()) this.column().setChildRoot('Closed');
  }
}
