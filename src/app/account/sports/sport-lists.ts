import type { SportDefinition } from '../../core/sports/sport-definition';
import type { UserSportInterest } from '../user-details';
import { uniqueBy } from '../user-record';

/** Id of a sport whose users are asked to choose another one. */
export const TO_BE_REPLACED = 2386;

/** Returns the name of a sport's icon, such as "ico-Ice-Hockey" for "Ice Hockey". */
export const sportIcon = (name: string): `ico-${string}` => `ico-${name.replace(' ', '-')}`;

const inOrder = <T>(list: T[], label: (entry: T) => string): T[] =>
  [...list].sort((a, b) => label(a).localeCompare(label(b), undefined, { sensitivity: 'accent' }));

/** Returns the user's sports to choose from: each once, sorted by name. */
export function chooserSports(interests: UserSportInterest[]): UserSportInterest[] {
  return inOrder(
    uniqueBy(interests, (entry) => entry.sportCodeId),
    (entry) => entry.sportName,
  );
}

/**
 * Returns the editor's list after a change. Existing rows stay in their order, new ones come last,
 * and removed ones disappear.
 */
export function mergeInterests(
  shown: UserSportInterest[] | undefined,
  published: UserSportInterest[],
  label: (entry: UserSportInterest) => string,
): UserSportInterest[] {
  const now = uniqueBy(published, (entry) => entry.sportCodeId);
  if (!shown) return inOrder(now, label);
  const inOldOrder = shown.flatMap((row) =>
    now.filter((entry) => entry.interestId === row.interestId),
  );
  return [...inOldOrder, ...now.filter((entry) => !inOldOrder.includes(entry))];
}

export interface SportGroups {
  fullSports: SportDefinition[];
  /** Sports that can be added to any other. */
  addOnSports: SportDefinition[];
  communitySports: SportDefinition[];
}

/** Returns the live sports that the user hasn't added yet. */
export function sportsToAdd(
  definitions: SportDefinition[],
  interests: UserSportInterest[],
  label: (sport: SportDefinition) => string,
): SportGroups {
  const left = new Set([TO_BE_REPLACED, ...interests.map((entry) => entry.sportCodeId)]);
  const missing = inOrder(
    definitions.filter((sport) => sport.liveSport && !left.has(sport.sportCodeId)),
    label,
  );
  const isAddOn = ({ fullSport, sportName }: SportDefinition) =>
    fullSport && sportName === 'Agility';
  return {
    fullSports: missing.filter((sport) => sport.fullSport && !isAddOn(sport)),
    addOnSports: missing.filter(isAddOn),
    communitySports: missing.filter((sport) => !sport.fullSport),
  };
}
