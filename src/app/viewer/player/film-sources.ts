import type { EmbeddableTempUrls } from './film-addresses.service';

export interface FilmSource {
  src: string;
  type: string;
  /** Its host wants no cookies with the question. */
  isLent?: true;
}

/**
 * In the order in which they are tried. The plain file comes last: lent addresses may have expired
 * by the time somebody presses play.
 */
export function filmSources(lent: EmbeddableTempUrls | undefined, mp4 = ''): FilmSource[] {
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
