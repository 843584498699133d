import { HttpErrorResponse } from '@angular/common/http';
import { type ErrorHandler, inject, Service } from '@angular/core';
import { isNativeApp } from './device/platform';
import { withoutSecrets } from './http/addresses';
import { ToastService } from './toast.service';

/** What browsers say when a part of the app does not load. */
const NOT_LOADED =
  /ChunkLoadError|dynamically imported module|Importing a module script failed|Failed to load module/i;
const ONE_MINUTE = 60_000;
/** How long the server has to deliver the app's page; ms. */
const PATIENCE = 5000;

/** Receives every error that nobody caught. */
@Service()
export class ChunkErrorHandler implements ErrorHandler {
  private readonly toasts = inject(ToastService);

  handleError(error: unknown): void {
    console.error(error instanceof HttpErrorResponse ? withoutSecrets(error.message) : error);
    const text = String((error as Error | undefined)?.message ?? error);
    if (NOT_LOADED.test(text)) void this.answerMissingPart(text);
  }

  /**
   * A part is gone after a new version was published: the page loads anew, once a minute for each
   * part. Where the app's own page can't be had, a reload would take away the pages that still work.
   */
  private async answerMissingPart(text: string): Promise<void> {
    if (!isNativeApp() && (await isPageThere()) && isFirstThisMinute(text)) {
      this.reload();
      return;
    }
    // The message may itself be a part that is missing: that must not lead here again.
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

/** A device may be in a network that leads nowhere, or to a page that asks to sign in there. */
async function isPageThere(): Promise<boolean> {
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
    // Browsers may forbid it: without a memory the page could reload for ever.
    return false;
  }
}
