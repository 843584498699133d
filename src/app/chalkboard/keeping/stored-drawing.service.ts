import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { saysNoRole } from '../../core/http/lost-session';
import { parseBooleans } from '../../core/json-parser.service';
import { readJson } from '../../core/read-json';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import type { DrawingDocument } from '../board/drawing-document';

export interface StoredDrawing {
  document: DrawingDocument;
  /** Time of the last save, in the same form as in the record. */
  modified?: number | string;
  record: CustomPracticeBean;
  sport: SportDefinition;
}

/** Timeout for opening a drawing; ms. */
const TIMEOUT_MS = 60_000;

/** Loads drawings from the server. */
@Service()
export class StoredDrawingService {
  private readonly api = inject(ApiService);
  private readonly sports = inject(SportDefinitionsService);

  /** Loads all that the editor needs. Resolves to the reason if that fails. */
  async read(id: number): Promise<StoredDrawing | 'no template' | 'no record' | undefined> {
    const stored = await this.documentOf(id);
    if (!stored?.objects) return 'no template';
    const record = await this.recordOf(id);
    if (!record?.customPracticeId) return 'no record';
    const sport = this.sports.getSportDefById(record.sportCodeId);
    const { modified, ...document } = stored;
    return sport && { document, modified, record, sport };
  }

  /**
   * Resolves to an empty object if the user has no such drawing, and to nothing if the server
   * doesn't answer.
   */
  documentOf(id: number, timeoutMs?: number) {
    type Stored = DrawingDocument & Pick<StoredDrawing, 'modified'>;
    const query = { cpId: id, forward: 'ajax' };
    return this.request<Stored>('drills/EditCustomPractice.do', query, timeoutMs);
  }

  /** Loads a drawing's record; resolves like `documentOf`. */
  async recordOf(id: number, timeoutMs?: number) {
    const query = { cpId: id, fw: 'js' };
    const path = 'drills/JSON/CustomPractice.do';
    const record = await this.request<CustomPracticeBean>(path, query, timeoutMs);
    parseBooleans(record);
    return record;
  }

  /**
   * Requests the reply as text, because the usual parser would turn the word "true" on a sheet into
   * a boolean.
   */
  private async request<T extends object>(
    path: string,
    query: { cpId: number },
    timeoutMs = TIMEOUT_MS,
  ): Promise<T | undefined> {
    const request = this.api.getKvText(path, query, { timeoutMs });
    const reply = await firstValueFrom(request).catch(() => 'no role');
    if (saysNoRole(reply)) return undefined;
    // The server refuses with a text, either plain or as a JSON string.
    const record = readJson<T>(reply);
    return record && typeof record === 'object' ? record : ({} as T);
  }
}
