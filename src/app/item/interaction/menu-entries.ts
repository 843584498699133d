/** The item, the user's role and the open drafts, which decide about the menu's entries. */
export interface MenuSituation {
  isSketch: boolean;
  isOwner: boolean;
  /** Whether a class uses the account: its pupils, or their teacher. */
  isStudent: boolean;
  isPupil: boolean;
  canAttach: boolean;
  canCopy: boolean;
  showOpenInCat: boolean;
  hasQuestionDraft: boolean;
  hasAnswerDraft: boolean;
  hasPlannerDraft: boolean;
}

export type MenuEntry =
  | 'clipboard'
  | 'copy'
  | 'share'
  | 'askQuestion'
  | 'addToQuestion'
  | 'addToAnswer'
  | 'addToPlan'
  | 'openInCategory'
  | 'reportSketch';

/** Whether to show the buttons for favourite, comment, share and rate. */
export function hasQuickActions({ isOwner, isStudent }: MenuSituation): boolean {
  return !isOwner && !isStudent;
}

/** Returns the menu's entries in order. */
export function menuEntries(of: MenuSituation): MenuEntry[] {
  const offered: [MenuEntry, boolean][] = [
    ['clipboard', true],
    ['copy', of.canCopy],
    // Pupils can't publish, so others could not open the link.
    ['share', of.isOwner && !of.isPupil],
    ['askQuestion', of.canAttach && !of.hasQuestionDraft && !of.isStudent],
    ['addToQuestion', of.canAttach && of.hasQuestionDraft],
    ['addToAnswer', of.canAttach && of.hasAnswerDraft],
    ['addToPlan', of.hasPlannerDraft],
    ['openInCategory', of.showOpenInCat && !of.isSketch],
    ['reportSketch', of.isSketch && !of.isOwner],
  ];
  return offered.filter(([, isOffered]) => isOffered).map(([entry]) => entry);
}
