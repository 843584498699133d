import { joinUrl } from '../core/http/addresses';
import { tryReadLenient } from '../core/lenient-reader';

/** Fields that decide the picture of an item that a user made. */
export interface PicturedSketch {
  customType?: string;
  /** Path on the media host for uploads, on the main host for all other items. */
  imageSource?: string;
  /** Older field for the path on the main host. */
  fileName?: string;
  /** Id of a video on the video site. */
  externalId?: string | { youtube?: string } | null;
  /** Complete address, as given by search results of the video site. */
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
 * Returns the address of an item's picture, or nothing if it has none. Size "a" is the stored
 * picture itself; "b", "c" and "d" are smaller.
 */
export function sketchPicture(
  sketch: PicturedSketch,
  hosts: PictureHosts,
  size?: string,
): string | undefined {
  const address = addressOf(sketch, hosts, size);
  return address && withVersion(address, sketch);
}

/** Adds the time of the last change, because browsers cache pictures for a long time. */
export function withVersion(address: string, { modified }: PicturedSketch): string {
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
      const video = videoId(externalId);
      return video && `${videoStills}/vi/${video}/hqdefault.jpg`;
    }
    if (customType === 'youtubePreview') return thumb;
    if (customType === 'AWSU') {
      const folder = imageSource?.slice(0, imageSource.lastIndexOf('/') + 1);
      return folder && inSize(`${mediaHost}/${folder}a.png`, size);
    }
  }
  const path = imageSource || (customType === 'ANIM' ? undefined : fileName);
  return path && inSize(joinUrl(mainServer, path), size);
}

/**
 * Returns the id of a video. The server writes it as an object in single quotes, other sources as
 * JSON.
 */
export function videoId(externalId: string | { youtube?: string }): string | undefined {
  if (typeof externalId !== 'string') return externalId.youtube;
  return tryReadLenient<{ youtube?: string } | null>(externalId)?.youtube;
}

export function isWebVideo({ externalId }: PicturedSketch): boolean {
  if (!externalId) return false;
  return typeof externalId === 'string' ? externalId.includes('youtube') : !!externalId.youtube;
}

export function inSize(address: string, size: string | undefined): string {
  return size ? address.replace('a.png', `${size}.png`) : address;
}

/** Whether the stored picture is larger than a thumbnail. */
export function isLarge({ width = 0, height = 0 }: PicturedSketch): boolean {
  return height > 500 || width > 449;
}

/** Returns the address of the stored picture in full size. */
export function fullPicture(
  sketch: PicturedSketch,
  { mainServer, mediaHost }: PictureHosts,
): string | undefined {
  const { customType, imageSource } = sketch;
  if (!imageSource) return undefined;
  const host = customType === 'AWSU' ? mediaHost : mainServer;
  return withVersion(joinUrl(host, imageSource), sketch);
}
