import type { NavigationExtras } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

/** A page on the stack of a tab. */
export interface TabView {
  /** Without a query. */
  address: string;
  /** What it was opened with. */
  extras?: NavigationExtras;
}

/** What the toolkit tells of a page when another one comes to the front. */
interface StackEvent {
  enteringView: ToolkitView;
  tabSwitch: boolean;
}

interface ToolkitView {
  stackId?: string;
  url: string;
  savedExtras?: NavigationExtras;
}

/**
 * The one place that knows the inner workings of the toolkit's outlet: it keeps a stack of pages for
 * each tab, named by the word after "/app/".
 */
export class TabOutlet {
  /** Addresses within a page that has pages of its own: the toolkit knows the outer one alone. */
  private readonly inner = new WeakMap<object, string>();

  constructor(private readonly outlet: IonRouterOutlet) {}

  /** The tab that came to the front, or nothing when only its page changed. */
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

  /** Notes where the tab's last page stands. */
  setLastAddress(tab: string, address: string): void {
    const view = this.outlet.getLastRouteView(tab);
    if (view) this.inner.set(view, address);
  }

  private describe(view: ToolkitView | '' | undefined): TabView | undefined {
    return view
      ? { address: this.inner.get(view) ?? view.url, extras: view.savedExtras }
      : undefined;
  }
}
