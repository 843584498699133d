import { inject, Service } from '@angular/core';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { sendAndConfirm, isUnsure, Undone } from '../core/http/send-and-confirm';
import { queryOf } from '../core/http/query';
import { pause } from '../core/pause';
import { mergePlans } from '../plan/merge-plans';
import { nameNewRecords } from '../plan/plan-tree';
import { preparePlan, readSavedPlan } from '../plan/plan-wire';
import { isSentPlan, recogniseSent } from '../plan/recognise-sent';
import type { SessionEntityBean } from '../plan/session-plan';
import { PlanRecordService } from '../plans/plan-record.service';
import { type PlanDraft, PlanDraftsService, type PlanState } from './plan-drafts.service';
import { PlanLoaderService } from './plan-loader.service';
import { RecentPlansService } from './recent-plans.service';

/**
 * The plan as the server now holds it; nothing when it was not taken, which the makers are told.
 * "gone": there is no such plan for this user any more. "read only": they may only look at it now.
 * "unread": it could not be learnt what others have changed, and a save would put that back.
 * "unsure": nobody can be reached who knows whether it was taken.
 */
export type Saved = SessionEntityBean | Obstacle | 'unsure' | undefined;
type Obstacle = 'gone' | 'read only' | 'unread';

/** So long the server may be at work on a save whose end nobody has seen; ms. */
const AT_WORK = 30_000;
const LOOK_AGAIN = 2000;
/** How long somebody waits to hear whether the makers know; ms. */
const MAIL_PATIENCE = 3000;

