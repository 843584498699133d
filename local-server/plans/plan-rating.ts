/** One user's stars for a plan, with comments and replies. */
export interface PlanRating {
  sessionRatingId: number;
  sessionEntityId: number;
  userAccountId: number;
  /** Id of the pupil in a shared account. */
  userProfileId?: number;
  /** 1 to 5. */
  rating: number;
  /** Epoch ms. */
  made: number;
  /** The user's own comment in `comments`; -1 without one. */
  rootCommentId: number;
  comments: PlanComment[];
}

export interface PlanComment {
  commentId: number;
  userAccountId: number;
  comment: string;
  made: number;
  /** Empty unless it was deleted. */
  deletorDate: string;
}
