import { smallStore } from '../core/device/small-store';
import { newUuid } from '../core/uuid';
import type { WsSendData } from './socket-data';

/** Characters up to which a call may go over the socket; longer ones go by HTTP. */
export const SOCKET_LIMIT = 8100;

/** What the app adds to every call about itself. */
export interface Sender {
  clubCode?: string;
  userAccountId?: number;
  userHash?: string;
  appId: string;
  deviceUuid?: string;
  /** In MiB, 0 until known. */
  memoryUsed: number;
  maxMemoryUsed: number;
  realDiskFree: number;
  isPlatform: 'isIosApp' | 'isAndroidApp' | 'web';
  appVersion?: string;
  activeWidget?: string;
  apiKey?: string;
  origin?: string;
  wak?: string;
}

/** Fills in what the caller left open; a call that is sent again keeps what it got first. */
export function fillEnvelope(call: WsSendData, sender: Sender): void {
  call.club ||= sender.clubCode;
  call.userAccountId ||= sender.userAccountId;
  call.userHash ||= sender.userHash;
  call.appId ||= sender.appId;
  const { memoryUsed, realDiskFree, isPlatform } = sender;
  Object.assign(call, { realDiskFree, memoryUsed, mkII: true, isPlatform });
  for (const field of ['activeWidget', 'apiKey', 'origin', 'wak', 'appVersion'] as const) {
    if (sender[field]) call[field] = sender[field];
  }
  const metadata = (call.metadata ??= {});
  metadata.uuid ||= newUuid();
  metadata.deviceUuid ||= sender.deviceUuid;
  metadata.maxMemoryUsed ||= sender.maxMemoryUsed;
}

const DEVICE_KEY = 'deviceUUID';

/** Names this browser or phone for one account; kept in the browser's local storage. */
export function deviceIdFor(userAccountId: number): string {
  const known = smallStore.read(DEVICE_KEY);
  if (known?.endsWith(`--${userAccountId}`)) return known;
  const made = `${newUuid()}--${userAccountId}`;
  smallStore.write(DEVICE_KEY, made);
  return made;
}
