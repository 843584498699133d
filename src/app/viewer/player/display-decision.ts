import type { IDrill, ServerFlag } from '../../core/records/drill';
import { isSet } from '../../core/records/drill';
import { videoId, type PicturedSketch } from '../../ui/sketch-picture';

/** How the item is played; "still" is a plain picture. */
export type PlayerMode = 'still' | 'video' | 'youtube' | 'svg' | 'converted';

export interface PlayerDecision {
  mode: PlayerMode;
  /** Id of the video on YouTube. */
  youtube?: string;
  /** Address of the plain video file. */
  mp4?: string;
  /** For uploads, the server also offers better formats at addresses that expire. */
  isUpload?: boolean;
  /** "mm:ss" */
  duration?: string;
  hasAudio?: boolean;
  /** Height of the cover divided by its width; 0 for 16:9. */
  scale: number;
  /** Aspect ratio of the video; empty for 16:9. */
  aspect: '' | '9:16' | '16:9' | '12:9' | '9:11' | '4:3';
  /** Shows the whole of a portrait video inside a landscape frame. */
  isFitted?: boolean;
  background?: string;
  /** Display width of a frame-based animation in px. */
  svgWidth: number;
  /** Fields that are missing in the drill's record and are added to it. */
  completed?: { baseDir?: string; fileType?: string };
  /** Message to the user when the record lacks something that its kind requires. */
  complaint?: string;
}

export interface PlayerFacts {
  /** Address of uploaded files and library videos, without a trailing slash. */
  mediaHost: string;
  inPortrait: boolean;
  /** A phone in a window under 480 px. */
  isSmallPhone: boolean;
}

/** The fields of a user-made item that decide how it is played. */
export interface PlayedSketch extends PicturedSketch {
  customPracticeId?: number;
  oldPracticeCode?: string;
  mimeType?: string;
  externalFilePath?: string;
  svgSource?: string;
  videoDuration?: number | string;
  videoAudio?: ServerFlag;
  videoThumbnail?: string | null;
  transcodingStatus?: string;
}

/** Drills whose converted animation has never worked. */
const BROKEN_HTML5 =
  'left2right gkrighthan gklefthand video27 defending2 video29 defending1 elimin4'.split(' ');
const STILLS = ['CHLK', '10', '9'];
/** In this sport, a video without a duration is really a converted animation. */
const ANIMATED_SPORT = 1003;
/** Width of the player in px. */
const WIDTH = 300;

const still: PlayerDecision = { mode: 'still', scale: 0, aspect: '', svgWidth: 200 };

/** Decides how to show a library drill. Returns undefined if the record doesn't name its folder. */
export function checkDrill(drill: IDrill, facts: PlayerFacts): PlayerDecision | undefined {
  const base = baseFolder(drill);
  if (base === undefined) return undefined;
  const fileType = drill.fileType || drill.pracFileType || '';
  const completed = { baseDir: base.folder, ...(fileType && { fileType }) };
  const background = drill.colour
    ? drill.pracBGColor
    : (drill.sportDetail?.colour ?? base.background);
  const common = { ...still, background, completed };

  if (STILLS.includes(fileType)) return common;
  if (fileType === 'AWSU') return { ...common, ...uploadedDrill(drill, facts) };
  if (fileType === 'ANIM') return drill.svgSource ? svg(common, drill) : common;

  const isConverted = isSet(drill.hasHtml5) && !BROKEN_HTML5.includes(drill.oldPracticeCode ?? '');
  if (fileType === 'VMP4') {
    const isVideo = Number(drill.videoDuration) > 0 || drill.sportCodeId !== ANIMATED_SPORT;
    if (isVideo) return libraryVideo(common, drill, base.folder, facts);
    return isConverted ? { ...common, mode: 'converted' } : common;
  }
  if (isConverted) return { ...common, mode: 'converted' };
  if (isSet(drill.hasSvg) || drill.svgSource) return drill.svgSource ? svg(common, drill) : common;
  if (isSet(drill.hasMp4)) return libraryVideo(common, drill, base.folder, facts);
  return common;
}

