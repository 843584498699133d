import { inject, Service } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { type SessionOwner, sessionOwner } from './session-owner';
import { parseUserRecord } from './user-record';

/** Timeout in ms for this small request, which comes before a longer save. */
const TIMEOUT_MS = 15_000;

/**
 * Reads who uses the browser's session, because other tabs and the older site sign people in, too.
 */
@Service()
export class SessionOwnerService {
  private readonly api = inject(ApiService);

  /** Returns the user for whom the server would save changes now; nothing if it doesn't answer. */
  async read(): Promise<SessionOwner | undefined> {
    const request = this.api
      .getKvText(USER_PAGE, { t: Date.now() }, { quiet: true })
      .pipe(timeout(TIMEOUT_MS));
    const reply = await firstValueFrom(request).catch(() => undefined);
    return reply === undefined ? undefined : sessionOwner(parseUserRecord(reply) ?? {});
  }
}
