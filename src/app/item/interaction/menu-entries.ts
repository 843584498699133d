/** On what item the menu stands, for whom, and what waits for one. */
export interface MenuSituation {
  isSketch: boolean;
  isOwner: boolean;
  isStudent: boolean;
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

/** Whether the row of favourite, comment, share and rate shows. */
export function hasQuickActions({ isOwner, isStudent }: MenuSituation): boolean {
  return !isOwner && !isStudent;
}

/** The entries that the menu offers, in order. */
export function menuEntries(of: MenuSituation): MenuEntry[] {
  const offered: [MenuEntry, boolean][] = [
    ['clipboard', true],
    ['copy', of.canCopy],
    ['share', of.isOwner],
    ['askQuestion', !of.hasQuestionDraft && !of.isStudent],
    ['addToQuestion', of.hasQuestionDraft],
    ['addToAnswer', of.hasAnswerDraft],
    ['addToPlan', of.hasPlannerDraft],
    ['openInCategory', of.showOpenInCat && !of.isSketch],
    ['reportSketch', of.isSketch && !of.isOwner],
  ];
  return offered.filter(([, isOffered]) => isOffered).map(([entry]) => entry);
}
