import type { IDrill } from '../core/records/drill';

/** A heading or category in a sport's list. */
export interface SportCategory {
  /** Missing for a category. */
  type?: 'mainHeading' | 'subFolder';
  catTitle: string;
  /** Last segment of the category's address. */
  catFolder?: string;
  description?: string;
}

export interface CategoryIndex {
  practices: IDrill[];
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
