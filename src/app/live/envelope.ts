import { safeLocalStorage } from '../core/device/safe-local-storage';
import { newUuid } from '../core/uuid';
import type { WsSendData } from './socket-data';

/** Maximum length of a call over the socket, in characters; longer ones are sent by HTTP. */
export const SOCKET_LIMIT = 8100;

/** Information about the app that is added to every call. */
export interface Sender {
  clubCode?: string;
  userAccountId?: number;
  userHash?: string;
  appId: string;
  deviceUuid?: string;
  /** In MiB; 0 until known. */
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

/**
 * Adds the sender's data to a call. Ids that the call already has are kept, also when it is sent
 * again.
 */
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

/**
 * Returns the id of this browser or phone for an account; creates it if needed. It is kept in local
 * storage.
 */
export function deviceIdFor(userAccountId: number): string {
  const known = safeLocalStorage.read(DEVICE_KEY);
  if (known?.endsWith(`--${userAccountId}`)) return known;
  const made = `${newUuid()}--${userAccountId}`;
  safeLocalStorage.write(DEVICE_KEY, made);
  return made;
}
