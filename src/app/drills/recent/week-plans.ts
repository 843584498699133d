import type { FolderSport, SessionOfWeek } from '../../account/user-details';
import type { PicturedPlan } from '../../ui/plan-picture';
import { planPath } from '../../viewer/viewer-list';

export interface WeekPlan extends PicturedPlan {
  sessionTitle: string;
  rating: number;
  shortStory: string;
  /** The plan's address in the app. */
  address: string;
}

export interface WeekPlans {
  all: WeekPlan[];
  /** How many of the plans, at the end of the list, are recent ones. */
  recent: number;
}

/**
 * Returns the sessions of the week, followed by recent ones. The first entry of each of the
 * server's lists is no plan.
 */
export function weekPlans(record: FolderSport | undefined): WeekPlans {
  const { sessionsOfWeek = [], recentSessionsOfWeek = [] } = record?.data ?? {};
  const week = sessionsOfWeek.slice(1);
  const recent = recentSessionsOfWeek.slice(1);
  return {
    all: week.length ? [...week, ...recent].map(weekPlan) : [],
    recent: recent.length,
  };
}

function weekPlan(plan: SessionOfWeek): WeekPlan {
  const { sessionTitle = '', rating = 0, shortStory = '', publishedSessionUrl = '' } = plan;
  return {
    ...(plan as PicturedPlan),
    sessionTitle: String(sessionTitle),
    rating: Number(rating),
    shortStory: String(shortStory),
    address: `/app/plans${planPath(String(publishedSessionUrl)) ?? ''}`,
  };
}
