import { inject, Service } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { type SessionOwner, sessionOwner } from './session-owner';
import { parseUserRecord } from './user-record';

/** For a small question, before a save that takes longer; ms. */
const PATIENCE = 15_000;

/** Knows whose the browser's session is: other tabs and the older site sign people in, too. */
@Service()
export class SessionOwnerService {
  private readonly api = inject(ApiService);

  /** For whom the server would store things now; nothing without an answer. */
  async read(): Promise<SessionOwner | undefined> {
    const request = this.api
      .getKvText(USER_PAGE, { t: Date.now() }, { quiet: true })
      .pipe(timeout(PATIENCE));
    const reply = await firstValueFrom(request).catch(() => undefined);
    return reply === undefined ? undefined : sessionOwner(parseUserRecord(reply) ?? {});
  }
}
