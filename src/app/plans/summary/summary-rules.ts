import type { MoreProps } from '../../viewer/content-item';
import type { PlanSummary, SessionRating } from '../published-plan';

/** Smallest width in px at which the page has two columns. */
const TWO_COLUMNS = 540;

/** A width of 0 means that it is not known yet. */
export const isNarrowPage = (width: number): boolean => !!width && width < TWO_COLUMNS;

/** Whether the page was opened where the user sees their own plans or those of a group. */
export const amongOwn = ({ fromFolders, fromMyPlanSearch, sportHub }: MoreProps): boolean =>
  !!(fromFolders || fromMyPlanSearch || sportHub);

export interface PlanButtons {
  /** Show the buttons for library plans: the plan, its document and its public link. */
  published: boolean;
  /** Show the buttons for plans in a folder. */
  own: boolean;
  /** Show "VIEW": the plan has pages, not only a document. */
  view: boolean;
}

export function buttonsFor(plan: PlanSummary, props: MoreProps, isNarrow: boolean): PlanButtons {
  const isPublished = !!plan.publishedSessionUrl;
  const own = isNarrow ? !isPublished || !!props.sportHub : (plan.pricingTier ?? -1) === -1;
  return {
    published: isPublished,
    own: amongOwn(props) && own,
    view: !plan.longStory?.includes('PDFONLY'),
  };
}

/** Whether "VIEW" opens a document instead of pages. */
export function isDocument({ fileType, pdfUrl, template }: PlanSummary): boolean {
  if (fileType === 'aws-application/pdf') return true;
  if (!pdfUrl) return false;
  return fileType === 'application/pdf' || (fileType !== 'aws-kvsession' && template === '');
}

export interface StarLevel {
  stars: number;
  count: number;
  /** Percentage of all ratings. */
  share: number;
}

/** Returns how often each number of stars was given, from five down to one. */
export function starLevels(ratings: readonly SessionRating[], ratingCount = 0): StarLevel[] {
  return [5, 4, 3, 2, 1].map((stars) => {
    const count = ratings.filter(({ rating }) => rating === stars).length;
    return { stars, count, share: ratingCount ? (count / ratingCount) * 100 : 0 };
  });
}
