import type { CustomPracticeBean } from '../core/records/custom-practice';

/** A public drawing, as listed by the server. */
export type CommunitySketch = CustomPracticeBean & {
  publishId?: string;
  sportDetail?: { sportName?: string; sportDirectory?: string };
};

export interface CommunityCategory {
  sportCategoryId: number;
  categoryName: string;
}

/** One page of drawings. Some replies are just the list. */
export type CommunityPage =
  { sketches?: CommunitySketch[]; cachedTimestamp?: number } | CommunitySketch[];

export function sketchesOf(page: CommunityPage): CommunitySketch[] {
  const sketches = Array.isArray(page) ? page : page.sketches;
  if (!Array.isArray(sketches)) throw new Error('The reply holds no drawings.');
  return sketches.filter(Boolean);
}

/** The categories of each sport, in every language of the server. */
export type CategoryCounts = {
  languageCode: string;
  sports: { sportCodeId: number; categories: CommunityCategory[] }[];
}[];

/** Returns the address of the file in which the server keeps a prebuilt page. */
export function prebuiltFile(sportCodeId: number, sportCategoryId: number, offset: number): string {
  const category = sportCategoryId ? `_category_${sportCategoryId}` : '';
  return `/cachedMedia/media_${sportCodeId}${category}${offset > 0 ? `_offset${offset}` : ''}.html`;
}
