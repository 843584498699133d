import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  signal,
  type Type,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonNav } from '@ionic/angular/ion-nav';
import { MenuController } from '@ionic/angular/menu-controller';
import { injectSport } from '../../../account/signed-in';
import { UserAccountService } from '../../../account/user-account.service';
import { openDialogs } from '../../../core/ionic/layers';
import { PlayerRegistryService } from '../../../core/player-registry.service';
import { FabService } from '../../../ui/fab.service';
import { injectMedia, injectTouch, isNarrow, WIDE } from '../../../ui/screen-width';
import { InTurnDirective, isSideMenuInUse } from '../../menus/in-turn.directive';
import { type RightBarMessage, RightBarService } from '../../right-bar.service';
import { FRAME_SECTIONS, SectionServices } from '../../sections';
import { RightMenuBlankComponent } from './right-menu-blank.component';
import { isTypingInPage, keepFocusInPage, keepPageInUse, letFocusGo } from './side-by-side';

type Panel = 'search' | 'clipboard';

/** From this window width in px on, the panel is beside the page. */
const BESIDE_PAGE_WIDTH = 1300;

/**
 * The panel at the right edge, with the search page or the clipboard. Screens open it through
 * `RightBarService`.
 */
@Component({
  selector: 'app-right-menu',
  imports: [InTurnDirective, IonMenu, IonNav],
  templateUrl: './right-menu.component.html',
  styleUrl: './right-menu.component.scss',
  host: {
    '(document:keydown.escape)': 'escape($event)',
    '(document:focusin)': 'closeIfCovering($event)',
  },
})
export class RightMenuComponent {
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly sections = inject(SectionServices);
  private readonly account = inject(UserAccountService);
  private readonly menus = inject(MenuController);
  private readonly fab = inject(FabService);
  private readonly stack = viewChild.required<unknown, ElementRef<HTMLIonNavElement>>(IonNav, {
    read: ElementRef,
  });
  private readonly menu = viewChild.required(IonMenu, { read: ElementRef });
  private readonly sport = injectSport();

  protected readonly rootRight = RightMenuBlankComponent;
  readonly rightBarSelected = signal<Panel | ''>('');
  readonly menuIsOpen = signal(false);
  protected readonly isTouch = injectTouch();
  protected readonly isBeside = injectMedia(`(width >= ${BESIDE_PAGE_WIDTH}px)`);
  /** Whether the panel has opened by itself. The page can still be used then. */
  private readonly isUnasked = signal(false);
  /**
   * Whether the panel covers the sections, which can't be used then. The frame's bars still can.
   */
  readonly coversPage = computed(() => {
    const isOpen = !!this.rightBarSelected() || this.menuIsOpen();
    return isOpen && !this.isBeside() && !this.isUnasked();
  });
  /**
   * The panel's last content. It stays while the panel is closed, because a swipe opens it again.
   */
  private lastPanel: Panel | '' = '';
  /**
   * Runs requests one after the other, because Ionic ignores those that come while the panel
   * moves.
   */
  private running = Promise.resolve();

