import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { BehaviorSubject, type Observable } from 'rxjs';

export type FabMessage = 'visible' | 'hidden' | 'closeIfOpen';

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

  /** Shows the floating menu again only when nothing lies over the page by then. */
  setVisilibility(state: FabMessage): void {
    if (state !== 'visible') {
      this.fabMessages.next(state);
      return;
    }
    setTimeout(async () => {
      if (!(await this.modals.getTop())) this.fabMessages.next('visible');
    }, 300);
  }
}
