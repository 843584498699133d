import type { CustomPracticeBean } from '../core/records/custom-practice';
import { PublishState } from '../core/records/enums';
import type { PracticeVariantBean } from './practice-variant';

/*
 * The server and the app always exchange whole session plans. Ids are -1 until the server has
 * stored a record. `deleted` records stay in their list until the next save, which writes the
 * `modified` ones. Fields that the server adds are sent back unchanged.
 */

/** Fields of every record in a list. */
export interface ListedRecord {
  /** Position in the list, not counting deleted records. */
  orderIndex: number;
  deleted: boolean;
  modified: boolean;
  /**
   * Identifies a record on this device: a new one until the server gives it an id, or a block that
   * waits for a diagram.
   */
  newKey?: string;
}

/** A plan: one with sections, a flat list of diagrams (the clipboard), or a summary in a list. */
export class SessionEntityBean {
  authorId = -1;
  canEdit = false;
  canView = false;
  coaches = '';
  date = '';
  deleted = false;
  /** Folder of the plan's generated pictures; empty until there is a thumbnail. */
  directory = '';
  rating = 0;
  equipment = '';
  fileSize = 0;
  /** Type of an uploaded document; empty for a plan made in the planner. */
  fileType = '';
  hasAnimations = false;
  hasImages = false;
  headerFields: HeaderField[] = [];
  isPublished = PublishState.UNCHECKED;
  isPrivate = false;
  keywords: unknown[] = [];
  longStory = '';
  modified = false;
  /** Scale of the diagrams in per cent; 0 uses the template's. */
  movieScale = 0;
  newsletter: unknown = null;
  openToPublic = false;
  ownerId = -1;
  pdfUrl = '';
  pricingTier = -1;
  publicTitle = '';
  publishedDate = '';
  publishedSessionUrl = '';
  publishId = '';
  purpose = '';
  ratingCount = 0;
  ratings: unknown[] = [];
  regenerateImages = false;
  resourceLocation = '';
  sessionEntityId = -1;
  sessionFolder: object = {};
  sessionFolderId = -1;
  /** The clipboard's diagrams; empty in a plan with sections. */
  sessionPractices: SessionPracticeBean[] = [];
  /** 2010 for a plan made in the planner, 1 for the clipboard. */
  sessionType = -1;
  sessNotes = '';
  shortStory = '';
  sportCategoriesDetails: unknown[] = [];
  sportCodeId = -1;
  templateSession = false;
  template = '';
  temporaryLink: string | null = null;
  textScale = 0;
  userDeleted = -1;
  userProfileId = -1;
  userRating: unknown = null;
  venue = '';

  title?: string;
  sections?: SessionSectionBean[];
  madeDate?: string | null;
  /** Time of the last save. */
  modifiedMillis?: number | string;
  /** Opened by a published link: read-only and never saved. */
  publishedPage?: boolean;
}

export class IClipboardSession extends SessionEntityBean {
  override title = '';
  override madeDate: string | null = '';
  override sections: SessionSectionBean[] = [];
  override temporaryLink: string | null = '';
}

/** A value in the template's header, footer or evaluation form, matched by position. */
export interface HeaderField {
  value: string;
  id: number;
  orderIndex: number;
  title: string;
  modified: boolean;
}

class Listed implements ListedRecord {
  orderIndex = 0;
  deleted = false;
  modified = false;
  newKey?: string;
}

export class SessionSectionBean extends Listed {
  sessionSectionId = -1;
  title?: string;
  practices?: SectionPracticeBean[];
}

/** A row of a section. */
export class SectionPracticeBean extends Listed {
  sectionPracticeId = -1;
  title?: string;
  duration?: string | null;
  columns?: PracticeColumnBean[];
}

export class PracticeColumnBean extends Listed {
  practiceColumnId = -1;
  heading?: string;
  notes?: PracticeNoteBean[];
}

/** A block of text with its diagrams; a heading such as "*Coaching Points" gives it a style. */
export class PracticeNoteBean extends Listed {
  practiceNoteId = -1;
  sessionPracticeCount = 0;
  heading?: string;
  /** Rich text. */
  notes?: string;
  sessionPractices?: SessionPracticeBean[];
}

/** A diagram: a library drill, a user-made item or a video of the video site. */
export class SessionPracticeBean extends Listed {
  sessionPracticeId = -1;
  title?: string;
  practiceVariant?: PracticeVariantBean | null;
  customPractice?: CustomPracticeBean | null;
  externalFile?: string | null;
  externalFileType?: string | null;
  adjustment?: string;
  /** Only for lists on this device. */
  tidyDescription?: string;
  calcScale?: number;
  /** Identifies the row on the screen, even before the server has given it an id. */
  row?: number;
  orderCode?: number;
}
