import type { IDrill, ServerFlag } from '../core/records/drill';
import type { AnswerThread } from '../answers/answer-thread';
import type { CardPlan } from '../ui/cards/session-card.component';

/** A heading or a category of a sport's list, in display order. */
export interface SportCategory {
  /** Absent for a category. */
  type?: 'mainHeading' | 'subFolder';
  catTitle: string;
  /** Last segment of the category's address. */
  catFolder?: string;
  description?: string;
}

export interface CategoryIndex {
  practices: IDrill[];
}

export interface RelatedContent {
  /** When a prebuilt file was made; epoch ms. */
  cachedTimestamp?: number;
  drills?: IDrill[];
  sessions?: CardPlan[];
  questions?: AnswerThread[];
}

/** The last drill opened from a category. */
export interface RecentDrill {
  url?: string;
  drillIndex?: number;
  lastCat?: SportCategory;
  sportCodeId?: number;
  currentSportFolder?: string;
  sportCategory?: SportCategory[];
}

/** A drill of the recently viewed list and of the featured ones. */
export interface FeaturedDrill {
  title: string;
  titleClipped: string;
  category: string;
  descriptionStripped: string;
  fileName: string;
  fileType: string;
  sportDirectory: string;
  practiceUrl: string;
  rating: number;
  ratingCount: number;
  sportCodeId: number;
  sportName: string;
  lastViewed: string;
}

/** One person's rating of a drill or sketch, with the comment written beside it. */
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
  /** Set to anything while the comment waits for a review. */
  flaggedAdvertisement?: ServerFlag;
  flaggedInappropriate?: ServerFlag;
  flaggedDuplicate?: ServerFlag;
}
