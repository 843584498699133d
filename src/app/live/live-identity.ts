import { inject, Service } from '@angular/core';
import { SETTINGS } from '../core/settings';
import { deviceIdFor } from './envelope';

/** Fields that another product's widget adds to calls; this app sets none. */
type WidgetField = 'activeWidget' | 'apiKey' | 'origin' | 'wak';

/** Ports of development servers. */
const DEVELOPMENT_PORTS = ['4200', '9999', '8100', '9966'];

/** The user and club for which calls are sent and replies are accepted. */
@Service()
export class LiveIdentity {
  private readonly settings = inject(SETTINGS);
  appId = 'corvane';
  baseAppId = 'corvane';
  userAccountId: number | undefined;
  userHash: string | undefined;
  /** Undefined until a user is known; then empty, because this app has no clubs. */
  clubCode: string | undefined;
  deviceUuid: string | undefined;
  /** Address that a developer can set to replace the chat server's. */
  chatAddress: string | undefined;
  readonly widget: Partial<Record<WidgetField, string>> = {};

  /** Changes the given fields and keeps the others. */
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

  /** Whether the connection of this account is being debugged. */
  get debugs(): boolean {
    return this.settings.debugAccounts.includes(String(this.userAccountId));
  }

  log(...details: unknown[]): void {
    if (this.debugs || DEVELOPMENT_PORTS.includes(location.port)) console.log('WS:', ...details);
  }
}
