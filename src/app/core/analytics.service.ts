import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { BehaviorSubject, type Observable } from 'rxjs';
import { deviceAnalytics } from './device/analytics';
import { isNativeApp } from './device/platform';
import { withoutSecrets } from './http/addresses';
import { NavWithParamsService } from './nav-with-params.service';
import { SETTINGS } from './settings';

export type EventParameters = Record<string, unknown>;

/** The web analytics tag's function; the queue keeps its arguments until the tag has loaded. */
type Tag = (command: 'js' | 'config' | 'event', ...details: unknown[]) => void;

interface TaggedWindow {
  dataLayer?: unknown[];
  gtag?: Tag;
}

/** Limit of queued commands when no tag is loaded. */
const MAX_QUEUE = 200;

const DIMENSIONS: Record<number, string | undefined> = {
  2: 'first_sport_name',
  3: 'week_created',
  4: 'first_week',
  5: 'first_day',
  7: 'returning_user',
};

/**
 * Reports how the app is used: in a browser to the web analytics tag, in the phone app to the
 * device's analytics. Without an identifier in the settings, no tag is loaded and the reports stay
 * in the page's queue.
 */
@Service()
export class AnalyticsService {
  private readonly settings = inject(SETTINGS);
  private readonly page = window as TaggedWindow;
  private readonly onApp = isNativeApp();
  private readonly customProps: EventParameters = {};
  private readonly fakePages = new BehaviorSubject('');
  private currentUaId = -1;
  private lastPage = '';
  private justTracked = false;

  constructor() {
    void this.start(inject(Router), inject(NavWithParamsService));
  }

  private async start(router: Router, { changed }: NavWithParamsService): Promise<void> {
    if (!this.onApp) {
      await this.appendGTag().catch((error) => console.error('No web analytics', error));
    }
    router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.followPage(event.urlAfterRedirects);
    });
    changed.subscribe(({ address }) => this.followPage(address));
    this.fakePages.subscribe((path) => this.followFakePage(path));
  }

  private followPage(address: string): void {
    this.lastPage = address;
    if (address !== this.fakePages.value) this.trackPageView(address);
  }

  private followFakePage(path: string): void {
    if (path !== this.lastPage) {
      this.trackPageView(path);
    } else if (!path && !this.onApp && !this.justTracked && !location.pathname.includes('app')) {
      this.justTracked = true;
      this.trackPageView(location.pathname);
    }
  }

  /**
   * Reports each account that signs in. The ids are passed in, because `core` doesn't know
   * accounts.
   */
  followUser(userAccountIds: Observable<number | undefined>): void {
    userAccountIds.subscribe((id) => {
      if (!id || id === this.currentUaId) return;
      this.currentUaId = id;
      if (this.onApp) void this.setUser(String(id));
      else if (this.haveWebGa()) this.configure({ user_id: String(id) });
      else console.log('no analytics in setUser');
    });
  }

  logEvent(name: string, params?: EventParameters, _unused?: unknown): void {
    const event = name.replace(/\W/g, '');
    const parameters = { ...params, ...this.customProps };
    if (this.onApp) {
      void this.logFirebaseEvent(event, parameters);
    } else if (this.haveWebGa()) {
      this.page.gtag?.('event', event, parameters);
    } else {
      setTimeout(() => this.page.gtag?.('event', event, parameters), 2000);
      if (parameters['eventLabel'] !== 'console.error') {
        console.log('logEvent could not determine platform for event', event);
      }
    }
  }

  async logFirebaseEvent(name: string, params: EventParameters = {}): Promise<void> {
    if (!this.onApp) return console.error('There is no device analytics for', name);
    await deviceAnalytics
      .logEvent({ name, params })
      .catch((error) => console.log('logFirebaseEvent error', error));
  }

  trackPageView(address: string): void {
    const path = withoutSecrets(address);
    if (this.onApp) void this.setScreenName(path);
    else if (this.haveWebGa()) this.configure({ page_title: path, page_path: path });
    else console.log('no analytics in trackPageView');
  }

  /** Reports a view that has no route. */
  trackFakePage(path: string): void {
    this.fakePages.next(path);
  }

  /** Adds a value to all later events. Index 6 reports the first chosen sport instead. */
  setCustomDimension(index: number, value?: unknown): void {
    const member = DIMENSIONS[index];
    if (member) this.customProps[member] = value;
    else if (index === 6) this.logEvent('selected_first_sport');
  }

  async setUser(userId: string): Promise<void> {
    await deviceAnalytics.setUserId({ userId }).catch((error) => console.log('setUser', error));
  }

  async setScreenName(screenName: string): Promise<void> {
    await deviceAnalytics
      .setCurrentScreen({ screenName })
      .catch((error) => console.log('setScreenName', error));
  }

  haveWebGa(): boolean {
    return typeof this.page.gtag === 'function';
  }

  loadScript(src: string): Promise<'success'> {
    return new Promise((resolve, reject) => {
      const script = document.createElement('script');
      Object.assign(script, { src, async: true, charset: 'utf-8' });
      script.onload = () => resolve('success');
      script.onerror = (error) => reject(new Error(`Error getting Script ${src} ${error}`));
      document.head.append(script);
    });
  }

  async appendGTag(): Promise<void> {
    const { analyticsId, analyticsScript } = this.settings;
    const isLive = !!analyticsId && !!analyticsScript;
    if (isLive) await this.loadScript(`${analyticsScript}?id=${analyticsId}`);
    const queue = (this.page.dataLayer ??= []);
    this.page.gtag = function () {
      // The tag accepts only an `arguments` object as a command, no array.
      // eslint-disable-next-line prefer-rest-params
      queue.push(arguments);
      if (!isLive && queue.length > MAX_QUEUE) queue.shift();
    };
    this.page.gtag('js', new Date());
    // A remembered user may have been signed in before the tag had loaded.
    this.configure(this.currentUaId > 0 ? { user_id: String(this.currentUaId) } : {});
  }

  private configure(details: object): void {
    // By default, the tag sends the whole address with its secrets.
    const page_location = withoutSecrets(location.href);
    this.page.gtag?.('config', this.settings.analyticsId, { page_location, ...details });
  }
}
