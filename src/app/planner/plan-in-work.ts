import { signal } from '@angular/core';
import type { FolderPlan } from '../folders/session-folder';
import type { SessionEntityBean } from '../plan/session-plan';

/** How an editor is left. What is minimised is gone on with later; the others are done with. */
export type PlanEnd = 'saved' | 'minimised' | 'left';

/** A plan from its opening until it is left for good: in the editor, which alone writes it, or minimised. */
export class PlanInWork {
  /** In edit mode; an editor that opens enters it. */
  readonly isEditing = signal(false);
  /** The plan has changes that no save has sent. */
  readonly isChanged = signal(false);
  /** The plan as the server last replied it, without what has been changed since. */
  saved: SessionEntityBean | undefined;
  /** It was left unsaved before this visit, and waits to be asked about. */
  isFromBefore = false;

  constructor(
    /** With every change; after a save the server's reply. */
    public plan: SessionEntityBean,
    readonly isOwner = false,
    /** Tells whoever opened the plan what became of it; nothing for one that was not saved. */
    public finish: (plan?: FolderPlan) => void = () => undefined,
  ) {}

  /** What it comes to when its editor closes without a word, as by a tap beside it. */
  get end(): PlanEnd {
    if (this.isEditing()) return 'minimised';
    return this.saved ? 'saved' : 'left';
  }
}
