import { HttpErrorResponse } from '@angular/common/http';
import { type ErrorHandler, inject, Service } from '@angular/core';
import { isNativeApp } from './device/platform';
import { withoutSecrets } from './http/addresses';
import { pause } from './pause';
import { ToastService } from './toast.service';

/** Browsers' messages for a part of the app that does not load. */
const NOT_LOADED =
  /ChunkLoadError|dynamically imported module|Importing a module script failed|Failed to load module/i;
const ONE_MINUTE = 60_000;
/** Timeout for loading the app's own page; ms. */
const PATIENCE = 5000;
/** Time in which the next page usually appears after the user has left this one; ms. */
const LEAVING = 10_000;

/** Receives every uncaught error. */
@Service()
export class ChunkErrorHandler implements ErrorHandler {
  private readonly toasts = inject(ToastService);
  private leftAt = -LEAVING;

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
  }

  handleError(error: unknown): void {
    console.error(error instanceof HttpErrorResponse ? withoutSecrets(error.message) : error);
    const text = String((error as Error | undefined)?.message ?? error);
    if (NOT_LOADED.test(text)) void this.answerMissingPart(text);
  }

  /**
   * Reloads the page if a part of the app is missing, as happens after an update; at most once a
   * minute for each part. If the app's own page can't be loaded, a reload would also lose the pages
   * that still work.
   */
  private async answerMissingPart(text: string): Promise<void> {
    // Firefox cancels imports as soon as the user leaves the page. A reload would bring them back.
    // They may also have stayed, for example because the link was a download.
    if (performance.now() < this.leftAt + LEAVING) await pause(LEAVING);
    if (!isNativeApp() && (await isPageThere()) && isFirstThisMinute(text)) {
      this.reload();
      return;
    }
    // The message's own code may be the missing part, which must not call this method again.
    await this.toasts
      .presentToast(
        'Please check your internet connection and try again.',
        'This page did not load',
      )
      .catch(() => undefined);
  }

  reload(): void {
    location.reload();
  }
}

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
