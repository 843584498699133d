import { inject, Service } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { FoldersService } from '../../folders/folders.service';
import { isAlike } from '../board/alike';
import type { DrawingDocument } from '../board/drawing-document';
import type { ChalkBoardUserParams, SentDrawing } from '../editor/open-drawing';
import { StoredDrawingService } from './stored-drawing.service';

/** After a first save without an answer, this many of the newest drawings are compared with it. */
const NEWEST = 5;
/** Timeout for each of the requests before a save; ms. */
const TIMEOUT_MS = 15_000;

export function sentDrawing(form: URLSearchParams): SentDrawing {
  const { objects, background } = JSON.parse(form.get('canvasJson') ?? '{}') as DrawingDocument;
  const customPracticeId = Number(form.get('cpId'));
  return { customPracticeId, title: form.get('title') ?? '', objects, background };
}

/** Finds out whether a save without an answer was stored after all. */
@Service()
export class UnansweredSavesService {
  private readonly folders = inject(FoldersService);
  private readonly stored = inject(StoredDrawingService);

  /**
   * Returns the record that the unanswered save created or changed. Returns nothing if the save was
   * not stored or the drawing was changed since, and "unread" if the server can't be reached.
   */
  async find(
    sent: SentDrawing,
    user: ChalkBoardUserParams = {},
  ): Promise<CustomPracticeBean | 'unread' | undefined> {
    const id = sent.customPracticeId;
    const candidates = id > 0 ? [id] : await this.newest(sent.title, user);
    if (!candidates) return 'unread';
    for (const candidate of candidates) {
      const document = await this.stored.documentOf(candidate, TIMEOUT_MS);
      if (!document) return 'unread';
      if (!isAlike(sent.objects, document.objects)) continue;
      const record = await this.stored.recordOf(candidate, TIMEOUT_MS);
      if (!record) return 'unread';
      if (record.customPracticeId) return record;
    }
    return undefined;
  }

  private async newest(
    title: string,
    { psfId, userProfileId }: ChalkBoardUserParams,
  ): Promise<number[] | undefined> {
    if (!psfId) return [];
    const contents = await this.folders.readNow(psfId, userProfileId).catch(() => undefined);
    if (!contents) return undefined;
    return (contents.media ?? [])
      .filter((item) => item.customType === 'CHLK' && (item.title ?? '') === title)
      .map(({ customPracticeId }) => customPracticeId)
      .sort((a, b) => b - a)
      .slice(0, NEWEST);
  }
}
