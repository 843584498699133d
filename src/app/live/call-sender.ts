import { inject, Service } from '@angular/core';
import { from, type Observable } from 'rxjs';
import { DeviceInfoService } from '../core/device/device-info.service';
import { isAndroidApp, isIosApp } from '../core/device/platform';
import { SETTINGS } from '../core/settings';
import { DeviceUse } from './device-use';
import { fillEnvelope, SOCKET_LIMIT } from './envelope';
import { LiveConnection } from './live-connection';
import { LiveIdentity } from './live-identity';
import type { WsSendData } from './socket-data';

/** Sends single calls to the server, with information about the app and the device. */
@Service()
export class CallSender {
  private readonly connection = inject(LiveConnection);
  private readonly identity = inject(LiveIdentity);
  private readonly settings = inject(SETTINGS);
  private readonly deviceUse = new DeviceUse();
  private appVersion: string | undefined;

  constructor() {
    void inject(DeviceInfoService)
      .getAppInfo()
      .then((app) => (this.appVersion = app?.version));
    this.readDeviceUse();
    this.deviceUse.changes.subscribe((use) => this.identity.debugs && console.log('WS:', use));
  }

  /** Reads memory and disk use, more often for accounts that are being debugged. */
  readDeviceUse(): void {
    void this.deviceUse.read(this.identity.debugs ? 500 : undefined);
  }

  fill(call: WsSendData): void {
    const { identity } = this;
    fillEnvelope(call, {
      clubCode: identity.clubCode,
      userAccountId: identity.userAccountId,
      userHash: identity.userHash,
      appId: identity.appId,
      deviceUuid: identity.deviceUuid,
      isPlatform: isIosApp() ? 'isIosApp' : isAndroidApp() ? 'isAndroidApp' : 'web',
      appVersion: this.appVersion,
      ...this.deviceUse.megabytes,
      ...identity.widget,
    });
  }

  /** Sends a call over the socket, which must be open, or by HTTP if it is too long. */
  send(call: WsSendData): void {
    const text = JSON.stringify(call);
    if (text.length > SOCKET_LIMIT) this.sendByHttp(call);
    else this.connection.send(text);
  }

  /** Sends a long call by HTTP. The answer still arrives over the socket. */
  private sendByHttp(call: WsSendData): void {
    const { trackingId } = this.connection;
    const envelope = trackingId ? { ...call, uuid: trackingId } : call;
    const body = `requestData=${encodeURIComponent(JSON.stringify(envelope))}&dec=none`;
    this.formPost('/corvane/Websocket/Ajax.do', body, false).subscribe({
      next: (reply) => reply.trim() !== 'success' && this.identity.log('Not taken:', call.method),
      error: (error) => this.identity.log('Could not post', call.method, error),
    });
  }

  /** Posts a form to the chat product, or to a complete URL. Emits the reply as text. */
  formPost(
    path: string,
    body: string,
    withCredentials = true,
    headers: Record<string, string> = {},
  ): Observable<string> {
    const address = path.includes('http') ? path : this.settings.chatProduct + path;
    const request = fetch(address, {
      method: 'POST',
      body,
      credentials: withCredentials ? 'include' : 'omit',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded', ...headers },
    });
    return from(request.then((reply) => reply.text()));
  }
}
