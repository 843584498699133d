import { inject, Service } from '@angular/core';
import { joinUrl } from './http/addresses';
import { SETTINGS } from './settings';
import type { SportDefinition } from './sports/sport-definition';
import { SportService } from './sports/sport.service';

/** The fields that lead to the picture of a drill or an uploaded item. */
export interface PicturedItem {
  fileType?: string;
  fileName?: string;
  externalFilePath?: string;
  baseDir?: string;
  pracSportDir?: string;
  sportDirectory?: string;
  sportDetail?: { sportDirectory?: string; sportCodeId?: number };
  /** A drill inside a plan has its picture here. */
  practice?: PicturedItem;
}

type Size = 100 | 150 | '100' | '150';

/** Library drills whose pictures are PNG although their type says GIF. */
const USE_PNG = ['B602211', 'B602203', 'bb300031', 'bb300024'];
const PNG_TYPES = ['ADUP', 'VMP4', 'CHLK', 'ANIM'];

@Service()
export class ThumbnailService {
  private readonly mediaHost = inject(SETTINGS).mediaHost;
  private readonly sports = inject(SportService);

  /** Returns the thumbnail's address on the media host; undefined if the item has none. */
  buildImageUrl(item: PicturedItem | undefined, size?: Size): string | undefined {
    const path = item && thumbnailPath(item, this.sports.getSports(), size);
    return path && joinUrl(this.mediaHost, path.replace('/icehockey/', '/iceHockey/'));
  }

  thumbSize(item: PicturedItem, size?: Size): string {
    return thumbSize(item, size);
  }

  isPractiveVariantBean(item: PicturedItem): boolean {
    return !!item.practice;
  }
}

function isUpload(item: PicturedItem): boolean {
  return !!item.fileType?.includes('AWSU');
}

function thumbSize(item: PicturedItem, size?: Size): string {
  const asked = Number(size) || 0;
  if (isUpload(item)) return { 0: 'a.png', 100: 'd.png', 150: 'c.png' }[asked] ?? `${asked}.png`;
  return { 100: '100/', 150: '160/' }[asked] ?? '';
}

export function thumbnailPath(
  item: PicturedItem,
  sports: SportDefinition[],
  size?: Size,
): string | undefined {
  return item.practice
    ? planDrillPath(item.practice, sports, size)
    : isUpload(item)
      ? uploadPath(item, directoryOf(item), size)
      : libraryPath(item, size);
}

function planDrillPath(
  drill: PicturedItem,
  sports: SportDefinition[],
  size?: Size,
): string | undefined {
  const sport = sports.find(({ sportCodeId }) => sportCodeId === drill.sportDetail?.sportCodeId);
  if (!sport?.movieDirectory) return undefined;
  const folder = `viewer/movies/${sport.movieDirectory.toLowerCase()}`;
  if (isUpload(drill)) return uploadPath(drill, folder, size);
  if (!drill.fileName) return undefined;
  const file = thumbSize(drill, size) + escapeBlanks(drill.fileName);
  return drill.fileType === '9'
    ? `/${folder}/${file}.jpg`
    : `/${folder}/thumbs/${file}${extension(drill)}`;
}

function uploadPath(
  item: PicturedItem,
  folder: string | undefined,
  size?: Size,
): string | undefined {
  const file = thumbSize(item, size);
  const { externalFilePath: path } = item;
  if (path) return `/thumbnail${path.slice(0, path.lastIndexOf('/'))}/${file}`;
  return folder && `/thumbnail/${folder}/${item.fileName}/${file}`;
}

function directoryOf(item: PicturedItem): string | undefined {
  return (item.baseDir || item.pracSportDir || item.sportDirectory)?.toLowerCase();
}

function libraryPath(item: PicturedItem, size?: Size): string | undefined {
  if (!item.fileName) return undefined;
  const name = escapeBlanks(item.fileName);
  if (item.fileType === '9') {
    const folder = item.baseDir?.toLowerCase() || item.pracSportDir;
    return folder && `/${folder}/${name}.jpg`;
  }
  const { pracSportDir, baseDir, sportDirectory, sportDetail } = item;
  const own = pracSportDir || baseDir || sportDirectory;
  const ofSport = sportDetail?.sportDirectory;
  if (!own && !ofSport) return undefined;
  // Plans store the whole path of the sport's folder.
  const folder = ofSport?.includes('viewer') ? ofSport : `viewer/movies/${ofSport}`;
  const base = (own || folder).toLowerCase();
  const path = `/${base}/thumbs/${thumbSize(item, size)}${name}`;
  return (path.includes('viewer') ? '' : '/viewer/movies') + path + extension(item);
}

function extension({ fileType = '', fileName = '' }: PicturedItem): string {
  return PNG_TYPES.includes(fileType) || USE_PNG.includes(fileName) ? '.png' : '.gif';
}

function escapeBlanks(name: string): string {
  return name.replaceAll(' ', '%20');
}
