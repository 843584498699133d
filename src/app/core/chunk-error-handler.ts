import { HttpErrorResponse } from '@angular/common/http';
import { type ErrorHandler, inject, Service, signal } from '@angular/core';
import { NavigationEnd, NavigationError, NavigationStart, Router } from '@angular/router';
import { AppPlatformLocation } from './app-platform-location';
import { canReload, pageLoad } from './device/page-load';
import { isNativeApp } from './device/platform';
import { withoutSecrets } from './http/addresses';
import { ALL_LOADED } from './import-part';
import { sleep } from './timing';
import { ToastService } from './toast.service';

/** Browsers' messages for a part of the app that does not load. */
const NOT_LOADED =
  /ChunkLoadError|dynamically imported module|Importing a module script failed|Failed to load module|not a valid JavaScript MIME type/i;
/** Id of the message that a part did not load. */
const MISSING = 'part-missing';
const ONE_MINUTE = 60_000;
/** Timeout for loading the app's own page; ms. */
const TIMEOUT_MS = 5000;
/** Time in which the next page usually appears after the user has left this one; ms. */
const LEAVING_TIME_MS = 10_000;

/** Receives every uncaught error. */
@Service()
export class ChunkErrorHandler implements ErrorHandler {
  private readonly toasts = inject(ToastService);
  private readonly router = inject(Router);
  private readonly location = inject(AppPlatformLocation);
  private leftAt = -LEAVING_TIME_MS;
  /** Address of the page that the user wanted last, if a part of it is missing. */
  private wanted: string | undefined;
  private isAsking = false;
  /** How often all missing parts have loaded after all. */
  private recoveries = 0;
  /** Whether the first page did not load, so that there is nothing else to see. */
  readonly hasNoPage = signal(false);

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
    addEventListener(ALL_LOADED, () => {
      this.recoveries++;
      this.toasts.takeBack(MISSING);
    });
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.wanted = undefined;
      if (event instanceof NavigationEnd) this.hasNoPage.set(false);
      if (event instanceof NavigationError && isMissingPart(event.error))
        this.rememberWanted(event);
    });
  }

  /** The router has gone back to the former address; to "/" if this was the first page. */
  private rememberWanted({ url }: NavigationError): void {
    if (this.router.navigated) this.wanted = url;
    else {
      this.location.show(url);
      this.hasNoPage.set(true);
    }
  }

  handleError(error: unknown): void {
    console.error(error instanceof HttpErrorResponse ? withoutSecrets(error.message) : error);
    if (isMissingPart(error)) void this.answerMissingPart(messageOf(error));
  }

  /**
   * Reloads the page if a part of the app is missing because of an update; at most once a minute for
   * each part. Otherwise only a request was lost, and a reload could lose the pages that still work.
   */
  private async answerMissingPart(text: string): Promise<void> {
    const { recoveries } = this;
    // Firefox cancels imports as soon as the user leaves the page. A reload would keep the user
    // here. They may also have stayed, for example because the link was a download.
    if (performance.now() < this.leftAt + LEAVING_TIME_MS) await sleep(LEAVING_TIME_MS);
    const page = isNativeApp() ? '' : await readOwnPage();
    if (page && isOfOtherVersion(page)) {
      if (!this.canReload()) {
        return this.offerReload(
          'A part of the app did not load, probably because of an update. Finish what you are doing, then reload the page.',
          'Please reload soon',
        );
      }
      // The address of a repeated import ends with the number of tries.
      if (isFirstThisMinute(text.replace(/\?\d+$/, ''))) return this.reload(this.wanted);
    }
    this.wanted = undefined;
    if (this.hasNoPage() || recoveries !== this.recoveries) return;
    // Firefox and older Chrome may not request the part again before the page reloads.
    if (page) {
      return this.offerReload(
        'Please try again. If that does not help, reload the page.',
        'This page did not load',
        MISSING,
      );
    }
    // The message's own code may be the missing part, which must not call this method again.
    await this.toasts
      .presentToast(
        'Please check your internet connection and try again.',
        'This page did not load',
      )
      .catch(() => undefined);
  }

  private canReload(): boolean {
    const { leftAt } = this;
    const can = canReload();
    // This check looks as if the user left the page.
    this.leftAt = leftAt;
    return can;
  }

  /** Leaves the reload to the user, because it could stop or lose something. */
  private async offerReload(message: string, header: string, id = 'reload'): Promise<void> {
    this.wanted = undefined;
    if (this.isAsking) return;
    this.isAsking = true;
    const isAccepted = await this.toasts.offer(message, header, 'Reload', id).catch(() => false);
    this.isAsking = false;
    // The browser asks first if something is still unsaved.
    if (isAccepted) location.reload();
  }

  /** Reloads the page, or opens a path of the app. */
  reload(path?: string): void {
    void pageLoad.reload(path);
  }
}

const messageOf = (error: unknown) => String((error as Error | undefined)?.message ?? error);
const isMissingPart = (error: unknown) => NOT_LOADED.test(messageOf(error));

/**
 * Whether the app's page can be loaded. The network may have no internet, or show a sign-in page
 * first.
 */
export const isPageReachable = async (): Promise<boolean> => !!(await readOwnPage());

/** Returns the app's page as the server has it now; empty if it can't be loaded. */
async function readOwnPage(): Promise<string> {
  try {
    const signal = AbortSignal.timeout(TIMEOUT_MS);
    const reply = await fetch(document.baseURI, { cache: 'no-store', signal });
    const page = reply.ok ? await reply.text() : '';
    return page.includes('<app-root') ? page : '';
  } catch {
    return '';
  }
}

/** Whether the app was updated since this page was loaded: each version has its own main script. */
function isOfOtherVersion(page: string): boolean {
  const main = document.querySelector('script[src*="main"]')?.getAttribute('src');
  return !main || !page.includes(main);
}

function isFirstThisMinute(text: string): boolean {
  const key = `reloadedFor ${text}`;
  try {
    const last = Number(sessionStorage.getItem(key));
    if (Date.now() - last < ONE_MINUTE) return false;
    sessionStorage.setItem(key, String(Date.now()));
    return true;
  } catch {
    // The browser forbids storage. Without it, the page could reload forever.
    return false;
  }
}
