import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { queryOf } from '../core/http/query';
import { mergePlans } from '../plan/merge-plans';
import { asStored, nameNewRecords } from '../plan/plan-tree';
import { preparePlan, readSavedPlan } from '../plan/plan-wire';
import { isSentPlan, recogniseSent } from '../plan/recognise-sent';
import type { SessionEntityBean } from '../plan/session-plan';
import { PlanRecordService } from '../plans/plan-record.service';
import { type PlanDraft, PlanDraftsService } from './plan-drafts.service';
import { PlanLoaderService } from './plan-loader.service';
import { RecentPlansService } from './recent-plans.service';

/**
 * The plan as the server now holds it; nothing when it was not taken, which the makers are told.
 * "gone": there is no such plan for this user any more. "read only": they may only look at it now.
 * "unread": it could not be learnt what others have changed, and a save would put that back.
 */
export type Saved = SessionEntityBean | Obstacle | undefined;
type Obstacle = 'gone' | 'read only' | 'unread';

/** How many of the newest plans may be the one whose first save got no answer. */
const NEWEST = 5;

/** Sends whole plans to the main server. */
@Service()
export class PlanSaveService {
  private readonly api = inject(ApiService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly feedback = inject(FeedbackService);
  private readonly loader = inject(PlanLoaderService);
  private readonly recents = inject(RecentPlansService);
  private readonly records = inject(PlanRecordService);
  /** Plans that are being edited, as the server had them before. */
  private readonly opened = new WeakMap<SessionEntityBean, SessionEntityBean>();
  /** What was sent of them without an answer: it may have arrived. */
  private readonly unanswered = new WeakMap<SessionEntityBean, SessionEntityBean>();

  /** Remembers a plan as the server has it: from here on it is edited. */
  begin(plan: SessionEntityBean): void {
    this.opened.set(plan, asStored(plan));
  }

  /** What a plan that is being edited needs to be taken up again after a restart. */
  stateOf(plan: SessionEntityBean): Omit<PlanDraft, 'plan'> {
    return { opened: this.opened.get(plan), sent: this.unanswered.get(plan) };
  }

  /** Goes on with a plan that was left unsaved, together with what the server holds by now. */
  resume({ plan, opened, sent }: PlanDraft, stored?: SessionEntityBean): void {
    if (sent) this.unanswered.set(plan, sent);
    if (!opened) return;
    this.opened.set(plan, opened);
    if (stored) this.merge(plan, opened, stored);
  }

  /** What others have changed meanwhile comes into the plan, also where the save then fails. */
  async save(plan: SessionEntityBean, isMinimised = false): Promise<Saved> {
    const obstacle = await this.takeIn(plan);
    if (obstacle) return obstacle;
    nameNewRecords(plan);
    const sent = structuredClone(plan);
    // The app may end before the answer comes, and the save be done all the same.
    this.unanswered.set(plan, sent);
    this.drafts.renew(plan, { plan, ...this.stateOf(plan) });
    const body = {
      dec: 'none',
      planner: JSON.stringify(preparePlan(plan, isMinimised ? null : '')),
    };
    // Read as text: that way a lost session is noticed, and the plan sent again in a new one.
    const request = this.api.postKvText('drills/Planner/Save.do', {}, { body });
    const reply = await firstValueFrom(request).catch(() => undefined);
    const saved = readSavedPlan(reply);
    if (saved || reply) this.unanswered.delete(plan);
    if (saved) await this.drafts.drop(plan);
    else {
      const comments = `...\nplanner json = ${JSON.stringify(plan)}\n\nparams string = ${queryOf(body)}`;
      void this.feedback.sendFeedback('Planner Saving Error NEW', comments);
    }
    return saved;
  }

  private async takeIn(plan: SessionEntityBean): Promise<Obstacle | undefined> {
    if (!(plan.sessionEntityId > 0)) return this.findFirstSave(plan);
    const opened = this.opened.get(plan);
    const sent = this.unanswered.get(plan);
    if (!opened || (!sent && (await this.isUnchanged(opened)))) return undefined;
    const theirs = await this.loader.find(plan.sessionEntityId);
    if (!theirs) return 'unread';
    if (theirs === 'gone') return theirs;
    if (theirs.canEdit === false) return 'read only';
    this.merge(plan, opened, theirs);
    return undefined;
  }

  private merge(
    plan: SessionEntityBean,
    opened: SessionEntityBean,
    theirs: SessionEntityBean,
  ): void {
    const sent = this.unanswered.get(plan);
    const before = (sent && recogniseSent(plan, sent, opened, theirs)) ?? opened;
    this.unanswered.delete(plan);
    Object.assign(plan, mergePlans(before, plan, theirs));
    this.opened.set(plan, theirs);
  }

  private async isUnchanged({
    sessionEntityId,
    modifiedMillis,
  }: SessionEntityBean): Promise<boolean> {
    const now = await this.records.read(sessionEntityId);
    if (!now?.modifiedMillis || now.canEdit === false) return false;
    return `${now.modifiedMillis}` === `${modifiedMillis}`;
  }

  /** A new plan whose first save got no answer may be there: another save would make a second one. */
  private async findFirstSave(plan: SessionEntityBean): Promise<'unread' | undefined> {
    const sent = this.unanswered.get(plan);
    if (!sent) return undefined;
    const newest = await this.recents.loadPlans();
    if (!newest) return 'unread';
    const candidates = newest.slice(0, NEWEST).filter(({ title }) => title === sent.title);
    for (const { id } of candidates) {
      const stored = await this.loader.find(id);
      if (!stored) return 'unread';
      if (stored === 'gone' || !isSentPlan(sent, stored)) continue;
      const before = recogniseSent(plan, sent, undefined, stored) ?? stored;
      Object.assign(plan, mergePlans(before, plan, stored), { sessionEntityId: id });
      this.opened.set(plan, stored);
      break;
    }
    this.unanswered.delete(plan);
    return undefined;
  }
}
