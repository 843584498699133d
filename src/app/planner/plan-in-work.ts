import { signal } from '@angular/core';
import type { FolderPlan } from '../folders/session-folder';
import type { SessionEntityBean } from '../plan/session-plan';

/** How an editor is left. What is minimised is gone on with later; all else is done with. */
export type PlanEnd = 'minimised' | 'left';

/** A plan from its opening until it is left for good: in the editor, which alone writes it, or minimised. */
export class PlanInWork {
  /** In edit mode; an editor that opens enters it. */
  readonly isEditing = signal(false);
  /** The plan has changes that no save has sent. */
  readonly isChanged = signal(false);
  /** The server has taken it, perhaps without what has been changed since. */
  isSaved = false;
  /** It was left unsaved before this visit, and waits to be asked about. */
  isFromBefore = false;

  constructor(
    /** With every change; after a save the server's reply. */
    public plan: SessionEntityBean,
    readonly isOwner = false,
    /** Tells whoever opened the plan that it is left, and what was saved meanwhile. */
    public finish: (saved?: readonly (FolderPlan | undefined)[]) => void = () => undefined,
  ) {}

  /** What it comes to when its editor closes without a word, as by a tap beside it. */
  get end(): PlanEnd {
    return this.isEditing() ? 'minimised' : 'left';
  }
}
