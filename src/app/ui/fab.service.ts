import { computed, inject, Service, signal } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { BackNavigationService } from './back-navigation.service';

export type FabMessage = 'visible' | 'hidden' | 'closeIfOpen';

/** Time in ms after which a dialog that follows another one has opened. */
const SETTLED = 300;
/** Matches open dialogs, but no small messages that leave the page usable. */
const DIALOG = 'ion-modal:not(.overlay-hidden, .glimpse)';

/**
 * Lets screens control the floating menu, the tabs and the side menu without depending on the
 * frame.
 */
@Service()
export class FabService {
  readonly fabMessages = new BehaviorSubject<FabMessage | undefined>(undefined);
  /** Tab that the frame shows; only the frame sets it. */
  readonly currentTab = new BehaviorSubject<string | undefined>(undefined);
  readonly menuOpen = new BehaviorSubject<boolean | undefined>(undefined);
  /** Tab that a screen last asked the frame to open. */
  readonly tabSetter = new BehaviorSubject<string | undefined>(undefined);
  /** Whether the phone's round menu is open; only the frame sets it. */
  readonly isFanOpen = signal(false);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly hasDialog = signal(false);
  /** Whether the right-hand menu covers the page; only the frame sets it. */
  readonly isPanelOver = signal(false);
  private readonly holders = signal<readonly object[]>([]);
  /** Whether a part of the page has taken the floating menu's place, whatever else shows the menu. */
  readonly isPlaceTaken = computed(() => this.holders().length > 0);
  /** Whether something covers the page. The floating menu hides by itself then. */
  readonly isCovered = computed(
    () => this.hasDialog() || this.isPanelOver() || this.isPlaceTaken(),
  );

  constructor() {
    const look = () => this.hasDialog.set(!!document.querySelector(DIALOG));
    document.addEventListener('ionModalWillPresent', ({ target }) => {
      // At this moment Ionic has not shown the dialog yet, so it still has the class
      // "overlay-hidden".
      if (!(target as Element).matches('.glimpse')) this.hasDialog.set(true);
    });
    document.addEventListener('ionModalDidDismiss', () => setTimeout(look, SETTLED));
  }

  getCurrentTab(): Observable<string | undefined> {
    return this.currentTab.asObservable();
  }

  /** False on pages without tabs, such as that of a plan's public link. */
  hasTabs(): boolean {
    return this.tabSetter.observed;
  }

  /** Opens a section, also from a page without tabs. */
  openTab(tab: string): void {
    if (this.hasTabs()) this.tabSetter.next(tab);
    else void this.backNavigation.leaveFor(`/app/${tab}`, 'root');
  }

  getTabSetter(): Observable<string | undefined> {
    return this.tabSetter.asObservable();
  }

  setCurrentTab(tab: string): void {
    if (tab !== this.currentTab.value) this.currentTab.next(tab);
  }

  getMenuOpen(): Observable<boolean | undefined> {
    return this.menuOpen.asObservable();
  }

  setMenuOpen(open: boolean): void {
    if (!open) this.fabMessages.next('visible');
    this.menuOpen.next(open);
  }

  getFABStatusUpdates(): Observable<FabMessage | undefined> {
    return this.fabMessages.asObservable();
  }

  showFab(): void {
    this.fabMessages.next('visible');
  }

  /**
   * Shows or hides the floating menu, for something that takes its place in the page, such as an
   * editor. For dialogs it hides by itself. If a `holder` hides it, it stays hidden until the same
   * holder shows it, even if a panel that closes asks for it.
   */
  setVisilibility(state: FabMessage, holder?: object): void {
    if (holder) {
      this.holders.update((all) => {
        const others = all.filter((one) => one !== holder);
        return state === 'hidden' ? [...others, holder] : others;
      });
    }
    if (state === 'visible') setTimeout(() => this.fabMessages.next(state), SETTLED);
    else this.fabMessages.next(state);
  }
}
