import { readJson } from '../../core/read-json';

/** What the assistant wants searched. */
export interface SearchWish {
  action: 'search' | 'videoSearch';
  query: string;
}

/** How else coaches call a sport. */
export function altSportName(sportName: string): string {
  return { Hockey: 'field hockey', Football: 'soccer' }[sportName] ?? '';
}

/**
 * Reads the arguments of a call; nothing when they can't be read. The engine searches one sport, so its
 * name would only be in the way, as would the word for what is searched.
 */
export function readWish(argumentsText: string, sportName: string): SearchWish | undefined {
  const wish =
    readJson<{ query?: unknown }>(argumentsText) ??
    readJson<{ query?: unknown }>(argumentsText.replaceAll("'", '"'));
  const raw = wish?.query;
  if (typeof raw !== 'string' || !raw.trim()) return undefined;
  const query = ['videos', 'video', altSportName(sportName), sportName.toLowerCase()]
    .filter(Boolean)
    .reduce((text, word) => text.replace(word, ''), raw)
    .replaceAll('  ', ' ')
    .trim();
  return { action: raw.includes('video') ? 'videoSearch' : 'search', query: query || raw.trim() };
}
