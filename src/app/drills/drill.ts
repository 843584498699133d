import type { AnswerThread } from '../answers/answer-thread';
import type { CardPlan } from '../frame/shared/components/session-card.component';

/** A flag that some replies write as a text. */
export type ServerFlag = boolean | string;

/**
 * A drill of the library. Replies name the same value differently: read titles, texts, ids and
 * addresses through the functions of `drill-fields.ts`. Fields not listed travel along unchanged.
 */
export interface IDrill {
  practiceVariantId: number;
  pVId?: string | number;
  oldPracticeCode?: string;
  /** Path of the drill's page: "drills/", sport folder, "/", category folder, "/", page name. */
  pageHref?: string;
  linkHref?: string;
  practiceUrl?: string;
  /** Some replies wrap the drill. */
  data?: IDrill;

  pracTitle?: string;
  practiceTitle?: string;
  title?: string;
  titleClipped?: string;
  pracDescription?: string;
  description?: string;
  descriptionStripped?: string;
  pracCoachingPoints?: string;
  coachingPoints?: string;
  progression?: string;
  setup?: string;
  introduction?: string;
  discussion?: string;
  about?: string;
  editorsNotes?: string;

  categoryName?: string;
  category?: string;
  drillCategoryFolder?: string;
  sportCodeId?: number;
  pracSportName?: string;
  sportName?: string;
  sportDetail?: { sportCodeId?: number; sportDirectory?: string; colour?: string };
  languageCode?: string;

  baseDir?: string;
  pracSportDir?: string;
  sportDirectory?: string;
  fileName?: string;
  fileType?: string;
  pracFileType?: string;
  hasHtml5?: ServerFlag;
  hasMp4?: ServerFlag;
  hasSvg?: ServerFlag;
  hasData?: ServerFlag;
  svgSource?: string;
  width?: number | string;
  height?: number | string;
  videoDuration?: number | string;
  videoAudio?: ServerFlag;
  externalFilePath?: string;
  colour?: string;
  pracBGColor?: string;

  rating?: number;
  ratingCount?: number;

  /** Added by lists: the plain description, and whether a film has a spoken one. */
  tidyDescription?: string;
  showVolume?: boolean;
}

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