  constructor() {
    const players = inject(PlayerRegistryService);
    effect(() => this.coversPage() && untracked(() => players.pauseCurent()));
    const isOverPage = injectMedia(`(width < ${WIDE}px)`);
    effect(() => {
      // The phone was turned sideways while the panel is open.
      if (!isOverPage() && untracked(this.menuIsOpen)) this.freePage();
    });
    effect((onCleanup) => {
      // Hides the floating menu from the panel's first movement.
      if (!(this.rightBarSelected() || this.menuIsOpen()) || !isOverPage()) return;
      this.fab.isPanelOver.set(true);
      onCleanup(() => this.fab.isPanelOver.set(false));
    });
    inject(RightBarService)
      .getRightBarMessages()
      .pipe(takeUntilDestroyed())
      .subscribe((message) => this.enqueue(() => this.answer(message)));
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (event instanceof NavigationStart && this.rightBarSelected() === 'clipboard') {
          this.enqueue(() => this.close());
        }
      });
  }

  private enqueue(work: () => Promise<void>): void {
    this.running = this.running
      .then(work)
      .catch((error) => console.error('The right-hand menu failed', error));
  }

  private async answer(message: RightBarMessage | undefined): Promise<void> {
    const isClipboard = this.rightBarSelected() === 'clipboard';
    switch (message) {
      case 'search':
        return this.toggleSearchBar();
      case 'clipboard':
        return isClipboard ? this.close() : this.open('clipboard');
      case 'openClipboard':
        return isClipboard ? undefined : this.open('clipboard');
      case 'showClipboard':
        // The panel would cover the field in which the user is typing.
        if (isClipboard || (!isNarrow() && !this.isBeside() && isTypingInPage())) return undefined;
        return this.open('clipboard', !isNarrow());
      case 'closeClipboard':
      case 'close':
        return this.close();
    }
  }

  private async toggleSearchBar(): Promise<void> {
    if (this.rightBarSelected() === 'search') return this.close();
    const search = await this.sections.get('search');
    const searchedHere = search?.lastSearchSportCodeId === this.sport().sportCodeId;
    if (this.pages.search && !(searchedHere && this.fab.currentTab.value !== 'search')) {
      return this.open('search');
    }
    this.fab.openTab('search');
  }

  /** Opens the panel. If the user didn't ask for it (`isUnasked`), the focus stays in the page. */
  private async open(panel: Panel, isUnasked = false): Promise<void> {
    const page = await this.pages[panel]?.();
    // Ionic would close the side menu, which the user is using.
    if (!page || isSideMenuInUse()) return;
    if (this.menuIsOpen()) await this.close();
    const menu = Object.assign(this.menu().nativeElement, { focusTrap: !isUnasked });
    // A search starts again. The clipboard stays as it was, and is only refreshed.
    const isOpen = panel === 'clipboard' && this.lastPanel === panel;
    this.isUnasked.set(isUnasked);
    this.select(panel);
    if (isOpen) this.refreshClipboard();
    else void this.show(page);
    await this.menus.enable(true, 'rightMenu');
    const stop = keepFocusInPage(menu, isUnasked);
    await this.menus.open('rightMenu');
    stop();
    if (!(await this.menus.isOpen('rightMenu'))) this.select('');
  }

  private refreshClipboard(): void {
    void this.sections.get('clipboard').then((clipboard) => clipboard?.refresh());
  }

  /** Shows a page in the panel, in place of the last one. */
  private async show(page: Type<unknown>): Promise<void> {
    const stack = this.stack().nativeElement;
    const hasOlder = (await stack.getLength()) > 1;
    await stack.push(page, {}, { animated: false });
    if (hasOlder) await stack.removeIndex(1);
  }

  private async close(): Promise<void> {
    this.select('');
    await this.menus.enable(true, 'rightMenu');
    const menu = this.menu().nativeElement;
    const isLeft = !menu.contains(document.activeElement);
    const stop = isLeft ? keepFocusInPage(menu, true) : undefined;
    await this.menus.close('rightMenu');
    stop?.();
  }

  private select(panel: Panel | ''): void {
    this.rightBarSelected.set(panel);
    if (panel) this.lastPanel = panel;
    document.documentElement.classList.toggle('clipboardOpen', panel === 'clipboard');
  }

  protected escape(event: Event): void {
    if (!this.menuIsOpen() || event.defaultPrevented || openDialogs().length) return;
    this.enqueue(() => this.close());
  }

  /** Closes a panel that has opened by itself when the Tab key reaches something that it may cover. */
  protected closeIfCovering({ target }: Event): void {
    if (!this.isUnasked() || !this.rightBarSelected() || this.isBeside()) return;
    if (target instanceof Element && target.matches('#tab-content :focus-visible'))
      this.enqueue(() => this.close());
  }

  protected opening(): void {
    if (!this.rightBarSelected()) {
      // The user is opening it by a swipe.
      this.select(this.lastPanel);
      if (this.lastPanel === 'clipboard') this.refreshClipboard();
    }
    if (!isNarrow()) keepPageInUse();
  }

  protected menuOpen(): void {
    this.menuIsOpen.set(true);
    // The user has cancelled a swipe that began to close it.
    if (!this.rightBarSelected()) this.select(this.lastPanel);
    if (!isNarrow()) this.freePage();
  }

  private freePage(): void {
    keepPageInUse();
    letFocusGo(this.menu().nativeElement);
  }

  protected menuClosed(): void {
    this.menuIsOpen.set(false);
    this.isUnasked.set(false);
    this.select('');
    if (!isNarrow()) keepPageInUse();
  }
}
