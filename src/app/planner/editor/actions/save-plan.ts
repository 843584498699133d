import { inject, Injectable, signal } from '@angular/core';
import { UserAccountService } from '../../../account/user-account.service';
import { UserActionService } from '../../../account/user-action.service';
import { isOwn } from '../../../account/user-record';
import { AlertService } from '../../../core/alert.service';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { shareRunningCall } from '../../../core/share-running-call';
import { asNewPlan } from '../../../plan/plan-edits';
import type { SessionEntityBean } from '../../../plan/session-plan';
import { NoticeService } from '../../../ui/notice.service';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlanSaveService } from '../../plan-save.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { LongRow } from './long-row';

const USED = 'usedPlanner';
/** How long the "saved" notice is shown (ms). */
const SAVED_MS = 1500;
const CHECKING = 'Checking whether your last save arrived…';
const ON_DEVICE = 'It is kept on this device, so please try again.';
/** Title and text for each reason why the plan can't be saved any more. */
const DELETED = ['Plan deleted', 'This plan has been deleted elsewhere.'];
/**
 * For other people's plans, the server doesn't tell whether they were deleted or are no longer
 * shared.
 */
const NOT_FOUND = ['Plan not found', 'This plan was deleted, or is no longer shared with you.'];
const READ_ONLY = ['No edit access', 'You may only view this plan now.'];

/** Saves the plan. If the server doesn't confirm that, the plan keeps its unsaved changes. */
@Injectable()
export class SavePlan {
  private readonly alerts = inject(AlertService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly notices = inject(NoticeService);
  private readonly server = inject(PlanSaveService);
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private readonly planDocument = inject(PlanDocument);
  private readonly drafts = inject(PlanDraftsService);
  private readonly editing = inject(PlannerEditingService);
  private readonly longRow = inject(LongRow);

  /** The editor is disabled while this is true. */
  readonly isSaving = signal(false);

  /** Saves the editor's plan, or the given minimised one. Resolves to false if that failed. */
  readonly save = shareRunningCall((minimised?: SessionEntityBean, skipTitleCheck?: boolean) =>
    this.send(minimised, skipTitleCheck),
  );

  private async send(minimised?: SessionEntityBean, skipTitleCheck = false): Promise<boolean> {
    this.longRow.clear();
    this.editing.updateEditing();
    const { planDocument } = this;
    if (!minimised && !planDocument.plan.title && !skipTitleCheck && !(await this.editTitle())) {
      return false;
    }
    if (minimised) minimised.title ||= `Autosave ${randomNumber()}${randomNumber()}`;
    this.isSaving.set(true);
    const plan = minimised ?? planDocument.plan;
    const message = this.server.stateOf(plan).sent && CHECKING;
    const saved = await this.overlay
      .during(() => this.server.save(plan, !!minimised), { message })
      .finally(() => this.isSaving.set(false));
    if (saved && typeof saved === 'object') {
      this.received(saved, !!minimised);
      return true;
    }
    // The save may have merged other people's changes into the plan.
    planDocument.layOut();
    if (saved === 'gone' || saved === 'read only') return this.saveAnew(saved, minimised);
    await this.alerts.say(
      saved === 'unread'
        ? `Your plan could not be saved. ${ON_DEVICE}`
        : saved === 'unsure'
          ? `We could not confirm that your plan was saved. ${ON_DEVICE}`
          : 'error saving plan, Kestrova has been emailed',
    );
    return false;
  }

  /** Offers to save the content as a new plan, because the old one can't be saved any more. */
  private async saveAnew(
    reason: 'gone' | 'read only',
    minimised?: SessionEntityBean,
  ): Promise<boolean> {
    const gone = minimised ?? this.planDocument.plan;
    const deleted = isOwn(gone, this.account.currentUser()) ? DELETED : NOT_FOUND;
    const [header, why] = reason === 'read only' ? READ_ONLY : deleted;
    const question = `${why} Keep yours as a new plan?`;
    if (!(await this.alerts.confirm(question, header, 'Keep it'))) return false;
    if (!minimised) this.planDocument.show(asNewPlan(gone), true);
    const isSaved = await this.send(minimised && asNewPlan(gone), true);
    // The new plan has its own draft by now.
    if (isSaved || !minimised) await this.drafts.drop(gone);
    return isSaved;
  }

  private received(saved: SessionEntityBean, isMinimised: boolean): void {
    const { parent } = this.planDocument;
    parent?.noteSaved(structuredClone(saved));
    if (isMinimised) {
      parent?.discardMinimised();
    } else {
      this.planDocument.openPlan().isSaved = true;
      this.planDocument.show(saved, false);
    }
    this.notices.show(
      'far-save',
      isMinimised ? 'planner.minimisedSaved' : 'planner.saved',
      SAVED_MS,
    );
    void this.actions.recordOnce(USED);
  }

  /** Asks for a title. Resolves to false if the user cancels or enters none. */
  private async editTitle(): Promise<boolean> {
    const { data } = await this.alerts.open<{ title: string }>({
      header: 'Add Title',
      inputs: [{ name: 'title', type: 'text', placeholder: 'Untitled' }],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Ok', role: 'ok' },
      ],
    });
    const title = data?.title.trim();
    if (title) this.planDocument.apply({ field: 'title', value: title });
    return !!title;
  }
}

const randomNumber = (): number => Math.floor(Math.random() * 10_001);
