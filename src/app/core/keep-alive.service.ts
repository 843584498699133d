/*
 * Runs a chain of one-shot timers: when one fires, it sends a numbered request and sets the next,
 * ten minutes ahead.
 */
import { inject, Service } from '@angular/core';
import { ApiService } from './api.service';

const TEN_MINUTES = 600_000;

/** Keeps the server's session alive while the app is open. */
@Service()
export class KeepAliveService {
  private readonly api = inject(ApiService);
  private aliveCount = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  setUpTimeAjaxTimeOut(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.handleTimeAjaxOut(), TEN_MINUTES);
  }

  handleTimeAjaxOut(): void {
    const params = { alive: this.aliveCount++ };
    // The empty error handler keeps RxJS from reporting a failed request as unhandled; the chain
    // goes on either way.
    this.api.getKvText('/ltad/GoTo/KeepAlive.do', params).subscribe({ error: () => undefined });
    this.setUpTimeAjaxTimeOut();
  }
}
