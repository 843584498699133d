import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import type { Values } from '../../core/http/query';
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
    const stored = await this.get<DrawingDocument & Pick<StoredDrawing, 'modified'>>(
      'drills/EditCustomPractice.do',
      { cpId: id, forward: 'ajax' },
    );
    if (!stored?.objects) {
      void this.toasts.presentToastWithOptions(NO_TEMPLATE, '', undefined, 5000);
      return undefined;
    }
    const record = await this.get<CustomPracticeBean>('drills/JSON/CustomPractice.do', {
      cpId: id,
      fw: 'js',
    });
    if (!record?.customPracticeId) {
      void this.toasts.presentToast(NO_RECORD);
      return undefined;
    }
    const sport = this.sports.getSportDefById(record.sportCodeId);
    const { modified, ...document } = stored;
    return sport && { document, modified, record, sport };
  }

  /** Nothing when the server fails or refuses. */
  private get<T extends object>(path: string, params: Values): Promise<T | undefined> {
    return firstValueFrom(this.api.getKv<T>(path, params)).then(
      (reply) => (accepted(reply) ? reply : undefined),
      () => undefined,
    );
  }
}
