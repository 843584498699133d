import type { EmbeddableTempUrls } from './video-addresses.service';

export interface VideoSource {
  src: string;
  type: string;
  /** A temporary address, which must be requested without cookies. */
  isTemporary?: true;
}

/**
 * Returns the sources in the order in which they are tried. The plain file comes last, as a
 * fallback when the temporary addresses have expired.
 */
export function videoSources(tempUrls: EmbeddableTempUrls | undefined, mp4 = ''): VideoSource[] {
  const offered: [string | undefined, string][] = [
    [tempUrls?.m3u8ExpiringUrl, 'application/x-mpegURL'],
    [tempUrls?.mp4ExpiringUrl, 'video/mp4'],
    [tempUrls?.webmExpiringUrl, 'video/webm'],
    [mp4, 'video/mp4'],
  ];
  return offered.flatMap(([src, type]) =>
    src ? [{ src, type, ...(src !== mp4 && { isTemporary: true as const }) }] : [],
  );
}
