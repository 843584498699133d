export type RatedKind = 'drill' | 'sketch';

/** What one user said about one item: stars, a comment and a favourite, each of them optional. */
export interface Rating {
  practiceVariantRatingId: number;
  kind: RatedKind;
  itemId: number;
  userAccountId: number;
  /** Id of the pupil in a shared account. */
  userProfileId?: number;
  /** 1 to 5; 0 without stars. */
  rating: number;
  /** Epoch ms; -1 if there are no stars or if it isn't a favourite. */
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
