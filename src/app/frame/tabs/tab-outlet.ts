import type { NavigationExtras } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

/** A page on the stack of a tab. */
export interface TabView {
  /** Without a query. */
  address: string;
  /** Options with which it was opened. */
  extras?: NavigationExtras;
}

/** Ionic's event when another page comes into view. */
interface StackEvent {
  enteringView: IonicView;
  tabSwitch: boolean;
}

interface IonicView {
  stackId?: string;
  url: string;
  savedExtras?: NavigationExtras;
}

/**
 * The only code that depends on how Ionic's outlet works inside. The outlet keeps a stack of
 * pages for each tab, named by the word after "/app/".
 */
export class TabOutlet {
  /**
   * Addresses within pages that have pages of their own. Ionic only knows the outer address.
   */
  private readonly inner = new WeakMap<object, string>();

  constructor(private readonly outlet: IonRouterOutlet) {}

  /** Returns the tab that came into view; nothing if only its page changed. */
  static switchedTo(event: unknown): string | undefined {
    const { enteringView, tabSwitch } = event as StackEvent;
    return tabSwitch ? enteringView.stackId : undefined;
  }

  activeTab(): string | undefined {
    return this.outlet.getActiveStackId();
  }

  lastView(tab: string | undefined): TabView | undefined {
    return this.describe(tab && this.outlet.getLastRouteView(tab));
  }

  rootView(tab: string): TabView | undefined {
    return this.describe(this.outlet.getRootView(tab));
  }

  /** Stores the current address within a tab's last page. */
  setLastAddress(tab: string, address: string): void {
    const view = this.outlet.getLastRouteView(tab);
    if (view) this.inner.set(view, address);
  }

  private describe(view: IonicView | '' | undefined): TabView | undefined {
    return view
      ? { address: this.inner.get(view) ?? view.url, extras: view.savedExtras }
      : undefined;
  }
}
