import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { saysNoRole } from '../../core/http/lost-session';
import { parseBooleans } from '../../core/json-parser.service';
import { readJson } from '../../core/read-json';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { ToastService } from '../../core/toast.service';
import type { DrawingDocument } from '../board/drawing-document';

export interface StoredDrawing {
  document: DrawingDocument;
  /** When it was last saved, as its record says it too. */
  modified?: number | string;
  record: CustomPracticeBean;
  sport: SportDefinition;
}

/** How long a coach waits for a drawing to open; ms. */
const PATIENCE = 60_000;

const NO_TEMPLATE = 'error opening CP : no template found';
const NO_RECORD =
  'Unfortunately there was an error during\nhe last chalkboard process that could not be completed at this time.';

/** Reads drawings back from the server. */
@Service()
export class StoredDrawingService {
  private readonly api = inject(ApiService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly toasts = inject(ToastService);

  /** All that the editor needs of a drawing; nothing when it can't be had, which the user is told. */
  async read(id: number): Promise<StoredDrawing | undefined> {
    const stored = await this.documentOf(id);
    if (!stored?.objects) {
      void this.toasts.presentToastWithOptions(NO_TEMPLATE, '', undefined, 5000);
      return undefined;
    }
    const record = await this.recordOf(id);
    if (!record?.customPracticeId) {
      void this.toasts.presentToast(NO_RECORD);
      return undefined;
    }
    const sport = this.sports.getSportDefById(record.sportCodeId);
    const { modified, ...document } = stored;
    return sport && { document, modified, record, sport };
  }

  /** Empty where there is no such drawing for this user, nothing where the server gives no answer. */
  documentOf(id: number, patience?: number) {
    type Stored = DrawingDocument & Pick<StoredDrawing, 'modified'>;
    const query = { cpId: id, forward: 'ajax' };
    return this.ask<Stored>('drills/EditCustomPractice.do', query, patience);
  }

  /** The same of its record. */
  async recordOf(id: number, patience?: number) {
    const query = { cpId: id, fw: 'js' };
    const path = 'drills/JSON/CustomPractice.do';
    const record = await this.ask<CustomPracticeBean>(path, query, patience);
    parseBooleans(record);
    return record;
  }

  /** As a text: in a record, the word "true" on a sheet would no longer be one. */
  private async ask<T extends object>(
    path: string,
    query: { cpId: number },
    patience = PATIENCE,
  ): Promise<T | undefined> {
    const request = this.api.getKvText(path, query, { patience });
    const reply = await firstValueFrom(request).catch(() => 'no role');
    if (saysNoRole(reply)) return undefined;
    // A refusal is a text, as JSON or bare.
    const record = readJson<T>(reply);
    return record && typeof record === 'object' ? record : ({} as T);
  }
}
