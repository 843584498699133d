import type { Person } from '../core/records/person';
import type { FolderPlan } from '../folders/session-folder';
import { planPath } from '../viewer/viewer-list';

/** A plan as lists and feeds send it, often with only some of its fields. */
export type PlanSummary = FolderPlan & {
  /** Some feeds send this instead of `title`. */
  sessionTitle?: string;
};

/** A plan in the library's list. */
export interface PublishedPlan extends PlanSummary {
  /** Time of publication in epoch ms. */
  modifiedDateMillis: number;
}

/** One user's star rating of a plan, with its comments. */
export interface SessionRating {
  sessionRatingId: number;
  /** 1 to 5. */
  rating: number;
  /** The text written with the rating; may be empty. */
  commentText: string;
  /** Id of the comment with the rating's own text. All other comments are replies. */
  rootCommentId: number;
  comments: RatingComment[];
}

export interface RatingComment {
  commentId: number;
  user?: Person;
  comment: string;
  /** Empty unless the comment was deleted. */
  deletorDate: string;
}

/** Returns a published plan's address in the app, made from its address on the web site. */
export function planAddress({ publishedSessionUrl }: PlanSummary): string | undefined {
  const path = planPath(publishedSessionUrl);
  return path && `/app/plans${path}`;
}

/** Returns the id at the end of a plan's file name, such as "quick-feet-100107.html". */
export function planIdIn(fileName: string): number | undefined {
  return Number(/-(\d+)(?:\.\w+)?$/.exec(fileName)?.[1]) || undefined;
}
