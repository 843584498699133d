import { hasNoDrills, type Sport } from '../../core/sports/sport-definition';
import type { IconName } from '../../ui/icon/icon-name';

/** A section in the tab rail and in the round menu. Each section declares its own. */
export interface Tab {
  /** First part of its addresses after "/app/". */
  name: string;
  label: string;
  icon: IconName;
  /** Icon for while another tab is open, if it differs. */
  quietIcon?: IconName;
  /**
   * Who gets this tab: coaches, or users of sports with drills or a forum. Without it, everybody.
   */
  needs?: 'coach' | 'drills' | 'answers';
  /** Whether it is shown apart from the main sections. */
  isAside?: boolean;
}

/** Returns the main sections for a kind of user in a sport. */
export function mainTabs(
  tabs: readonly Tab[],
  isCoach: boolean,
  sport: Sport,
  hasAnswers = !!sport.hasAnswers,
): Tab[] {
  const has = { coach: isCoach, drills: !hasNoDrills(sport), answers: hasAnswers };
  return tabs.filter(({ isAside, needs }) => !isAside && (!needs || has[needs]));
}
