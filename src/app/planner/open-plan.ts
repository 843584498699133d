import { signal } from '@angular/core';
import type { SessionEntityBean } from '../plan/session-plan';

/**
 * How the editor was closed: the user continues with a "minimised" plan later, and is done with one
 * that was "left".
 */
export type PlanEnd = 'minimised' | 'left';

/**
 * A plan from opening until the user is done with it: either in the editor, the only place that
 * changes it, or minimised.
 */
export class OpenPlan {
  /** Whether the plan is in edit mode. If it is set beforehand, the editor opens in edit mode. */
  readonly isEditing = signal(false);
  /** Whether the plan has unsaved changes. */
  readonly isChanged = signal(false);
  /** Whether the plan was saved since the editor opened. It may have newer changes. */
  isSaved = false;
  /**
   * Whether the plan was restored when the app started, and the user hasn't continued with it yet.
   */
  isFromBefore = false;
  /**
   * Whether the record was loaded just now, to be edited at once. Otherwise it is loaded again
   * before the user may edit it.
   */
  isLatest = false;
  /** Whether the user has added rows that are still empty. They don't count as unsaved changes. */
  hasEmptyRows = false;
  /** Loads the plan again if it was not opened by its id. */
  loadAgain: (() => Promise<SessionEntityBean | undefined>) | undefined;

  constructor(
    /** The plan with all changes; after a save, the server's reply. */
    public plan: SessionEntityBean,
    /** Called when the user is done with the plan. */
    public finish: () => void = () => undefined,
  ) {}

  /**
   * How the plan is left if the dialog closes without a result, for example by a tap outside it.
   */
  get end(): PlanEnd {
    return this.isEditing() ? 'minimised' : 'left';
  }
}
