/** One person's stars for a plan, with the words that go with them and what others replied. */
export interface PlanRating {
  sessionRatingId: number;
  sessionEntityId: number;
  userAccountId: number;
  /** Of a pupil. */
  userProfileId?: number;
  /** 1 to 5. */
  rating: number;
  /** Epoch ms. */
  made: number;
  /** The comment with the rating's own words; -1 without any. */
  rootCommentId: number;
  comments: PlanComment[];
}

export interface PlanComment {
  commentId: number;
  userAccountId: number;
  comment: string;
  made: number;
  /** Empty for as long as it stands. */
  deletorDate: string;
}
