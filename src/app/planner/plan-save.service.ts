import { inject, Service } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { isOwn } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { queryOf } from '../core/http/query';
import { sendAndConfirm, isUnconfirmed, ChangeFailedError } from '../core/http/send-and-confirm';
import { CHANGE_TIMEOUT_MS } from '../core/http/timeout';
import { sleep } from '../core/timing';
import { mergePlans } from '../plan/merge-plans';
import { idOf, nameNewRecords, treeOf } from '../plan/plan-tree';
import { preparePlan, readSavedPlan } from '../plan/plan-wire';
import { isSentPlan, recogniseSent } from '../plan/recognise-sent';
import type { SessionEntityBean } from '../plan/session-plan';
import { PlanRecordService } from '../plans/plan-record.service';
import type { PlanSummary } from '../plans/published-plan';
import { type PlanDraft, PlanDraftsService, type PlanState } from './plan-drafts.service';
import { PlanLoaderService } from './plan-loader.service';
import { RecentPlansService } from './recent-plans.service';

/**
 * The plan as the server stored it, or undefined if the save was not confirmed and an error report
 * was sent.
 *
 * "gone": the plan was deleted or is no longer shared with the user. "read only": the user may no
 * longer edit it. "unread": the stored version could not be loaded, so saving might undo other
 * people's changes. "unsure": the save was not confirmed, and the error report could not be sent
 * either.
 */
export type Saved = SessionEntityBean | Obstacle | 'unsure' | undefined;
type Obstacle = 'gone' | 'read only' | 'unread';

const RETRY_DELAY_MS = 2000;
/** Longest wait for the error report to be sent (ms). */
const MAIL_TIMEOUT_MS = 3000;

