import type { Person } from '../core/records/person';
import type { FolderPlan } from '../folders/session-folder';

/** A plan as lists and feeds send it, whole or in part. */
export type PlanSummary = FolderPlan & {
  /** In place of the title, in some feeds. */
  sessionTitle?: string;
  isOwner?: boolean;
};

/** A plan of the library as its list has it. */
export interface PublishedPlan extends PlanSummary {
  /** When it was published; epoch ms. */
  modifiedDateMillis: number;
}

/** One person's stars for a plan, with the comments on them. */
export interface SessionRating {
  sessionRatingId: number;
  /** 1 to 5. */
  rating: number;
  /** The rating's own words; empty without any. */
  commentText: string;
  /** The comment that holds them; every other one is a reply. */
  rootCommentId: number;
  comments: RatingComment[];
}

export interface RatingComment {
  commentId: number;
  user?: Person;
  comment: string;
  /** Empty for as long as it stands. */
  deletorDate: string;
}

/** A published plan's place in the app: what its path on the web site says after "/drills". */
export function planAddress({ publishedSessionUrl }: PlanSummary): string | undefined {
  const path = publishedSessionUrl?.split('/drills')[1];
  return path && `/app/plans${path}`;
}

/** The id at the end of a plan's file name: "quick-feet-100107.html". */
export function planIdIn(fileName: string): number | undefined {
  return Number(/-(\d+)(?:\.\w+)?$/.exec(fileName)?.[1]) || undefined;
}
