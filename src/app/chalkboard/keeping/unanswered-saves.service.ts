import { inject, Service } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { FoldersService } from '../../folders/folders.service';
import { isAlike } from '../board/alike';
import type { DrawingDocument } from '../board/drawing-document';
import type { ChalkBoardUserParams } from '../editor/open-drawing';
import { StoredDrawingService } from './stored-drawing.service';

/** A drawing as it was sent, while nobody knows whether it arrived. */
export interface SentDrawing {
  /** Below 1 for a new one. */
  customPracticeId: number;
  title: string;
  /** As the server gives them back. */
  objects: DrawingDocument['objects'];
}

/** How many of the newest drawings may be the one whose first save got no answer. */
const NEWEST = 5;
/** For one of several small questions before a save; ms. */
const PATIENCE = 15_000;

export function sentDrawing(form: URLSearchParams): SentDrawing {
  const { objects } = JSON.parse(form.get('canvasJson') ?? '{}') as DrawingDocument;
  return { customPracticeId: Number(form.get('cpId')), title: form.get('title') ?? '', objects };
}

/** Learns what became of saves without an answer: the server may have done them all the same. */
@Service()
export class UnansweredSavesService {
  private readonly folders = inject(FoldersService);
  private readonly stored = inject(StoredDrawingService);

  /**
   * The record of the drawing as that save has left it. Nothing when it did not arrive, or somebody
   * has changed the drawing since; "unread" when that can't be learnt now.
   */
  async find(
    sent: SentDrawing,
    user: ChalkBoardUserParams = {},
  ): Promise<CustomPracticeBean | 'unread' | undefined> {
    const id = sent.customPracticeId;
    const candidates = id > 0 ? [id] : await this.newest(sent.title, user);
    if (!candidates) return 'unread';
    for (const candidate of candidates) {
      const document = await this.stored.documentOf(candidate, PATIENCE);
      if (!document) return 'unread';
      if (!isAlike(sent.objects, document.objects)) continue;
      const record = await this.stored.recordOf(candidate, PATIENCE);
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