function baseFolder({ baseDir, pracSportDir, pracBGColor, sportDetail }: IDrill) {
  const within = (folder: string) =>
    folder.includes('viewer') ? folder : `viewer/movies/${folder}`;
  if (baseDir) return { folder: within(baseDir) };
  if (pracSportDir) return { folder: within(pracSportDir), background: pracBGColor };
  if (!sportDetail) return undefined;
  const { sportDirectory = '', colour } = sportDetail;
  // In plans this field holds the whole path.
  const isWhole = sportDirectory.includes('viewer');
  return {
    folder: isWhole ? sportDirectory : `/viewer/movies/${sportDirectory}`,
    background: colour,
  };
}

function uploadedDrill(
  drill: IDrill,
  { mediaHost, inPortrait, isSmallPhone }: PlayerFacts,
): Partial<PlayerDecision> {
  const { externalFilePath = '' } = drill;
  const isUpright = Number(drill.height) > Number(drill.width);
  const frame: Partial<PlayerDecision> = !isUpright
    ? { background: 'rgba(255, 255, 255, 0)' }
    : {
        background: 'rgba(0, 0, 0, 1)',
        ...(inPortrait
          ? { scale: 1.7778, aspect: '9:16' }
          : {
              isFitted: true,
              ...(isSmallPhone ? { scale: 0.75, aspect: '12:9' } : { aspect: '16:9' }),
            }),
      };
  return {
    mode: 'video',
    isUpload: true,
    mp4: join(mediaHost, externalFilePath),
    ...sound(drill),
    ...frame,
  };
}

function libraryVideo(
  common: PlayerDecision,
  { fileName = '', videoAudio }: IDrill,
  folder: string,
  { mediaHost }: PlayerFacts,
): PlayerDecision {
  const lower = folder.toLowerCase();
  const name = fileName.replaceAll(' ', '%20');
  return {
    ...common,
    mode: 'video',
    mp4: join(mediaHost, lower, 'mp4', `${name}.mp4`),
    hasAudio: isSet(videoAudio),
    completed: { ...common.completed, baseDir: lower },
  };
}

/** Decides how to show a user-made item. */
export function checkCustomPractice(sketch: PlayedSketch, facts: PlayerFacts): PlayerDecision {
  const { customType, externalId, mimeType, svgSource } = sketch;
  if (customType === 'youtubePreview' || customType === 'CHLK') {
    const youtube = externalId && videoId(externalId);
    return youtube ? { ...still, mode: 'youtube', youtube } : still;
  }
  if (customType === 'AWSU' && mimeType?.includes('video')) return uploadedSketch(sketch, facts);
  if (customType === 'ANIM') {
    return svgSource ? svg(still, sketch) : { ...still, complaint: 'ANIM but with no SVG Source' };
  }
  return still;
}

function uploadedSketch(
  sketch: PlayedSketch,
  { mediaHost, inPortrait }: PlayerFacts,
): PlayerDecision {
  const { externalFilePath = '' } = sketch;
  // The server may write sizes as text.
  const [width, height] = [Number(sketch.width ?? 0), Number(sketch.height ?? 0)];
  const frame: Partial<PlayerDecision> =
    height > width
      ? inPortrait
        ? { scale: 1.7778, aspect: '9:16' }
        : { scale: 1.22, aspect: '9:11' }
      : width > 0 && width * 3 === height * 4
        ? { aspect: '4:3' }
        : {};
  return {
    ...still,
    mode: 'video',
    isUpload: true,
    mp4: join(mediaHost, externalFilePath),
    ...sound(sketch),
    ...frame,
  };
}

function svg(
  common: PlayerDecision,
  { width, height }: { width?: number | string; height?: number | string },
): PlayerDecision {
  const svgWidth = height ? Math.min(Number(width) || WIDTH, WIDTH) : common.svgWidth;
  return { ...common, mode: 'svg', svgWidth };
}

function sound({ videoAudio, videoDuration }: Pick<IDrill, 'videoAudio' | 'videoDuration'>) {
  const hasLength = Number(videoDuration) > 0;
  return {
    hasAudio: isSet(videoAudio),
    ...(hasLength && { duration: durationText(Number(videoDuration) - 1) }),
  };
}

/** Formats a duration as "mm:ss"; hours are left out. */
export function durationText(seconds: number): string {
  const whole = Math.ceil(seconds);
  const parts = [Math.floor((whole % 3600) / 60), whole % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** Joins parts of an address. Some folders begin with a slash, others don't. */
function join(host: string, ...parts: (string | undefined)[]): string {
  const path = parts.map((part) => (part ?? '').replace(/^\/+|\/+$/g, '')).filter(Boolean);
  return [host, ...path].join('/');
}
