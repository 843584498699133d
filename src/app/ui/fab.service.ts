import { computed, inject, Service, signal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { BehaviorSubject, type Observable } from 'rxjs';

export type FabMessage = 'visible' | 'hidden' | 'closeIfOpen';

/** A dialog that follows another one is there by then; ms. */
const SETTLED = 300;

/** By which screens steer the frame without knowing it: the floating menu, the tabs, the side menu. */
@Service()
export class FabService {
  private readonly modals = inject(ModalController);
  readonly fabMessages = new BehaviorSubject<FabMessage | undefined>(undefined);
  /** The tab that the frame shows; only the frame sets it. */
  readonly currentTab = new BehaviorSubject<string | undefined>(undefined);
  readonly menuOpen = new BehaviorSubject<boolean | undefined>(undefined);
  /** The last wish for a tab. */
  readonly tabSetter = new BehaviorSubject<string | undefined>(undefined);
  /** Whether the phone's round menu is spread over the page; only the frame sets it. */
  readonly isFanOpen = signal(false);
  private readonly hasDialog = signal(false);
  /** Whether the right-hand menu lies over the page; only the frame sets it. */
  readonly isPanelOver = signal(false);
  /** Whether something lies over the page: what floats over the page gives way to it by itself. */
  readonly isCovered = computed(() => this.hasDialog() || this.isPanelOver());

  constructor() {
    document.addEventListener('ionModalWillPresent', () => this.hasDialog.set(true));
    document.addEventListener('ionModalDidDismiss', () =>
      setTimeout(async () => this.hasDialog.set(!!(await this.modals.getTop())), SETTLED),
    );
  }

  getCurrentTab(): Observable<string | undefined> {
    return this.currentTab.asObservable();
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

  /** For what takes its place inside the page, such as an editor; it gives way to dialogs by itself. */
  setVisilibility(state: FabMessage): void {
    if (state === 'visible') setTimeout(() => this.fabMessages.next(state), SETTLED);
    else this.fabMessages.next(state);
  }
}
