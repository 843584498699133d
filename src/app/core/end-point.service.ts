/*
 * Tells by the start of the page's path, or by its origin, which deployment is open, and hands out
 * the servers' addresses from the settings.
 */
import { inject, Service } from '@angular/core';
import { SETTINGS } from './settings';

/** Recognises the deployment by the page's address. */
@Service()
export class EndPointService {
  private readonly settings = inject(SETTINGS);

  isTavrelApp(): boolean {
    return location.pathname.startsWith('/tavrel');
  }
  getTavrelHost(): string {
    return this.settings.tavrelServer;
  }
  isTestInstanceApp(): boolean {
    return location.pathname.startsWith('/test-instance');
  }
  getTestInstanceHost(): string {
    return this.settings.testInstanceServer;
  }
  isTestInstance(): boolean {
    // An origin has no slash at its end, so the setting must have none either.
    return location.origin === this.settings.testInstanceServer;
  }
}
