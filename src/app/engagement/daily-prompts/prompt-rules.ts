import type { ActionMap, UserActionEntry } from '../../account/user-action.service';

export type PromptType =
  'normal' | 'askQuestion' | 'useClipboard' | 'multipleSports' | 'search' | 'favourite';

/**
 * Returns the prompt to show now, if any. Each kind is shown on two days at most, and not at all if
 * the user has already found the feature.
 */
type Rule = (actions: ActionMap, now: number) => PromptType | undefined;

/** In the device's time zone. */
const isSameDay = ({ latestDate }: UserActionEntry, now: number): boolean =>
  new Date(latestDate).toDateString() === new Date(now).toDateString();

const entryOf = (actions: ActionMap, name: string): UserActionEntry | undefined =>
  Object.hasOwn(actions, name) ? actions[name] : undefined;

/** Shows a prompt on two different days, and then applies the next rule. */
function twice(type: PromptType, shownBy: string, next?: Rule): Rule {
  return (actions, now) => {
    const shown = entryOf(actions, shownBy);
    if (!shown) return type;
    if (isSameDay(shown, now)) return undefined;
    return shown.action.count < 2 ? type : next?.(actions, now);
  };
}

/**
 * Returns a rule that has two stages: `rule` applies until the user has recorded the action `done`,
 * then `next`. With `waits`, `next` applies only from the following day on.
 */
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
