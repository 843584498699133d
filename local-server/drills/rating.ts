export type RatedKind = 'drill' | 'sketch';

/** One person's opinion of one item: stars, a comment, a heart, in any combination. */
export interface Rating {
  practiceVariantRatingId: number;
  kind: RatedKind;
  itemId: number;
  userAccountId: number;
  /** Of a pupil. */
  userProfileId?: number;
  /** 0 without stars. */
  rating: number;
  /** Epoch ms; -1 for never, or not any more. */
  ratingDateTimestamp: number;
  favouriteTimestamp: number;
  comment?: Comment;
}

export interface Comment {
  commentId: number;
  rootCommentId: number;
  userAccountId: number;
  comment: string;
  made: number;
  deletorDate: string;
  flaggedAdvertisement: boolean;
  flaggedInappropriate: boolean;
  flaggedDuplicate: boolean;
  replies: Comment[];
}
