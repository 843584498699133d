/*
 * Checks `menuEntries` and `hasQuickActions` with one table of situations. Each row states how it
 * differs from `nobodySpecial`, and the entries are compared as one joined string, so a wrong
 * order fails as well as a missing or extra entry.
 */
import { expect, it } from 'vitest';
import { hasQuickActions, menuEntries, type MenuSituation } from './menu-entries';

/**
 * A coach on a drill without drafts. Unchanged, it yields 'clipboard askQuestion'.
 */
const nobodySpecial: MenuSituation = {
  isSketch: false,
  isOwner: false,
  isStudent: false,
  isPupil: false,
  canAttach: true,
  canCopy: false,
  showOpenInCat: false,
  hasQuestionDraft: false,
  hasAnswerDraft: false,
  hasPlannerDraft: false,
};
/**
 * The open question draft replaces `askQuestion` by `addToQuestion`.
 */
const drafts = { hasQuestionDraft: true, hasAnswerDraft: true, hasPlannerDraft: true };

// With `canAttach` false, drafts for a question and an answer add nothing, but `addToPlan` depends
// on the plan draft alone and stays. The teacher of a class has `isStudent` without `isPupil`,
// which keeps `share` and still removes `askQuestion`.
it.each<[string, Partial<MenuSituation>, boolean, string]>([
  ['a coach on a drill', {}, true, 'clipboard askQuestion'],
  [
    'a coach from the newsfeed',
    { showOpenInCat: true },
    true,
    'clipboard askQuestion openInCategory',
  ],
  ['a coach with drafts', drafts, true, 'clipboard addToQuestion addToAnswer addToPlan'],
  ['a student', { isStudent: true }, false, 'clipboard'],
  [
    'a student with drafts',
    { isStudent: true, ...drafts },
    false,
    'clipboard addToQuestion addToAnswer addToPlan',
  ],
  [
    'a coach on a sketch',
    { isSketch: true, showOpenInCat: true },
    true,
    'clipboard askQuestion reportSketch',
  ],
  [
    'the owner of a sketch',
    { isSketch: true, isOwner: true, canCopy: true },
    false,
    'clipboard copy share askQuestion',
  ],
  [
    "a coach with drafts on a colleague's private sketch",
    { isSketch: true, canAttach: false, ...drafts },
    true,
    'clipboard addToPlan reportSketch',
  ],
  [
    'a student on their own sketch',
    { isSketch: true, isOwner: true, isStudent: true, isPupil: true, canCopy: true },
    false,
    'clipboard copy',
  ],
  [
    'the teacher of a class on their own sketch',
    { isSketch: true, isOwner: true, isStudent: true, canCopy: true },
    false,
    'clipboard copy share',
  ],
])('offers the right entries to %s', (_who, situation, quickActions, entries) => {
  const whole = { ...nobodySpecial, ...situation };
  expect(hasQuickActions(whole)).toBe(quickActions);
  expect(menuEntries(whole).join(' ')).toBe(entries);
});
