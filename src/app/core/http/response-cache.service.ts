import { inject, Service } from '@angular/core';
import { SETTINGS } from '../settings';
import { type CachedResponse, StorageService } from '../storage.service';

/** Replies are not stored if their address contains one of these. */
const EXCLUDED = [
  '/common/restartWarningJson.jsp',
  'layout/tiles/login.jsp?dec=none',
  'drills/Video/Setup.do',
  'assets/runtime6',
  'assets/modals',
  'static',
  'servlet/chat',
  'AweberSyncCompleted.do',
  'aweberLists/syncUpdates/aweberListTemplate.jsp',
  'Save',
  'save',
  'User.do',
];

@Service()
export class ResponseCacheService {
  private readonly storage = inject(StorageService);
  private readonly excludePaths = [...EXCLUDED, inject(SETTINGS).shareWidgetHost].filter(Boolean);

  /** `repliedFrom` is the address in the reply, which decides whether the reply is stored. */
  put(address: string, body: unknown, ttl = 0, repliedFrom = address): void {
    if (this.excludePaths.some((path) => repliedFrom.includes(path))) return;
    const now = Date.now();
    const entry = { body: withoutCredentials(body), callTimestamp: now, ttl: now + ttl * 1000 };
    this.storage.saveResponse(address, entry);
  }

  async getFromUrl<T>(address: string): Promise<CachedResponse<T> | undefined> {
    const entry = await this.storage.getResponse<T>(address);
    // The device's clock was ahead when the reply was stored. Take the reply for an old one;
    // without any time, it would pass for the server's own.
    const isFromFuture = (entry?.callTimestamp ?? 0) > Date.now();
    return isFromFuture ? { ...entry, callTimestamp: 1, ttl: 0 } : entry;
  }

  invalidateCache(): Promise<void> {
    return this.storage.invalidateCache();
  }
}

/**
 * Removes the password and the session from the signed-in user's record, so that nobody can sign in
 * with it.
 */
function withoutCredentials(body: unknown): unknown {
  if (typeof body === 'string') {
    if (!/"(?:password|kvJSession)"/.test(body)) return body;
    try {
      return JSON.stringify(withoutCredentials(JSON.parse(body)));
    } catch {
      return body;
    }
  }
  if (!body || typeof body !== 'object' || Array.isArray(body)) return body;
  const { kvJSession: _session, ...record } = body as UserReply;
  if (!record.user || typeof record.user !== 'object') return record;
  const { password: _password, ...user } = record.user;
  return { ...record, user };
}

interface UserReply {
  kvJSession?: string;
  user?: { password?: string };
}
