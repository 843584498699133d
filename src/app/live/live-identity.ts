import { inject, Service } from '@angular/core';
import { SETTINGS } from '../core/settings';
import { deviceIdFor } from './envelope';

/** What another product's widget adds to the calls; this app sets none. */
type WidgetField = 'activeWidget' | 'apiKey' | 'origin' | 'wak';

/** Ports of the pages that developers serve. */
const DEVELOPMENT_PORTS = ['4200', '9999', '8100', '9966'];

/** On whose behalf the live connection speaks, as the server learns it and every answer is read. */
@Service()
export class LiveIdentity {
  private readonly settings = inject(SETTINGS);
  appId = 'corvane';
  baseAppId = 'corvane';
  userAccountId: number | undefined;
  userHash: string | undefined;
  /** Absent until somebody is known; this app has no clubs, so it is empty then. */
  clubCode: string | undefined;
  deviceUuid: string | undefined;
  /** Where a developer has the connection go instead of the chat server. */
  chatAddress: string | undefined;
  readonly widget: Partial<Record<WidgetField, string>> = {};

  /** What is not named stays as it was. */
  become(whose: Partial<LiveIdentity>): void {
    Object.assign(this, whose);
  }

  nameDevice(): void {
    if (!this.userAccountId) return;
    try {
      this.deviceUuid = deviceIdFor(this.userAccountId);
    } catch (error) {
      this.log('The device id is not kept', error);
    }
  }

  /** Whether the account is one whose connection is being looked into. */
  get debugs(): boolean {
    return this.settings.debugAccounts.includes(String(this.userAccountId));
  }

  log(...details: unknown[]): void {
    if (this.debugs || DEVELOPMENT_PORTS.includes(location.port)) console.log('WS:', ...details);
  }
}
