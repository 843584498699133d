import { hasNoDrills, type Sport } from '../../core/sports/sport-definition';
import type { IconName } from '../../ui/icon/icon-name';

/** A section as the tab rail and the round menu offer it; it declares itself. */
export interface Tab {
  /** The first word of its addresses. */
  name: string;
  label: string;
  icon: IconName;
  /** While it is not the current one, where there is another drawing for it. */
  quietIcon?: IconName;
  /** Who has it: coaches, or sports with drills or with a forum; without a need everybody. */
  needs?: 'coach' | 'drills' | 'answers';
  /** Has a place of its own apart from the main sections. */
  isAside?: boolean;
}

/** The main sections that a user of that kind has in a sport. */
export function mainTabs(
  tabs: readonly Tab[],
  isCoach: boolean,
  sport: Sport,
  hasAnswers = !!sport.hasAnswers,
): Tab[] {
  const has = { coach: isCoach, drills: !hasNoDrills(sport), answers: hasAnswers };
  return tabs.filter(({ isAside, needs }) => !isAside && (!needs || has[needs]));
}
