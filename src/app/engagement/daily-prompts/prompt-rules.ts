import type { ActionMap, UserActionEntry } from '../../account/user-action.service';

export type PromptType =
  'normal' | 'askQuestion' | 'useClipboard' | 'multipleSports' | 'search' | 'favourite';

/**
 * Which prompt is due now, by what the user has done and been shown. Each kind shows on two days at
 * most; what the user has found alone needs no prompt.
 */
type Rule = (actions: ActionMap, now: number) => PromptType | undefined;

/** By the calendar of the device. */
const isSameDay = ({ latestDate }: UserActionEntry, now: number): boolean =>
  new Date(latestDate).toDateString() === new Date(now).toDateString();

const entryOf = (actions: ActionMap, name: string): UserActionEntry | undefined =>
  Object.hasOwn(actions, name) ? actions[name] : undefined;

/** Shows a kind on its two days, then leaves the user to the next rule. */
function twice(type: PromptType, shownBy: string, next?: Rule): Rule {
  return (actions, now) => {
    const shown = entryOf(actions, shownBy);
    if (!shown) return type;
    if (isSameDay(shown, now)) return undefined;
    return shown.action.count < 2 ? type : next?.(actions, now);
  };
}

/** For what the user has done the next rule speaks at once, or on the next day. */
function unlessDone(done: string, rule: Rule, next?: Rule, waits = false): Rule {
  return (actions, now) => {
    const entry = entryOf(actions, done);
    if (!entry) return rule(actions, now);
    return waits && isSameDay(entry, now) ? undefined : next?.(actions, now);
  };
}

export const favouritesRule = unlessDone(
  'hasOpenedFavourites',
  twice('favourite', 'shownFavouritesToolTip'),
);

const clipboardRule = unlessDone(
  'usedClipboard',
  twice('useClipboard', 'shownClipToolTip', favouritesRule),
  favouritesRule,
);

export const drillRule = unlessDone(
  'openedInteractionButton',
  twice('normal', 'seenInteractionToolTip', clipboardRule),
  clipboardRule,
  true,
);

export const questionRule = unlessDone(
  'askQuestionWithDrill',
  twice('askQuestion', 'shownAskQuestionToolTip', favouritesRule),
  favouritesRule,
  true,
);

export const searchRule = unlessDone('usedSearch', twice('search', 'shownSearchToolTip'));
