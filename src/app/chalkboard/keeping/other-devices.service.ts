import { inject, Service } from '@angular/core';
import { isSomebodyElse, type SessionOwner } from '../../account/session-owner';
import { SessionOwnerService } from '../../account/session-owner.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { DrawingQuestionsService } from '../editor/drawing-questions.service';
import type { ChalkBoardUserParams, OpenDrawing } from '../editor/open-drawing';
import { StoredDrawingService } from './stored-drawing.service';
import { UnansweredSavesService } from './unanswered-saves.service';

/** For a small question, before a save that takes longer; ms. */
const PATIENCE = 15_000;

/**
 * Sees to it that no drawing replaces one that another device or tab has saved meanwhile, unasked, and
 * that none is saved for somebody else.
 */
@Service()
export class OtherDevicesService {
  private readonly overlay = inject(LoadingOverlayService);
  private readonly owner = inject(SessionOwnerService);
  private readonly questions = inject(DrawingQuestionsService);
  private readonly stored = inject(StoredDrawingService);
  private readonly unanswered = inject(UnansweredSavesService);

  /**
   * The record under which a drawing is to be saved. "none" where the coach would rather not, or is no
   * longer signed in; "unread" where it can't be learnt what is there by now.
   */
  async recordToSave(
    drawing: OpenDrawing,
  ): Promise<CustomPracticeBean | 'none' | 'unread' | undefined> {
    const { record } = drawing;
    const change = await this.overlay.during(() => this.changeOf(drawing));
    if (change === 'unread') return change;
    if (change === 'not ours') {
      await this.questions.tellOfOtherUser();
      return 'none';
    }
    if (typeof change === 'object') return drawing.takeOver(change);
    if (!change || !record) return record;
    const answer = await this.questions.askWhichStays(change === 'gone');
    if (answer === 'copy') return { ...record, customPracticeId: -1 };
    return answer === 'replace' ? record : 'none';
  }

  /** What has become of a drawing on the server since its record was read; its record where that was this editor. */
  private async changeOf({
    record,
    sent,
    userParams,
  }: OpenDrawing): Promise<
    CustomPracticeBean | 'changed' | 'gone' | 'not ours' | 'unread' | undefined
  > {
    const owner = await this.owner.read();
    if (owner === undefined) return 'unread';
    // Who has only been signed out is signed in again for the save.
    if (owner.account && userParams && isSomebodyElse(drawerOf(userParams), owner)) {
      return 'not ours';
    }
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

function drawerOf({ userAccountId, userProfileId }: ChalkBoardUserParams): SessionOwner {
  return { account: Number(userAccountId), pupil: userProfileId };
}