/** Sends whole plans to the main server. */
@Service()
export class PlanSaveService {
  private readonly api = inject(ApiService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly feedback = inject(FeedbackService);
  private readonly loader = inject(PlanLoaderService);
  private readonly recents = inject(RecentPlansService);
  private readonly records = inject(PlanRecordService);
  private readonly states = new WeakMap<SessionEntityBean, PlanState>();
  /** The highest id of a plan that was opened or saved here: lists of plans may lack the newest. */
  private newest = 0;

  /** Remembers a plan as the server has it, before anything is done with it here. */
  begin(plan: SessionEntityBean): void {
    this.newest = Math.max(this.newest, plan.sessionEntityId);
    this.states.set(plan, { opened: structuredClone(plan) });
  }

  /** What a save of this plan is made from; also to take it up again after a restart. */
  stateOf(plan: SessionEntityBean): PlanState {
    return this.states.get(plan) ?? {};
  }

  private note(plan: SessionEntityBean, changes: PlanState): void {
    this.states.set(plan, { ...this.stateOf(plan), ...changes });
  }

  /** Goes on with a plan that was left unsaved, together with what the server holds by now. */
  resume({ plan, ...state }: PlanDraft, stored?: SessionEntityBean): void {
    this.states.set(plan, state);
    if (state.opened && stored) this.merge(plan, state.opened, stored);
  }

  /** What others have changed meanwhile comes into the plan, also where the save then fails. */
  async save(plan: SessionEntityBean, isMinimised = false): Promise<Saved> {
    const obstacle = (await this.awaitFormer(plan)) ?? (await this.takeIn(plan));
    if (obstacle) return obstacle;
    nameNewRecords(plan);
    // The app may end before the answer comes, and the save be done all the same.
    this.note(plan, { sent: structuredClone(plan), sentAt: Date.now() });
    this.drafts.renew(plan, { plan, ...this.stateOf(plan) });
    const body = {
      dec: 'none',
      planner: JSON.stringify(preparePlan(plan, isMinimised ? null : '')),
    };
    // Read as text: that way a lost session is noticed, and the plan sent again in a new one.
    const request = this.api.postKvText('drills/Planner/Save.do', {}, { body });
    try {
      const find = () => this.findSent(plan);
      const saved = await sendAndConfirm(request, { read: readSavedPlan, find });
      this.begin(saved);
      await this.drafts.drop(plan);
      return saved;
    } catch (error) {
      // Without an answer the server may still be at work on it.
      if (!isUnsure(error)) this.note(plan, { sentAt: undefined });
      if (error instanceof Undone && error.isRefused && error.reply)
        this.note(plan, { sent: undefined });
      const comments = `...\nplanner json = ${JSON.stringify(plan)}\n\nparams string = ${queryOf(body)}`;
      const mail = this.feedback.sendFeedback('Planner Saving Error NEW', comments);
      const isTold = await Promise.race([mail, pause(MAIL_PATIENCE)]);
      return isTold ? undefined : 'unsure';
    }
  }

  /** What the server has of a plan whose save got no answer, if that has arrived. Fails if it can't be read. */
  private async findSent(plan: SessionEntityBean): Promise<SessionEntityBean | undefined> {
    const obstacle = await this.takeIn(plan);
    if (obstacle === 'unread') throw new Undone(false);
    const { opened, sent } = this.stateOf(plan);
    return obstacle || sent ? undefined : opened;
  }

  /** A save whose end nobody has seen may still arrive: another one beside it would double it. */
  private async awaitFormer(plan: SessionEntityBean): Promise<Obstacle | undefined> {
    const end = Math.min(this.stateOf(plan).sentAt ?? 0, Date.now()) + AT_WORK;
    while (this.stateOf(plan).sent && Date.now() < end) {
      const obstacle = await this.takeIn(plan);
      if (obstacle) return obstacle;
      if (this.stateOf(plan).sent) await pause(LOOK_AGAIN);
    }
    return undefined;
  }

  private async takeIn(plan: SessionEntityBean): Promise<Obstacle | undefined> {
    if (!(plan.sessionEntityId > 0)) return this.findFirstSave(plan);
    const { opened, sent } = this.stateOf(plan);
    if (!opened || (!sent && (await this.isUnchanged(opened)))) return undefined;
    const theirs = await this.loader.find(plan.sessionEntityId);
    if (!theirs) return 'unread';
    if (theirs === 'gone') return theirs;
    if (theirs.canEdit === false) return 'read only';
    this.merge(plan, opened, theirs);
    return undefined;
  }

  /** Without `opened`, `theirs` is what came of the plan's first save. */
  private merge(
    plan: SessionEntityBean,
    opened: SessionEntityBean | undefined,
    theirs: SessionEntityBean,
  ): void {
    const { sent } = this.stateOf(plan);
    const arrived = sent && recogniseSent(plan, sent, opened, theirs);
    const { sessionEntityId } = theirs;
    const merged = mergePlans(arrived ?? opened ?? theirs, plan, theirs);
    Object.assign(plan, merged, { sessionEntityId });
    this.note(plan, { opened: theirs, sent: arrived || !opened ? undefined : sent });
  }

  private async isUnchanged({
    sessionEntityId,
    modifiedMillis,
  }: SessionEntityBean): Promise<boolean> {
    const now = await this.records.read(sessionEntityId);
    if (!now?.modifiedMillis || now.canEdit === false) return false;
    return `${now.modifiedMillis}` === `${modifiedMillis}`;
  }

  /**
   * A new plan whose first save got no answer may be there: another save would make a second one. It can
   * only be newer than all that were there before that save.
   */
  private async findFirstSave(plan: SessionEntityBean): Promise<'unread' | undefined> {
    const list = await this.recents.loadPlans();
    const { newest = Infinity, sent } = this.stateOf(plan);
    // Without a network the save would fail, too.
    if (!list && (sent || !navigator.onLine)) return 'unread';
    const plans = list ?? [];
    if (!sent) {
      this.note(plan, { newest: Math.max(this.newest, ...plans.map(({ id }) => id)) });
      return undefined;
    }
    for (const { id } of plans.filter((one) => one.id > newest)) {
      const stored = await this.loader.find(id);
      if (!stored) return 'unread';
      if (stored === 'gone' || !isSentPlan(sent, stored)) continue;
      this.merge(plan, undefined, stored);
      break;
    }
    return undefined;
  }
}
