import type { Diagram } from '../pictures/diagram.ts';

export type SketchType = 'CHLK' | 'ANIM' | 'AWSU' | 'UVID' | 'CUST';

/** An item that somebody made: a drawing, an animation, an upload, a film of the video site. */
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
  /** In px; -1 while nobody knows. */
  width: number;
  height: number;
  /** Names its folder in the addresses of its pictures and files. */
  key: string;
  /** "" for own items; a film of the video site is named in one of three forms. */
  externalId: string | { youtube: string };
  /** The older form of `imageSource`, which only a few old items have. */
  fileName?: string;
  externalFilePath: string;
  mimeType: string;
  transcodingStatus: string;
  /** Of a film, in seconds. */
  videoDuration?: number;
  svgSource: string;
  /** The canvas that a drawing was made on, null for all others. */
  template: unknown;
  /** The drawing as the editor reads it back: JSON text. */
  document?: string;
  /** An animation as its editor reads it back, and as it is played: an SVG in percent escapes. */
  animation?: string;
  svg?: string;
  /** The picture that the app sent: base64 text of a PNG. */
  picture?: string;
  /** Samples are drawn when somebody looks at them. */
  diagram?: Diagram;
  /** Name of a sample film. */
  clip?: string;
}
