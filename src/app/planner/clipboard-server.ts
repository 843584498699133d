import { inject, Service } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { USER_PAGE } from '../account/login-request';
import { parseUserRecord } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { clipboardIdIn } from './clipboard-entries';
import { encodePlan, readSavedPlan } from './plan-wire';
import type { IClipboardSession, SessionEntityBean } from './session-plan';

/** The main server's side of the clipboard. Each answer is `undefined` when none came. */
@Service()
export class ClipboardServer {
  private readonly api = inject(ApiService);

  /** Which clipboard the user has by now, 0 for none; `null` when the server does not say. */
  async currentId(): Promise<number | null | undefined> {
    const request = this.api.getKvText(USER_PAGE, `t=${Date.now()}&dec=none`, -1, true);
    const reply = await answer(request);
    return reply === undefined ? undefined : clipboardIdIn(parseUserRecord(reply) ?? {});
  }

  /** `null` for one that can't be read. */
  async open(id: number): Promise<SessionEntityBean | null | undefined> {
    const params = `seId=${id}&includeRatings=false&dec=none`;
    const reply = await answer(this.api.getKvText('drills/Planner/Open.do', params, -1, true));
    return reply === undefined ? undefined : (readSavedPlan(reply) ?? null);
  }

  async save(
    record: IClipboardSession,
    isPupil: boolean,
  ): Promise<SessionEntityBean | 'refused' | undefined> {
    const flags = `&userClipboard=true${isPupil ? '&clearUserClipboard=true' : ''}`;
    const body = `planner=${encodePlan(record)}${flags}&dec=none`;
    const request = this.api.postKvText('/drills/Planner/Save.do', '', -1, true, undefined, body);
    const reply = await answer(request);
    return reply?.includes('planner error') ? 'refused' : readSavedPlan(reply);
  }

  /** Ends the current clipboard; whether the server has heard it. */
  async clear(): Promise<boolean> {
    const request = this.api.getKv('/drills/ClearClipboard.do', 'dec=none', -1, false);
    return firstValueFrom(request).then(
      () => true,
      () => false,
    );
  }
}

function answer(request: Observable<string>): Promise<string | undefined> {
  return firstValueFrom(request).catch(() => undefined);
}
