import { readJson } from '../../core/read-json';

/** A search that the assistant requests. */
export interface SearchWish {
  action: 'search' | 'videoSearch';
  query: string;
}

/** Returns the other name of a sport, if it has one. */
export function altSportName(sportName: string): string {
  return { Hockey: 'field hockey', Football: 'soccer' }[sportName] ?? '';
}

/**
 * Reads the arguments of a call; returns nothing if they are invalid. The search is limited to one
 * sport, so the sport's name is removed from the query, and so is the word "video".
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