/** Sends whole plans to the main server. */
@Service()
export class PlanSaveService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly feedback = inject(FeedbackService);
  private readonly loader = inject(PlanLoaderService);
  private readonly recents = inject(RecentPlansService);
  private readonly records = inject(PlanRecordService);
  private readonly states = new WeakMap<SessionEntityBean, PlanState>();
  /** Highest id of a plan opened or saved here. The server's lists may lack the newest plans. */
  private newest = 0;

  /** Remembers the server's version of a plan, before the user changes it. */
  begin(plan: SessionEntityBean): void {
    this.newest = Math.max(this.newest, plan.sessionEntityId);
    this.states.set(plan, { opened: structuredClone(plan) });
  }

  /**
   * Returns what the next save of this plan is based on. Drafts store it too, for use after a
   * restart.
   */
  stateOf(plan: SessionEntityBean): PlanState {
    return this.states.get(plan) ?? {};
  }

  private updateState(plan: SessionEntityBean, changes: PlanState): void {
    this.states.set(plan, { ...this.stateOf(plan), ...changes });
  }

  /** Continues with an unsaved draft, and merges in what the server has by now. */
  resume({ plan, ...state }: PlanDraft, stored?: SessionEntityBean): void {
    this.states.set(plan, state);
    if (state.opened && stored) this.merge(plan, state.opened, stored);
  }

  /** Saves the plan. Merges other people's changes into it first, even if the save then fails. */
  async save(plan: SessionEntityBean, isMinimised = false): Promise<Saved> {
    const obstacle = (await this.waitForEarlierSave(plan)) ?? (await this.mergeStoredVersion(plan));
    if (obstacle) return obstacle;
    nameNewRecords(plan);
    // The app may be closed before the answer arrives, although the save succeeds.
    this.updateState(plan, { sent: structuredClone(plan), sentAt: Date.now(), base: undefined });
    this.drafts.renew(plan, { plan, ...this.stateOf(plan) });
    const body = {
      dec: 'none',
      planner: JSON.stringify(preparePlan(plan, isMinimised ? null : '')),
    };
    // Requested as text, so that an expired session is noticed and the save is repeated in a new
    // one.
    const address = this.api.getFullUrl('drills/Planner/Save.do', -1);
    const request = this.api.postKvText(address, {}, { body });
    try {
      const find = () => this.findSent(plan);
      const saved = await sendAndConfirm(request, { read: readSavedPlan, find });
      this.begin(saved);
      await this.drafts.drop(plan);
      return saved;
    } catch (error) {
      // Keep `sentAt` if there was no answer: the server may still be processing the save.
      if (!isUnconfirmed(error)) this.updateState(plan, { sentAt: undefined });
      if (error instanceof ChangeFailedError && error.isRefused && error.reply)
        this.updateState(plan, { sent: undefined });
      const comments = `...\nplanner json = ${JSON.stringify(plan)}\n\nparams string = ${queryOf(body)}`;
      const mail = this.feedback.sendFeedback('Planner Saving Error NEW', comments);
      const isReported = await Promise.race([mail, sleep(MAIL_TIMEOUT_MS)]);
      return isReported ? undefined : 'unsure';
    }
  }

  /**
   * After a save without an answer, returns the stored plan if the save has arrived. Rejects if
   * that can't be checked.
   */
  private async findSent(plan: SessionEntityBean): Promise<SessionEntityBean | undefined> {
    const obstacle = await this.mergeStoredVersion(plan);
    if (obstacle === 'unread') throw new ChangeFailedError(false);
    const { opened, sent } = this.stateOf(plan);
    return obstacle || sent || hasNewRecords(plan) ? undefined : opened;
  }

  /**
   * Waits for an earlier save that got no answer: saving again while it is still on its way could
   * store everything twice.
   */
  private async waitForEarlierSave(plan: SessionEntityBean): Promise<Obstacle | undefined> {
    const end = Math.min(this.stateOf(plan).sentAt ?? 0, Date.now()) + CHANGE_TIMEOUT_MS;
    while (this.stateOf(plan).sent && Date.now() < end) {
      const obstacle = await this.mergeStoredVersion(plan);
      if (obstacle) return obstacle;
      if (this.stateOf(plan).sent) await sleep(RETRY_DELAY_MS);
    }
    return undefined;
  }

  private async mergeStoredVersion(plan: SessionEntityBean): Promise<Obstacle | undefined> {
    if (!(plan.sessionEntityId > 0)) return this.findFirstSave(plan);
    const { opened, sent } = this.stateOf(plan);
    if (!opened) return undefined;
    if (!sent) {
      const now = await this.records.find(plan.sessionEntityId);
      if (!now) return 'unread';
      if (now !== 'gone' && this.isUnchanged(opened, now)) return undefined;
    }
    const theirs = await this.loader.find(plan.sessionEntityId);
    if (!theirs) return 'unread';
    if (theirs === 'gone') return theirs;
    if (this.isReadOnly(theirs)) return 'read only';
    this.merge(plan, opened, theirs);
    return undefined;
  }

  /**
   * Merges the server's version into the plan. Without `opened`, `theirs` is the result of the
   * plan's first save.
   */
  private merge(
    plan: SessionEntityBean,
    opened: SessionEntityBean | undefined,
    theirs: SessionEntityBean,
  ): void {
    const { sent, base = opened } = this.stateOf(plan);
    const arrived = sent && recogniseSent(plan, sent, opened, theirs, base);
    const { sessionEntityId } = theirs;
    const merged = mergePlans(arrived ?? opened ?? theirs, plan, theirs);
    Object.assign(plan, merged, { sessionEntityId });
    const unconfirmed = arrived || !opened ? undefined : sent;
    this.updateState(plan, { opened: theirs, sent: unconfirmed, base: unconfirmed && base });
  }

  private isUnchanged({ modifiedMillis }: SessionEntityBean, now: PlanSummary): boolean {
    if (!now.modifiedMillis || this.isReadOnly(now)) return false;
    return `${now.modifiedMillis}` === `${modifiedMillis}`;
  }

  /** `canEdit` can be false even in the user's own plans. */
  private isReadOnly(plan: PlanSummary): boolean {
    return plan.canEdit === false && !isOwn(plan, this.account.currentUser());
  }

  /**
   * Looks for a new plan whose first save got no answer, because saving it again would create a
   * second plan. Only plans newer than all that existed before that save can match.
   */
  private async findFirstSave(plan: SessionEntityBean): Promise<'unread' | undefined> {
    const answer = await this.recents.loadPlans();
    const list = answer === 'unreadable' ? undefined : answer;
    const { newest, sent } = this.stateOf(plan);
    // A server that doesn't answer would not answer the save either.
    if (!answer || (!list && sent)) return 'unread';
    if (!sent || newest === undefined) {
      // If the list is missing, all plans of the next one count as older. The plan may then be saved
      // twice, but never over another.
      this.updateState(plan, {
        newest: list && Math.max(this.newest, ...list.map(({ id }) => id)),
      });
      return undefined;
    }
    for (const { id } of (list ?? []).filter((one) => one.id > newest)) {
      const stored = await this.loader.find(id);
      if (!stored) return 'unread';
      if (stored === 'gone' || !isSentPlan(sent, stored)) continue;
      this.merge(plan, undefined, stored);
      break;
    }
    return undefined;
  }
}

/** Whether the server hasn't given an id to every record yet. */
const hasNewRecords = (plan: SessionEntityBean): boolean =>
  [...treeOf(plan).values()].some(({ level, record }) => level >= 0 && !(idOf(record, level) > 0));
