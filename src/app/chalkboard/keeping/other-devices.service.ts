import { inject, Service } from '@angular/core';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { DrawingQuestionsService } from '../editor/drawing-questions.service';
import type { OpenDrawing } from '../editor/open-drawing';
import { StoredDrawingService } from './stored-drawing.service';
import { UnansweredSavesService } from './unanswered-saves.service';

/** For a small question, before a save that takes longer; ms. */
const PATIENCE = 15_000;

/** Sees to it that no drawing replaces one that another device or tab has saved meanwhile, unasked. */
@Service()
export class OtherDevicesService {
  private readonly overlay = inject(LoadingOverlayService);
  private readonly questions = inject(DrawingQuestionsService);
  private readonly stored = inject(StoredDrawingService);
  private readonly unanswered = inject(UnansweredSavesService);

  /**
   * The record under which a drawing is to be saved. "none" where the coach would rather not, "unread"
   * where it can't be learnt what is there by now.
   */
  async recordToSave(
    drawing: OpenDrawing,
  ): Promise<CustomPracticeBean | 'none' | 'unread' | undefined> {
    const { record } = drawing;
    const isNew = !record || record.customPracticeId < 1;
    if (isNew && !drawing.sent()) return record;
    const change = await this.overlay.during(() => this.changeOf(drawing));
    if (change === 'unread') return change;
    if (typeof change === 'object') return drawing.takeOver(change);
    if (!change || isNew) return record;
    const answer = await this.questions.askWhichStays(change === 'gone');
    if (answer === 'copy') return { ...record, customPracticeId: -1 };
    return answer === 'replace' ? record : 'none';
  }

  /** What has become of a drawing on the server since its record was read; its record where that was this editor. */
  private async changeOf({
    record,
    sent,
    userParams,
  }: OpenDrawing): Promise<CustomPracticeBean | 'changed' | 'gone' | 'unread' | undefined> {
    const last = sent();
    const own = last && (await this.unanswered.find(last, userParams));
    if (own) return own;
    if (!record || record.customPracticeId < 1) return undefined;
    const now = await this.stored.recordOf(record.customPracticeId, PATIENCE);
    if (!now) return 'unread';
    if (!now.customPracticeId) return 'gone';
    return now.modified === record.modified ? undefined : 'changed';
  }
}
