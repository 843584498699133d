import { tryReadLenient } from '../core/lenient-reader';
import { below } from '../core/http/addresses';

/** What tells the picture of an item that a user made. */
export interface PicturedSketch {
  customType?: string;
  /** Of an upload: a path on the media host; of all others: one on the main host. */
  imageSource?: string;
  /** The older form of the path on the main host. */
  fileName?: string;
  /** Names a film of the video site. */
  externalId?: string | { youtube?: string } | null;
  /** A complete address, which search results of the video site carry. */
  thumb?: string;
  modified?: string | number;
  width?: number;
  height?: number;
}

export interface PictureHosts {
  mainServer: string;
  mediaHost: string;
  videoStills: string;
}

/**
 * The address of the item's picture; absent when it names none. Size "a" is the stored picture
 * itself; "b", "c" and "d" are smaller.
 */
export function sketchPicture(
  sketch: PicturedSketch,
  hosts: PictureHosts,
  size?: string,
): string | undefined {
  const address = addressOf(sketch, hosts, size);
  return address && asOf(address, sketch);
}

/** Has a picture loaded anew after its item was edited: browsers keep pictures for long. */
export function asOf(address: string, { modified }: PicturedSketch): string {
  return typeof modified === 'string' && modified
    ? `${address}?dt=${modified.replace(/\s/, '')}`
    : address;
}

function addressOf(
  { customType, externalId, imageSource, fileName, thumb }: PicturedSketch,
  { mainServer, mediaHost, videoStills }: PictureHosts,
  size?: string,
): string | undefined {
  if (customType !== 'ANIM') {
    if (externalId) {
      const film = filmId(externalId);
      return film && `${videoStills}/vi/${film}/hqdefault.jpg`;
    }
    if (customType === 'youtubePreview') return thumb;
    if (customType === 'AWSU') {
      const folder = imageSource?.slice(0, imageSource.lastIndexOf('/') + 1);
      return folder && inSize(`${mediaHost}/${folder}a.png`, size);
    }
  }
  const path = imageSource || (customType === 'ANIM' ? undefined : fileName);
  return path && inSize(below(mainServer, path), size);
}

/** The id of a film; the server writes it as an object in single quotes, other sources as JSON. */
export function filmId(externalId: string | { youtube?: string }): string | undefined {
  if (typeof externalId !== 'string') return externalId.youtube;
  return tryReadLenient<{ youtube?: string } | null>(externalId)?.youtube;
}

export function isFilm({ externalId }: PicturedSketch): boolean {
  if (!externalId) return false;
  return typeof externalId === 'string' ? externalId.includes('youtube') : !!externalId.youtube;
}

export function inSize(address: string, size: string | undefined): string {
  return size ? address.replace('a.png', `${size}.png`) : address;
}

/** Whether the stored picture shows more than a thumbnail can. */
export function isLarge({ width = 0, height = 0 }: PicturedSketch): boolean {
  return height > 500 || width > 449;
}

/** The stored picture itself. */
export function fullPicture(
  sketch: PicturedSketch,
  { mainServer, mediaHost }: PictureHosts,
): string | undefined {
  const { customType, imageSource } = sketch;
  if (!imageSource) return undefined;
  const host = customType === 'AWSU' ? mediaHost : mainServer;
  return asOf(below(host, imageSource), sketch);
}
