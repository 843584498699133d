import type { BehaviorSubject } from 'rxjs';
import type { InsertTarget } from '../plan/insert-target';
import type { SessionEntityBean } from '../plan/session-plan';

/** What the plan editor offers to whoever opened it. */
export interface PlanEditor {
  /** The plan has changes that no save has sent. */
  readonly hasChanges: boolean;
  /** Saves the plan, also one without a title; false when it was not saved. */
  save(): Promise<boolean>;
  /** Closes; the plan stays with the parent. */
  minimise(): Promise<void>;
}

/** What the plan editor asks of whoever opened it. */
export interface PlannerParent {
  readonly minimisedSubject: BehaviorSubject<SessionEntityBean | undefined>;
  readonly insertTargetSubject: BehaviorSubject<InsertTarget | undefined>;

  discardMinimised(): void;
  startInsert(target: InsertTarget, editor: PlanEditor): Promise<void>;
  /** A plan was saved, as the server has replied it. */
  noteSaved(plan: SessionEntityBean): void;
  /** Shows the plan as a phone would. */
  mobilePreview(plan: SessionEntityBean): Promise<void>;
}
