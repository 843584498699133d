/** A library drill in a plan. Every reply from the server has all its fields. */
export interface PracticeVariantBean {
  practiceVariantId: number;
  oldPracticeCode: string;
  fileType: string;
  variantCode: string;
  distance: number;
  groupSizeMax: number;
  groupSizeMin: number;
  level: number;
  rating: number;
  ratingCount: number;
  lastRated: string;
  typeCore: boolean;
  typeEndGame: boolean;
  typeWarmup: boolean;
  practice: PracticeBean;
  practiceVariantDetail: PracticeVariantDetail;
  ratings?: unknown[];
  title?: string;
  /** Copies of the drill's texts, for the clipboard's lists. */
  description?: string;
  coachingPoints?: string;
}

export interface PracticeBean {
  practiceId: number;
  authorName: string;
  colour: string;
  /** Storage path of an uploaded video. */
  externalFilePath: string;
  finished: boolean;
  hasThumbnails: boolean;
  live: boolean;
  singleFrame: boolean;
  videoAudio: boolean;
  videoDuration: number;
  videoSize: number;
  videoThumbnailCount: number;
  fileName: string;
  fileType: string;
  /** Size of the diagram in pixels. */
  width: number;
  height: number;
  hasMp4: boolean;
  hasHtml5: boolean;
  hasSvg: boolean;
  hasData: boolean;
  oldPracticeCode: string;
  sportDetail: {
    sportDetailId: number;
    sportDirectory: string;
    sportCodeId: number;
    sportName: string;
    languageId: number;
  };
  practiceDetail: {
    practiceDetailId: number;
    practiceName: string;
    description: string;
    equipment: string;
    languageId: number;
  };
}

/** Rich texts of one variant of a drill. */
export interface PracticeVariantDetail {
  about: string;
  editorsNotes: string;
  progression: string;
  setup: string;
  coachingPoints: string;
  discussion: string;
  introduction: string;
  languageId: number;
  practiceVariantDetailId: number;
}
