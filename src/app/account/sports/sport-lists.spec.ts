/*
 * Checks how the sport lists are sorted, merged and grouped. Small builders make records with just
 * the fields that the functions read, and results are compared as one string of names, which
 * checks content and order together.
 */
import { expect, it } from 'vitest';
import type { SportDefinition } from '../../core/sports/sport-definition';
import type { UserSportInterest } from '../user-details';
import { chooserSports, mergeInterests, sportsToAdd } from './sport-lists';

const interest = (interestId: number, sportCodeId: number, sportName: string) =>
  ({ interestId, sportCodeId, sportName }) as UserSportInterest;
const names = (list: { sportName: string }[]) => list.map(({ sportName }) => sportName).join(' ');
const byName = ({ sportName }: { sportName: string }) => sportName;

const rugby = interest(1, 1009, 'Rugby');
const hockey = interest(2, 1001, 'Hockey');
const netball = interest(3, 1002, 'Netball');

// The third entry repeats sport 1009 under another name, and the first entry for that sport is
// kept.
it("lists each of the user's sports once, by name", () => {
  const list = chooserSports([rugby, hockey, interest(9, 1009, 'Rugby again')]);
  expect(names(list)).toBe('Hockey Rugby');
});

// Without shown rows the list is sorted by name. In the third case Hockey disappears, Rugby keeps
// its place and Netball comes last, although it was published first.
it.each([
  [undefined, [rugby, hockey], 'Hockey Rugby'],
  [[hockey, rugby], [rugby, hockey, netball], 'Hockey Rugby Netball'],
  [[hockey, rugby], [netball, rugby], 'Rugby Netball'],
  [[hockey], [], ''],
])(
  'keeps the rows in their order when sports are added or removed',
  (shown, published, expected) => {
    expect(names(mergeInterests(shown, published, byName))).toBe(expected);
  },
);

it('groups the live sports that the user has not added', () => {
  const sport = (sportCodeId: number, sportName: string, more: Partial<SportDefinition> = {}) =>
    ({ sportCodeId, sportName, liveSport: true, fullSport: true, ...more }) as SportDefinition;
  const groups = sportsToAdd(
    [
      sport(1009, 'Rugby'),
      sport(1010, 'Tennis'),
      sport(1020, 'Agility'),
      sport(1012, 'Cricket'),
      sport(4460, 'Handball', { liveSport: false }),
      sport(2386, 'Gymnastics', { fullSport: false }),
      sport(4450, 'Athletics', { fullSport: false }),
    ],
    [rugby],
    byName,
  );
  // Handball is missing because it is not live, Gymnastics because its id is TO_BE_REPLACED, and
  // Rugby because the user has it. The names follow the order of the groups in the returned
  // object: full, add-on, community.
  expect(Object.values(groups).map(names)).toEqual(['Cricket Tennis', 'Agility', 'Athletics']);
});
