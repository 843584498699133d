import type { HttpErrorResponse, HttpRequest } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { isNativeApp } from '../device/platform';
import { ToastService } from '../toast.service';
import { changesData, withoutSecrets } from './addresses';
import { IS_QUIET } from './loading-bar.service';

export interface Feedback {
  title?: string;
  message?: string;
}

const EXCLUDED_PATHS = ['/drills/successAjax.jsp', '/servlet/EmailForm'];
const EXCLUDED_STATUS_TEXTS = [
  'forbidden by antivirus',
  'Proxy Error',
  'Bad Gateway',
  'Forbidden',
  'Request Timeout',
];

/** HTTP/2 has no status texts, and the HTTP client then writes "OK". */
const STATUS_TEXTS: Record<number, string | undefined> = {
  403: 'Forbidden',
  408: 'Request Timeout',
  502: 'Bad Gateway',
};

/**
 * Decides what follows when a server action fails, unless the session was lost: nothing, a toast or
 * a report.
 */
@Service()
export class HttpFiltersService {
  private readonly toasts = inject(ToastService);
  private readonly feedback = new BehaviorSubject<Feedback>({});

  getFiredFeedback(): Observable<Feedback> {
    return this.feedback.asObservable();
  }

  fireFeedback(title: string, message: string): void {
    this.feedback.next({ title, message });
  }

  notify(header: string, message: string): void {
    void this.toasts.presentToast(message, header);
  }

  httpError(request: HttpRequest<unknown>, error: HttpErrorResponse): void {
    const { status } = error;
    const statusText = error.statusText.replace(/^OK$/, '') || STATUS_TEXTS[status] || '';
    const address = withoutSecrets(request.urlWithParams);
    console.log('in httpError', status, statusText, request.method, address);
    if (isExpected(request.url, status) || isRestartTime(new Date())) return;

    // The code that changes something shows whether that succeeded.
    const isSilent = changesData(request.url) || request.context.get(IS_QUIET);
    const toast = connectionToast(statusText);
    if (toast && !isSilent) this.notify(...toast);
    if (status === 503) return;
    if (EXCLUDED_PATHS.some((path) => request.url.includes(path))) return;
    if (EXCLUDED_STATUS_TEXTS.some((text) => statusText.includes(text))) return;

    const headers = error.headers?.keys().map((name) => `${name}: ${error.headers.get(name)}`);
    const report =
      `\nUrl: ${address}\nStatus: ${status}\nStatus Text: ${statusText}` +
      `\nMethod Type: ${request.method}` +
      `\n\nHeaders............\n${withoutSecrets(headers?.join('\n') ?? '')}` +
      `\n\nResponse Text............\n${statusText}`;
    if (!isNativeApp()) this.fireFeedback('ajaxError Callback', report);
    if (!isSilent) this.notify('Connection Error', 'try again');
  }
}

function isExpected(address: string, status: number): boolean {
  if (!status || status === 498 || !/^[45]\d/.test(String(status))) return true;
  // The server uses this status for a prebuilt file that was never made.
  if (status === 500 && address.includes('/drills/jsonImport.jsp')) return true;
  // The question may have been deleted. The caller shows a message.
  if (status === 404 && address.includes('/drills/OpenQuestion.do')) return true;
  // A drill may no longer be at its old address.
  return status === 404 && address.includes('dec=dirDrill') && !address.includes('drills-');
}

/** The server restarts every night at 22:00 and 23:00 UTC. */
function isRestartTime(now: Date): boolean {
  const hour = now.getUTCHours();
  return (hour === 22 || hour === 23) && now.getUTCMinutes() <= 10;
}

function connectionToast(statusText: string): [header: string, message: string] | undefined {
  const tryAgain = 'Please check your internet connection and try again.';
  if (statusText.indexOf('forbidden by antivirus') > 0) {
    return [
      'Request blocked by anti-virus software',
      'Please check your anti-virus software or firewall is not blocking your access to Kestrova.',
    ];
  }
  if (statusText.includes('Proxy Error')) return ['Connection Error', tryAgain];
  if (/Request Timeout|Bad Gateway|Forbidden/.test(statusText)) {
    return ['Connection Timeout', tryAgain];
  }
  return undefined;
}
