import type { CustomPracticeBean } from '../core/records/custom-practice';

/** A public drawing, as the community's pages list it. */
export type CommunitySketch = CustomPracticeBean & {
  publishId?: string;
  sportDetail?: { sportName?: string; sportDirectory?: string };
};

export interface CommunityCategory {
  sportCategoryId: number;
  categoryName: string;
}

/** One page of drawings: some replies are the bare list. */
export type CommunityPage =
  { sketches?: CommunitySketch[]; cachedTimestamp?: number } | CommunitySketch[];

export function sketchesOf(page: CommunityPage): CommunitySketch[] {
  const sketches = Array.isArray(page) ? page : page.sketches;
  if (!Array.isArray(sketches)) throw new Error('The reply holds no drawings.');
  return sketches.filter(Boolean);
}

/** For every language that the server knows, the categories of its sports. */
export type CategoryCounts = {
  languageCode: string;
  sports: { sportCodeId: number; categories: CommunityCategory[] }[];
}[];

/** The file in which the server keeps a page ready. */
export function prebuiltFile(sportCodeId: number, sportCategoryId: number, offset: number): string {
  const category = sportCategoryId ? `_category_${sportCategoryId}` : '';
  return `/cachedMedia/media_${sportCodeId}${category}${offset > 0 ? `_offset${offset}` : ''}.html`;
}
