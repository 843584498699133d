import type { ServerFlag } from '../../core/records/drill';

/** A user's rating of a drill or sketch, with their comment. */
export interface DrillRating {
  practiceVariantRatingId: number;
  rating: number;
  commentText?: string;
  rootCommentId?: number;
  userAccount: RatingPerson;
  user?: RatingPerson;
  comment?: DrillComment;
}

export interface RatingPerson {
  userAccountId: number | string;
  fullName?: string;
  portraitSrc?: string;
  [field: string]: unknown;
}

export interface DrillComment {
  commentId: number;
  rootCommentId?: number;
  comment: string;
  user?: RatingPerson;
  deletorDate?: string;
  replies?: DrillComment[];
  /** The flags have a value while the comment waits for a review. */
  flaggedAdvertisement?: ServerFlag;
  flaggedInappropriate?: ServerFlag;
  flaggedDuplicate?: ServerFlag;
}
