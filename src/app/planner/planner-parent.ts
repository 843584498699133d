import type { BehaviorSubject } from 'rxjs';
import type { InsertTarget } from '../plan/insert-target';
import type { SessionEntityBean } from '../plan/session-plan';
import type { OpenPlan } from './open-plan';

/** What the plan editor offers to the service that opened it. */
export interface PlanEditor {
  /** Whether the plan has unsaved changes. */
  readonly hasChanges: boolean;
  /** Saves the plan, even without a title. Resolves to false if that failed. */
  save(): Promise<boolean>;
  /** Closes the editor; the parent keeps the plan. */
  minimise(): Promise<void>;
}

/** What the plan editor needs from the service that opened it. */
export interface PlannerParent {
  readonly minimisedSubject: BehaviorSubject<SessionEntityBean | undefined>;
  readonly insertTargetSubject: BehaviorSubject<InsertTarget | undefined>;

  /** Whether the minimised plan has anything to save. */
  hasMinimisedChanges(): boolean;
  discardMinimised(): void;
  /**
   * Loads an open plan again, because others may have changed it. Resolves to undefined if its
   * record has to stay or is up to date. `isCovered` covers the page meanwhile.
   */
  loadLatest(openPlan: OpenPlan, isCovered?: boolean): Promise<SessionEntityBean | undefined>;
  startInsert(target: InsertTarget, editor: PlanEditor): Promise<void>;
  /** Called after each save with the server's reply. */
  noteSaved(plan: SessionEntityBean): void;
  /** Shows the plan as on a phone. */
  mobilePreview(plan: SessionEntityBean): Promise<void>;
}
