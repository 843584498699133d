/*
 * Plays the prompt rules through a simulated month and compares what they show, written as day and
 * prompt type, with an expected string. The rules and the simulation share one `ActionMap`: shown
 * prompts and the user's own deeds are recorded in it, and the next call of the rule reads them.
 * Dates are built in local time, because the rules compare local calendar days.
 */
import { expect, it } from 'vitest';
import type { ActionMap } from '../../account/user-action.service';
import {
  drillRule,
  favouritesRule,
  type PromptType,
  questionRule,
  searchRule,
} from './prompt-rules';

/**
 * The names must match those that the rules look up. Otherwise a rule would find no entry and
 * return the same prompt at every drill of the month.
 */
const RECORDED: Partial<Record<PromptType, string>> = {
  normal: 'seenInteractionToolTip',
  askQuestion: 'shownAskQuestionToolTip',
  useClipboard: 'shownClipToolTip',
  search: 'shownSearchToolTip',
  favourite: 'shownFavouritesToolTip',
};

function record(actions: ActionMap, name: string, at: number): void {
  const count = (actions[name]?.action.count ?? 0) + 1;
  actions[name] = { action: { count }, latestDate: at };
}

/**
 * Simulates 30 days on which a user opens a drill in the morning and another late in the evening.
 * `does` lists what else the user does at the end of a day. Returns the prompts shown.
 */
function month(rule: typeof drillRule, does: Record<number, string> = {}): string {
  const actions: ActionMap = {};
  const shown: string[] = [];
  for (let day = 1; day <= 30; day++) {
    // The drill at 23:50 finds the prompt recorded at 8:50 on the same day, so the rule returns
    // nothing and a day appears at most once in the result.
    for (const hour of [8, 23]) {
      const now = new Date(2026, 2, day, hour, 50).getTime();
      const type = rule(actions, now);
      if (!type) continue;
      shown.push(`${day} ${type}`);
      record(actions, RECORDED[type]!, now);
    }
    const deed = does[day];
    // At 23:55 the deed follows both drills, so it takes effect on the next day: with the menu
    // opened on day 1, `normal` still appears that day and `useClipboard` on day 2.
    if (deed) record(actions, deed, new Date(2026, 2, day, 23, 55).getTime());
  }
  return shown.join(', ');
}

it.each<[string, Record<number, string>, string]>([
  [
    'do nothing on their own',
    {},
    '1 normal, 2 normal, 3 useClipboard, 4 useClipboard, 5 favourite, 6 favourite',
  ],
  [
    'open the menu on the first day',
    { 1: 'openedInteractionButton' },
    '1 normal, 2 useClipboard, 3 useClipboard, 4 favourite, 5 favourite',
  ],
  [
    'use the clipboard before its prompt is due',
    { 2: 'usedClipboard' },
    '1 normal, 2 normal, 3 favourite, 4 favourite',
  ],
  [
    'find everything in the first days',
    { 1: 'openedInteractionButton', 2: 'usedClipboard', 3: 'hasOpenedFavourites' },
    '1 normal, 2 useClipboard, 3 favourite',
  ],
])('during a month, shows the right prompts at drills to users who %s', (_what, does, shown) => {
  expect(month(drillRule, does)).toBe(shown);
});

it.each<[string, typeof drillRule, Record<number, string>, string]>([
  ['favourites', favouritesRule, {}, '1 favourite, 2 favourite'],
  ['favourites that were found', favouritesRule, { 1: 'hasOpenedFavourites' }, '1 favourite'],
  ['questions', questionRule, {}, '1 askQuestion, 2 askQuestion, 3 favourite, 4 favourite'],
  ['search', searchRule, {}, '1 search, 2 search'],
  ['search that was used', searchRule, { 1: 'usedSearch' }, '1 search'],
])('during a month, shows the right prompts for %s', (_what, rule, does, shown) => {
  expect(month(rule, does)).toBe(shown);
});

it('shows no prompt on the day on which the user has opened the menu', () => {
  const actions: ActionMap = {};
  const at = new Date(2026, 2, 1, 23, 59).getTime();
  record(actions, 'openedInteractionButton', at);
  // The second call is 120,000 ms later, at 00:01 on the next day, when the wait in `drillRule` is
  // over.
  expect([at, at + 120_000].map((now) => drillRule(actions, now))).toEqual([
    undefined,
    'useClipboard',
  ]);
});
