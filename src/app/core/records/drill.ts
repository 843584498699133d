/** A flag that some replies send as a text. */
export type ServerFlag = boolean | string;

export const isSet = (flag: ServerFlag | undefined): boolean => flag === true || flag === 'true';

/**
 * A drill of the library. Replies use different names for the same value: read titles, texts, ids
 * and addresses through the functions of `item/drill-fields.ts`. Fields that are not listed here
 * are passed on unchanged.
 */
export interface IDrill {
  practiceVariantId: number;
  pVId?: string | number;
  oldPracticeCode?: string;
  /** Path of the drill's page: "drills/", sport folder, "/", category folder, "/", page name. */
  pageHref?: string;
  linkHref?: string;
  practiceUrl?: string;
  /** Some replies wrap the drill in this field. */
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

  /** Set for drills in lists: a plain-text description, and whether the video has spoken text. */
  tidyDescription?: string;
  showVolume?: boolean;
}
