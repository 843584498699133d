import { inject, Service } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { parseUserRecord } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { HttpQueueService } from '../core/http/http-queue.service';
import type { Values } from '../core/http/query';
import { sendAndConfirm } from '../core/http/send-and-confirm';
import { prepareEntry, readSavedPlan } from '../plan/plan-wire';
import type { IClipboardSession, SessionEntityBean } from '../plan/session-plan';
import { clipboardIdIn } from './clipboard-entries';

/**
 * Requests to the main server for the clipboard. They resolve to `undefined` if there is no answer.
 */
@Service()
export class ClipboardServer {
  private readonly api = inject(ApiService);
  private readonly queue = inject(HttpQueueService);

  /**
   * Returns the id of an account's current clipboard; 0 for none, `null` if the server doesn't say.
   */
  async currentId(userAccountId: number): Promise<number | null | undefined> {
    const request = this.api.getKvText(USER_PAGE, { t: Date.now() });
    const reply = await answer(request);
    if (reply === undefined) return undefined;
    const record = parseUserRecord(reply);
    if (record?.user?.userAccountId === userAccountId) return clipboardIdIn(record);
    // Unlike other requests, this one doesn't sign the user in again by itself.
    if (!record?.user) void this.queue.fireAutoLogin(false);
    return undefined;
  }

  async open(id: number): Promise<SessionEntityBean | 'refused' | undefined> {
    const params = { seId: id, includeRatings: false };
    return read(await answer(this.api.getKvText('drills/Planner/Open.do', params)));
  }

  /** Saves the user's clipboard or, without `flags`, a plan that used to be one. */
  async save(
    record: IClipboardSession,
    flags: Values = {},
  ): Promise<SessionEntityBean | 'refused' | undefined> {
    const body = { planner: JSON.stringify(cleanSessionPractices(record)), ...flags };
    const request = this.api.postKvText('/drills/Planner/Save.do', {}, { body });
    return read(await answer(request));
  }

  /** Tells the server that the user has no clipboard any more. */
  async end(): Promise<true | undefined> {
    return sendAndConfirm(this.api.getKvText('/drills/ClearClipboard.do')).catch(() => undefined);
  }
}

/** Returns a copy for sending, so that the displayed record keeps its texts. */
function cleanSessionPractices(record: IClipboardSession): IClipboardSession {
  const sessionPractices = record.sessionPractices.map((entry) => ({
    ...prepareEntry(entry),
    // Identifies the entry in case the answer with its new id is lost.
    row: entry.row,
  }));
  return { ...record, sessionPractices };
}

function answer<T>(request: Observable<T>): Promise<T | undefined> {
  return firstValueFrom(request).catch(() => undefined);
}

function read(reply: string | undefined): SessionEntityBean | 'refused' | undefined {
  const plan = readSavedPlan(reply);
  return !plan && reply?.includes('planner error') ? 'refused' : plan;
}
