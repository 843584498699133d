/*
 * Turns the loosely named fields of a drill summary into the nested record that a plan keeps for a
 * library drill. A summary passes through one function, which picks the first filled value among
 * alternative names, converts strings to numbers and booleans, and fills the rest with defaults.
 * Missing texts become empty strings and unknown ids become -1, so later code can read nested
 * fields without checking for them. The sports service is asked only when the summary itself has
 * no sport code.
 */
import type { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import type { PracticeVariantBean } from './practice-variant';

/** A drill as lists, pages and searches return it, each with its own field names. */
export interface DrillSummary {
  pVId?: number | string;
  practiceVariantId?: number;
  oldPracticeCode?: string;
  fileType?: string;
  externalFilePath?: string;
  fileName?: string;
  width?: number | string;
  height?: number | string;
  hasMp4?: boolean | string;
  hasHtml5?: boolean | string;
  hasSvg?: boolean | string;
  hasData?: boolean | string;
  pracSportDir?: string;
  baseDir?: string;
  sportCodeId?: number;
  sportDetail?: { sportCodeId?: number } | null;
  pracSportName?: string;
  sportName?: string;
  pracTitle?: string;
  practiceTitle?: string;
  pracDescription?: string;
  description?: string;
  about?: string;
  editorsNotes?: string;
  progression?: string;
  setup?: string;
  discussion?: string;
  introduction?: string;
  pracCoachingPoints?: string;
  coachingPoints?: string;
}

/**
 * Flags may arrive as text, and the string 'false' is truthy, so a plain truth test would turn it
 * into true.
 */
const isTrue = (value: boolean | string | undefined): boolean => value === true || value === 'true';

/** Returns the record that a plan stores for a library drill; returns such a record unchanged. */
export function practiceVariantFromDrill(
  drill: DrillSummary | PracticeVariantBean,
  sports: Pick<SportDefinitionsService, 'getSportDefByName'>,
): PracticeVariantBean {
  // The same object comes back, not a copy, so a caller that changes the result also changes its
  // argument.
  if ('practice' in drill && 'practiceVariantDetail' in drill) return drill;
  const summary = drill as DrillSummary;
  const sportName = summary.pracSportName || summary.sportName || '';
  // The `||` chain skips 0 as well as missing values: a summary with sportCodeId 0 and
  // sportDetail.sportCodeId 5 gives 5 without a lookup by name.
  const sportCodeId =
    summary.sportCodeId ||
    summary.sportDetail?.sportCodeId ||
    sports.getSportDefByName(sportName)?.sportCodeId ||
    -1;
  // Both the variant and its nested practice carry these two fields, so they are built once and
  // spread into each.
  const code = { oldPracticeCode: summary.oldPracticeCode || '', fileType: summary.fileType || '' };
  // With pVId '42' and practiceVariantId 7 the id is the number 42; with neither it is -1.
  return {
    ...code,
    practiceVariantId: Number(summary.pVId || summary.practiceVariantId || -1),
    variantCode: 'U18',
    distance: 0,
    groupSizeMax: 0,
    groupSizeMin: 0,
    level: 0,
    rating: 0,
    ratingCount: 0,
    lastRated: '',
    typeCore: false,
    typeEndGame: false,
    typeWarmup: false,
    practice: {
      ...code,
      practiceId: -1,
      authorName: '',
      colour: '',
      externalFilePath: summary.externalFilePath || '',
      finished: false,
      hasThumbnails: false,
      live: false,
      singleFrame: false,
      videoAudio: false,
      videoDuration: -1,
      videoSize: -1,
      videoThumbnailCount: -1,
      fileName: summary.fileName || '',
      width: Number(summary.width || 0),
      height: Number(summary.height || 0),
      hasMp4: isTrue(summary.hasMp4),
      hasHtml5: isTrue(summary.hasHtml5),
      hasSvg: isTrue(summary.hasSvg),
      hasData: isTrue(summary.hasData),
      sportDetail: {
        sportDetailId: -1,
        sportDirectory: summary.pracSportDir || summary.baseDir || '',
        sportCodeId,
        sportName: '',
        languageId: 1000,
      },
      practiceDetail: {
        practiceDetailId: -1,
        practiceName: summary.pracTitle || summary.practiceTitle || '',
        description: summary.pracDescription || summary.description || '',
        equipment: '',
        languageId: -1,
      },
    },
    practiceVariantDetail: {
      about: summary.about || '',
      editorsNotes: summary.editorsNotes || '',
      progression: summary.progression || '',
      setup: summary.setup || '',
      coachingPoints: summary.pracCoachingPoints || summary.coachingPoints || '',
      discussion: summary.discussion || '',
      introduction: summary.introduction || '',
      languageId: -1,
      practiceVariantDetailId: -1,
    },
  };
}
