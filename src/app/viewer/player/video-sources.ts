import type { EmbeddableTempUrls } from './video-addresses.service';

export interface VideoSource {
  src: string;
  type: string;
  /** A temporary address, which must be requested without cookies. */
  isLent?: true;
}

/**
 * Returns the sources in the order in which they are tried. The plain file comes last, as a
 * fallback when the temporary addresses have expired.
 */
export function videoSources(lent: EmbeddableTempUrls | undefined, mp4 = ''): VideoSource[] {
  const offered: [string | undefined, string][] = [
    [lent?.m3u8ExpiringUrl, 'application/x-mpegURL'],
    [lent?.mp4ExpiringUrl, 'video/mp4'],
    [lent?.webmExpiringUrl, 'video/webm'],
    [mp4, 'video/mp4'],
  ];
  return offered.flatMap(([src, type]) =>
    src ? [{ src, type, ...(src !== mp4 && { isLent: true as const }) }] : [],
  );
}
