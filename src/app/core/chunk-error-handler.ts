import { HttpErrorResponse } from '@angular/common/http';
import { type ErrorHandler, inject, Service } from '@angular/core';
import { NavigationError, NavigationStart, Router } from '@angular/router';
import { canReload, pageLoad } from './device/page-load';
import { isNativeApp } from './device/platform';
import { HeldLocation } from './held-location';
import { withoutSecrets } from './http/addresses';
import { pause } from './pause';
import { ToastService } from './toast.service';

/** Browsers' messages for a part of the app that does not load. */
const NOT_LOADED =
  /ChunkLoadError|dynamically imported module|Importing a module script failed|Failed to load module|not a valid JavaScript MIME type/i;
const ONE_MINUTE = 60_000;
/** Timeout for loading the app's own page; ms. */
const PATIENCE = 5000;
/** Time in which the next page usually appears after the user has left this one; ms. */
const LEAVING = 10_000;

/** Receives every uncaught error. */
@Service()
export class ChunkErrorHandler implements ErrorHandler {
  private readonly toasts = inject(ToastService);
  private readonly router = inject(Router);
  private readonly location = inject(HeldLocation);
  private leftAt = -LEAVING;
  /** Address of the page that the user wanted last, if a part of it is missing. */
  private wanted: string | undefined;
  private isAsking = false;

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.wanted = undefined;
      if (event instanceof NavigationError && isMissingPart(event.error)) this.keepWanted(event);
    });
  }

  /** The router has gone back to the former address; to "/" if this was the first page. */
  private keepWanted({ url }: NavigationError): void {
    if (this.router.navigated) this.wanted = url;
    else this.location.show(url);
  }

  handleError(error: unknown): void {
    console.error(error instanceof HttpErrorResponse ? withoutSecrets(error.message) : error);
    if (isMissingPart(error)) void this.answerMissingPart(messageOf(error));
  }

  /**
   * Reloads the page if a part of the app is missing, as happens after an update; at most once a
   * minute for each part. If the app's own page can't be loaded, a reload would also lose the pages
   * that still work.
   */
  private async answerMissingPart(text: string): Promise<void> {
    // Firefox cancels imports as soon as the user leaves the page. A reload would keep the user
    // here. They may also have stayed, for example because the link was a download.
    if (performance.now() < this.leftAt + LEAVING) await pause(LEAVING);
    const isThere = !isNativeApp() && (await isPageThere());
    if (isThere && !this.canReload()) return this.askToReload();
    // The address of a repeated import ends with the number of tries.
    if (isThere && isFirstThisMinute(text.replace(/\?\d+$/, ''))) return this.reload(this.wanted);
    this.wanted = undefined;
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

  /** Leaves the reload to the user, because it would stop or lose something. */
  private async askToReload(): Promise<void> {
    this.wanted = undefined;
    if (this.isAsking) return;
    this.isAsking = true;
    const isAccepted = await this.toasts
      .offer(
        'A part of the app did not load, probably because of an update. Finish what you are doing, then reload the page.',
        'Please reload soon',
        'Reload',
        'reload',
      )
      .catch(() => false);
    this.isAsking = false;
    // The browser asks first if something is still unsaved.
    if (isAccepted) location.reload();
  }

  /** Reloads the page, or opens a path of the app. */
  reload(path?: string): void {
    void pageLoad.anew(path);
  }
}

const messageOf = (error: unknown) => String((error as Error | undefined)?.message ?? error);
const isMissingPart = (error: unknown) => NOT_LOADED.test(messageOf(error));

/**
 * Whether the app's page can be loaded. The network may have no internet, or show a sign-in page
 * first.
 */
export async function isPageThere(): Promise<boolean> {
  try {
    const signal = AbortSignal.timeout(PATIENCE);
    const reply = await fetch(document.baseURI, { cache: 'no-store', signal });
    return reply.ok && (await reply.text()).includes('<app-root');
  } catch {
    return false;
  }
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
