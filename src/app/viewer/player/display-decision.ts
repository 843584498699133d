import type { IDrill, ServerFlag } from '../../core/records/drill';
import { isSet } from '../../core/records/drill';
import { filmId, type PicturedSketch } from '../../ui/sketch-picture';

/** What the player shows: a still picture, or what moves behind it. */
export type PlayerMode = 'still' | 'film' | 'youtube' | 'svg' | 'converted';

export interface PlayerDecision {
  mode: PlayerMode;
  /** Id of the video site's film. */
  youtube?: string;
  /** The film's first picture and its plain address. */
  poster?: string;
  mp4?: string;
  /** Uploads also have addresses that expire, in better formats; the server hands them out. */
  isUpload?: boolean;
  /** "mm:ss" */
  duration?: string;
  hasAudio?: boolean;
  /** The cover's height as a share of its width; 0 for 16:9. */
  scale: number;
  /** Of the film; empty for 16:9. */
  aspect: '' | '9:16' | '16:9' | '12:9' | '9:11' | '4:3';
  /** An upright picture in a lying frame is shown whole. */
  isFitted?: boolean;
  background?: string;
  /** Display width of a frame-based animation in px. */
  svgWidth: number;
  /** What the player completes in the shared record. */
  completed?: { baseDir?: string; fileType?: string };
  /** Something is missing in the record that its kind promises. */
  complaint?: string;
}

export interface PlayerFacts {
  /** Address of uploaded files and library films, without a trailing slash. */
  mediaHost: string;
  inPortrait: boolean;
  /** A phone in a window under 480 px. */
  isSmallPhone: boolean;
}

/** A user-made item as far as it tells how it is played. */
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

/** Drills whose converted animation never worked. */
const BROKEN_HTML5 =
  'left2right gkrighthan gklefthand video27 defending2 video29 defending1 elimin4'.split(' ');
const STILLS = ['CHLK', '10', '9'];
const PNG_STILLS = ['ADUP', 'VMP4', 'CHLK', 'ANIM'];
/** The sport that has animations in place of films without a length. */
const ANIMATED_SPORT = 1003;
/** The player's own width in px. */
const WIDTH = 300;

const still: PlayerDecision = { mode: 'still', scale: 0, aspect: '', svgWidth: 200 };

/** How a library drill is shown; nothing when its record does not even tell its folder. */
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
  if (fileType === 'AWSU') return { ...common, ...uploadedDrill(drill, base.folder, facts) };
  if (fileType === 'ANIM') return drill.svgSource ? svg(common, drill) : common;

  const isConverted = isSet(drill.hasHtml5) && !BROKEN_HTML5.includes(drill.oldPracticeCode ?? '');
  const extension = PNG_STILLS.includes(fileType) ? '.png' : '.gif';
  if (fileType === 'VMP4') {
    const isFilm = Number(drill.videoDuration) > 0 || drill.sportCodeId !== ANIMATED_SPORT;
    if (isFilm) return libraryFilm(common, drill, base.folder, extension, facts);
    return isConverted ? { ...common, mode: 'converted' } : common;
  }
  if (isConverted) return { ...common, mode: 'converted' };
  if (isSet(drill.hasSvg) || drill.svgSource) return drill.svgSource ? svg(common, drill) : common;
  if (isSet(drill.hasMp4)) return libraryFilm(common, drill, base.folder, extension, facts);
  return common;
}

function baseFolder({ baseDir, pracSportDir, pracBGColor, sportDetail }: IDrill) {
  const within = (folder: string) =>
    folder.includes('viewer') ? folder : `viewer/movies/${folder}`;
  if (baseDir) return { folder: within(baseDir) };
  if (pracSportDir) return { folder: within(pracSportDir), background: pracBGColor };
  if (!sportDetail) return undefined;
  const { sportDirectory = '', colour } = sportDetail;
  // Plans keep the whole path here.
  const isWhole = sportDirectory.includes('viewer');
  return {
    folder: isWhole ? sportDirectory : `/viewer/movies/${sportDirectory}`,
    background: colour,
  };
}

function uploadedDrill(
  drill: IDrill,
  folder: string,
  { mediaHost, inPortrait, isSmallPhone }: PlayerFacts,
): Partial<PlayerDecision> {
  const { oldPracticeCode, externalFilePath = '' } = drill;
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
    mode: 'film',
    isUpload: true,
    poster: join(mediaHost, 'thumbnail', folder.toLowerCase(), oldPracticeCode, 'a.png'),
    mp4: join(mediaHost, externalFilePath),
    ...sound(drill),
    ...frame,
  };
}

function libraryFilm(
  common: PlayerDecision,
  { fileName = '', videoAudio }: IDrill,
  folder: string,
  extension: string,
  { mediaHost }: PlayerFacts,
): PlayerDecision {
  const lower = folder.toLowerCase();
  const name = fileName.replaceAll(' ', '%20');
  return {
    ...common,
    mode: 'film',
    poster: join(mediaHost, lower, 'thumbs', name + extension),
    mp4: join(mediaHost, lower, 'mp4', `${name}.mp4`),
    hasAudio: isSet(videoAudio),
    completed: { ...common.completed, baseDir: lower },
  };
}

/** How an item that a user made is shown. */
export function checkCustomPractice(sketch: PlayedSketch, facts: PlayerFacts): PlayerDecision {
  const { customType, externalId, mimeType, svgSource } = sketch;
  if (customType === 'youtubePreview' || customType === 'CHLK') {
    const youtube = externalId && filmId(externalId);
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
  const { imageSource = '', externalFilePath = '', width = 0, height = 0 } = sketch;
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
    mode: 'film',
    isUpload: true,
    poster: join(
      mediaHost,
      imageSource.slice(0, Math.max(0, imageSource.lastIndexOf('/'))),
      'a.png',
    ),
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

/** Hours are left out. */
export function durationText(seconds: number): string {
  const whole = Math.ceil(seconds);
  const parts = [Math.floor((whole % 3600) / 60), whole % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** Some folders begin with a slash, others don't. */
function join(host: string, ...parts: (string | undefined)[]): string {
  const path = parts.map((part) => (part ?? '').replace(/^\/+|\/+$/g, '')).filter(Boolean);
  return [host, ...path].join('/');
}
