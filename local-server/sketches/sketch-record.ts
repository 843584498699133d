import type { Diagram } from '../pictures/diagram.ts';

export type SketchType = 'CHLK' | 'ANIM' | 'AWSU' | 'UVID' | 'CUST';

/** An item made by a user: a drawing, an animation, an upload, or a video of the video site. */
export interface Sketch {
  customPracticeId: number;
  customType: SketchType;
  title: string;
  /** HTML. */
  description: string;
  coachingPoints: string;
  sportCodeId: number;
  /** -1 for none. */
  sportCategoryId: number;
  sessionFolderId: number;
  authorId: number;
  /** The pupil of a shared school account who made it; -1 for none. */
  userProfileId: number;
  /** Epoch ms. */
  created: number;
  modified: number;
  privateContent: boolean;
  poorQuality: boolean;
  /** In px; -1 until they are measured. */
  width: number;
  height: number;
  /** Folder name in the addresses of its pictures and files. */
  key: string;
  /** Id of a video on the video site, stored in one of three forms; "" for all other items. */
  externalId: string | { youtube: string };
  /** Older name for `imageSource`; only a few old items have it. */
  fileName?: string;
  externalFilePath: string;
  mimeType: string;
  transcodingStatus: string;
  /** Length of a video in seconds. */
  videoDuration?: number;
  svgSource: string;
  /** The canvas of a drawing; null for all other items. */
  template: unknown;
  /** The drawing in the editor's format, as JSON. */
  document?: string;
  /**
   * The animation in the editor's format; `svg` is the file that the app plays, with percent
   * escapes.
   */
  animation?: string;
  svg?: string;
  /** Path of the picture that the app sent. */
  picture?: string;
  /** Only on samples: their picture is drawn on request. */
  diagram?: Diagram;
  /** Name of the sample video. */
  clip?: string;
}
