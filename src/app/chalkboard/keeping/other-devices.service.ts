import { inject, Service } from '@angular/core';
import { isSomebodyElse, type SessionOwner } from '../../account/session-owner';
import { SessionOwnerService } from '../../account/session-owner.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { isAlike } from '../board/alike';
import { DrawingQuestionsService } from '../editor/drawing-questions.service';
import type { ChalkBoardUserParams, Drawn, OpenDrawing } from '../editor/open-drawing';
import { StoredDrawingService } from './stored-drawing.service';
import { UnansweredSavesService } from './unanswered-saves.service';

/** Timeout for the requests before a save; ms. */
const TIMEOUT_MS = 15_000;

/**
 * A save since the editor last read the record: its own one, whose answer was lost, or one by
 * another device. Contains the new record.
 */
type Change =
  { ownSave: CustomPracticeBean } | { otherSave: CustomPracticeBean; isRedrawn: boolean };

/**
 * Checks before each save whether another device or tab has changed the drawing, and whether
 * another user is signed in now.
 */
@Service()
export class OtherDevicesService {
  private readonly overlay = inject(LoadingOverlayService);
  private readonly owner = inject(SessionOwnerService);
  private readonly questions = inject(DrawingQuestionsService);
  private readonly stored = inject(StoredDrawingService);
  private readonly unanswered = inject(UnansweredSavesService);

  /**
   * Returns the record to save the drawing under. "none": the user cancelled or somebody else is
   * signed in. "unread": the server's version could not be read.
   */
  async recordToSave(
    drawing: OpenDrawing,
  ): Promise<CustomPracticeBean | 'none' | 'unread' | undefined> {
    const { record } = drawing;
    const change = await this.overlay.during(() => this.changeOf(drawing));
    if (change === 'unread') return change;
    if (change === 'not ours') {
      await this.questions.showOtherUserNotice();
      return 'none';
    }
    if (change && change !== 'gone' && 'ownSave' in change)
      return drawing.useStoredRecord(change.ownSave);
    if (!change || !record) return record;
    // Don't ask if only the title or the folder was changed.
    if (change === 'gone' || change.isRedrawn) {
      const answer = await this.questions.askWhichStays(change === 'gone');
      if (answer === 'copy') return { ...record, customPracticeId: -1 };
      if (answer !== 'replace') return 'none';
    }
    if (change === 'gone' || drawing.isRenamed) return record;
    return { ...record, title: change.otherSave.title };
  }

  /** Returns what has happened to the drawing on the server since its record was read. */
  private async changeOf({
    record,
    sent,
    stored,
    userParams,
  }: OpenDrawing): Promise<Change | 'gone' | 'not ours' | 'unread' | undefined> {
    const owner = await this.owner.read();
    if (owner === undefined) return 'unread';
    // If nobody is signed in, the save itself signs the user in again.
    if (owner.account && userParams && isSomebodyElse(drawerOf(userParams), owner)) {
      return 'not ours';
    }
    const last = sent();
    const own = last && (await this.unanswered.find(last, userParams));
    if (own) return own === 'unread' ? own : { ownSave: own };
    if (!record || record.customPracticeId < 1) return undefined;
    const now = await this.stored.recordOf(record.customPracticeId, TIMEOUT_MS);
    if (!now) return 'unread';
    if (!now.customPracticeId) return 'gone';
    if (now.modified === record.modified) return undefined;
    const drawing = await this.stored.documentOf(record.customPracticeId, TIMEOUT_MS);
    if (!drawing) return 'unread';
    return { otherSave: now, isRedrawn: !looksAlike(drawing, stored()) };
  }
}

const looksAlike = (one: Drawn, other: Drawn | undefined): boolean =>
  !!other && one.background === other.background && isAlike(one.objects, other.objects);

function drawerOf({ userAccountId, userProfileId }: ChalkBoardUserParams): SessionOwner {
  return { account: Number(userAccountId), pupil: userProfileId };
}
