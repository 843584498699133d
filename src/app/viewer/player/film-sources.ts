import type { EmbeddableTempUrls } from './film-addresses.service';

export interface FilmSource {
  src: string;
  type: string;
}

/** In the order in which browsers try them: the expiring addresses where there are any. */
export function filmSources(lent: EmbeddableTempUrls | undefined, mp4 = ''): FilmSource[] {
  const offered: [string | undefined, string][] = [
    [lent?.m3u8ExpiringUrl, 'application/x-mpegURL'],
    [lent?.mp4ExpiringUrl, 'video/mp4'],
    [lent?.webmExpiringUrl, 'video/webm'],
  ];
  const sources = offered.flatMap(([src, type]) => (src ? [{ src, type }] : []));
  return sources.length ? sources : [{ src: mp4, type: 'video/mp4' }];
}
