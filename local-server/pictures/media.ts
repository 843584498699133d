import type { Store } from '../store.ts';
import { diagram, type Diagram, drawDiagram, type DrawOptions } from './diagram.ts';
import type { PitchName } from './pitches.ts';
import { drawPlanPicture, type PlanPage } from './plan-picture.ts';
import { drawPortrait } from './portrait.ts';
import { drawPlannerPicture } from './template.ts';
import { drawTutorial } from './tutorial.ts';

/** Finds the records that the media host needs to draw their pictures. */
export interface MediaRecords {
  /**
   * Finds the diagram of a library drill by its file name without extension, and its sport's
   * folder.
   */
  drillByFile(file: string, sportFolder: string): Diagram | undefined;
  /** Finds what an upload folder contains: the first page of a plan, or a drawing. */
  itemByFolder(folder: string): PlanPage | Diagram | undefined;
  /** Finds the account that a folder belongs to. */
  personByFolder(folder: string): number | undefined;
}

/** Returns a section's part of `MediaRecords`. */
export type MediaSource = (store: Store) => Partial<MediaRecords>;

export interface Media {
  type: string;
  body: string | Buffer;
}

/** Picture sizes by the name of the file or folder; all others are large. */
const sizes: Record<string, DrawOptions['size']> = {
  '100': 'small',
  d: 'small',
  '160': 'medium',
  c: 'medium',
};

/** Pitches by the sport's folder in lower case, for pictures without a record. */
const grounds: Record<string, PitchName> = {
  hockey: 'hockey-half',
  netball: 'netball-full',
  football: 'football-half',
  rugby: 'rugby-half',
  cricket: 'cricket-oval',
  basketball: 'basketball-half',
  tennis: 'tennis-full',
  swimming: 'swimming-pool',
  icehockey: 'ice-hockey-full',
  agility: 'grass',
  athletics: 'athletics-track',
  volleyball: 'volleyball-full',
  handball: 'handball-full',
};

export function groundOf(sport: string): PitchName | undefined {
  return grounds[sport.toLowerCase().replace(/[\s-]/g, '')];
}

/**
 * Returns the picture at an address of the media host, or undefined. It is always drawn as SVG,
 * even if its name ends in .png, .gif or .jpg, because browsers go by the content type.
 */
export function drawMedia(path: string, records: MediaRecords): Media | undefined {
  const clean = `/${decode(path)
    .replace(/[?#].*/, '')
    .replace(/^\/+/, '')}`;
  const body =
    upload(clean, records) ??
    libraryDrill(clean, records) ??
    portrait(clean, records) ??
    tutorial(clean) ??
    planner(clean);
  return body === undefined ? undefined : { type: 'image/svg+xml', body };
}

/** "/thumbnail/<folder>/a.png", and a plan's pages "<folder>/i/a.png" wherever they lie. */
function upload(path: string, records: MediaRecords): string | undefined {
  const [, thumbnail, folder, size] = /^(\/thumbnail)?\/(.+)\/([a-d])\.png$/.exec(path) ?? [];
  if (!folder || !(thumbnail || folder.endsWith('/i'))) return undefined;
  const item = records.itemByFolder(folder.replace(/\/i$/, ''));
  if (item)
    return 'pitch' in item ? drawDiagram(item, { size: sizes[size] }) : drawPlanPicture(item);
  const ground = groundOf(/^viewer\/movies\/([^/]+)/.exec(folder)?.[1] ?? '');
  return ground && drawDiagram(diagram(ground), { size: sizes[size] });
}

/** "/viewer/movies/<sport>/thumbs/160/<file>.gif", and stills "/viewer/movies/<sport>/<file>.jpg". */
function libraryDrill(path: string, records: MediaRecords): string | undefined {
  const [, sport, size = '', file] =
    /^\/viewer\/movies\/([^/]+)\/(?:thumbs\/)?(?:(100|160)\/)?([^/]+)\.(?:png|gif|jpg)$/.exec(
      path,
    ) ?? [];
  if (!file) return undefined;
  const ground = groundOf(sport);
  const found = records.drillByFile(file, sport) ?? (ground && diagram(ground));
  return found && drawDiagram(found, { size: sizes[size] });
}

/** "/users/7/profile/<any name>.jpg", in whatever size. */
function portrait(path: string, records: MediaRecords): string | undefined {
  const folder = /^(\/.+)\/profile\/[^/]+\.(?:png|jpg)$/.exec(path)?.[1];
  const account = folder && records.personByFolder(folder);
  return account ? drawPortrait(account) : undefined;
}

/** "/kv2020/tutorials/<slide>Desktop.png" and "...Mobile.png". */
function tutorial(path: string): string | undefined {
  const [, slide, platform] = /^\/kv2020\/tutorials\/(\w+?)(Desktop|Mobile)\.png$/.exec(path) ?? [];
  return slide && drawTutorial(slide, platform as 'Desktop' | 'Mobile');
}

/** "/drills/i/v5/assets/img/planner/img/<template>.gif". */
function planner(path: string): string | undefined {
  const name = /\/assets\/img\/planner\/img\/(\w+)\.(?:gif|jpg)$/.exec(path)?.[1];
  return name && drawPlannerPicture(name);
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
