import type { UserAccount } from '../../account/user-details';
import type { MoreProps } from '../../viewer/content-item';
import type { PlanSummary, SessionRating } from '../published-plan';

/** From this width on, the page has two columns; px. */
const TWO_COLUMNS = 540;

/** Unknown, the width is 0. */
export const isNarrowPage = (width: number): boolean => !!width && width < TWO_COLUMNS;

/** Lists hold some ids as texts. */
export function isOwnPlan(plan: PlanSummary, user: UserAccount | undefined): boolean {
  return !!plan.authorId && Number(plan.authorId) === Number(user?.userAccountId);
}

/** Opened where plans are people's own, or their group's. */
export const amongOwn = ({ fromFolders, fromMyPlanSearch, sportHub }: MoreProps): boolean =>
  !!(fromFolders || fromMyPlanSearch || sportHub);

export interface PlanButtons {
  /** Those of the library: the plan, its document and its public link. */
  published: boolean;
  /** Those of a plan in somebody's folders. */
  own: boolean;
  /** There are pages to open, and not a document alone. */
  view: boolean;
}

export function buttonsFor(
  plan: PlanSummary,
  props: MoreProps,
  user: UserAccount | undefined,
  isNarrow: boolean,
): PlanButtons {
  const isPublished = !!plan.publishedSessionUrl;
  const canView = plan.canView === true || isOwnPlan(plan, user) || amongOwn(props);
  const own = isNarrow
    ? (!isPublished || !!props.sportHub) && canView
    : (plan.pricingTier ?? -1) === -1 && (isPublished || canView);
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
  /** Of all ratings, in per cent. */
  share: number;
}

/** How often each number of stars was given, from five down to one. */
export function starLevels(ratings: readonly SessionRating[], ratingCount = 0): StarLevel[] {
  return [5, 4, 3, 2, 1].map((stars) => {
    const count = ratings.filter(({ rating }) => rating === stars).length;
    return { stars, count, share: ratingCount ? (count / ratingCount) * 100 : 0 };
  });
}
