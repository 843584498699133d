import { filmInLink } from '../../ui/film-link';
import { ADDRESS, linkedPage } from '../linked-page';

/** Content that a message links to. The app shows it below the text. */
export interface LinkedContent {
  sessionIds: number[];
  practiceCodes: string[];
  /** Ids at the video site. */
  films: string[];
}

const LINK = /<a\s[^>]*?href="([^"]*)"[^>]*>(.*?)<\/a>/g;

/**
 * Finds links to plans, drills and films in a message. `site` is the web site's domain without
 * "www.".
 */
export function contentLinkedIn(message: string | undefined, site: string): LinkedContent {
  const found: LinkedContent = { sessionIds: [], practiceCodes: [], films: [] };
  for (const address of (message ?? '').match(ADDRESS) ?? []) {
    const page = linkedPage(address, site);
    const film = filmInLink(address);
    if (page?.type === 'plan') found.sessionIds.push(page.id);
    else if (page?.type === 'drill') found.practiceCodes.push(page.code);
    else if (film && !page) found.films.push(film);
  }
  const { sessionIds, practiceCodes, films } = found;
  return { sessionIds: once(sessionIds), practiceCodes: once(practiceCodes), films: once(films) };
}

/** Addresses often appear twice: in the link and in its text, or with another query. */
const once = <Id>(ids: Id[]): Id[] => [...new Set(ids)];

/** Returns the message without its links, except to questions, if content is shown below it. */
export function shownMessage(message: string, linked: LinkedContent, site: string): string {
  const hasContent = Object.values(linked).some((list) => list.length);
  if (!hasContent) return message;
  return message.replace(LINK, (link, address: string, words: string) => {
    if (address === 'here') return 'see attached';
    return linkedPage(address, site)?.type === 'question' ? link : `<b>${words}</b>`;
  });
}
