import { inject, Service } from '@angular/core';
import { SETTINGS } from '../settings';
import { type CachedResponse, StorageService } from '../storage.service';

/** Replies to addresses that hold one of these are never kept. */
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

  /** `repliedFrom` is the address that the reply reports; it decides whether the reply is kept. */
  put(address: string, body: unknown, ttl = 0, repliedFrom = address): void {
    if (this.excludePaths.some((path) => repliedFrom.includes(path))) return;
    const now = Date.now();
    const entry = { body: withoutPassword(body), callTimestamp: now, ttl: now + ttl * 1000 };
    this.storage.saveResponse(address, entry);
  }

  getFromUrl<T>(address: string): Promise<CachedResponse<T> | undefined> {
    return this.storage.getResponse<T>(address);
  }

  invalidateCache(): Promise<void> {
    return this.storage.invalidateCache();
  }
}

/** The signed-in user's record without the password that some replies carry. */
function withoutPassword(body: unknown): unknown {
  if (typeof body === 'string') {
    if (!body.includes('password')) return body;
    try {
      return JSON.stringify(withoutPassword(JSON.parse(body)));
    } catch {
      return body;
    }
  }
  const user = (body as { user?: { password?: string } } | null)?.user;
  if (!user || typeof user !== 'object' || !('password' in user)) return body;
  const { password: _, ...rest } = user;
  return { ...(body as object), user: rest };
}
