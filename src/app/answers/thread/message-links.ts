import { filmInLink } from '../../ui/film-link';

/** Content that a message links to. The app shows it below the text. */
export interface LinkedContent {
  sessionIds: number[];
  practiceCodes: string[];
  /** Ids at the video site. */
  films: string[];
}

const ADDRESS =
  /(?:(?:https?|ftp|file):\/\/|www\.|ftp\.)(?:\([\w+&@#/%=~|$?!:,.-]*\)|[\w+&@#/%=~|$?!:,.-])*(?:\([\w+&@#/%=~|$?!:,.-]*\)|[\w+&@#/%=~|$])/gi;
const LINK = /<a\s[^>]*?href="([^"]*)"[^>]*>(.*?)<\/a>/g;

/**
 * Returns the text between the last "-" and the last ".jsp" of an address; empty for the app's own
 * pages.
 */
function nameAtEnd(address: string): string {
  const end = address.lastIndexOf('.jsp');
  const start = address.lastIndexOf('-', end);
  const name = end < 0 || start < 0 ? '' : address.slice(start + 1, end);
  return name.includes('/') ? '' : name;
}

/**
 * Finds links to plans, drills and films in a message. `site` is the web site's domain without
 * "www.".
 */
export function contentLinkedIn(message: string | undefined, site: string): LinkedContent {
  const found: LinkedContent = { sessionIds: [], practiceCodes: [], films: [] };
  for (const address of (message ?? '').match(ADDRESS) ?? []) {
    const name = nameAtEnd(address);
    const film = filmInLink(address);
    if (address.includes('/sessionPlans/')) {
      if (Number(name)) found.sessionIds.push(Number(name));
    } else if (address.includes(`${site}/`) && isDrillPage(address) && name) {
      found.practiceCodes.push(name);
    } else if (film) {
      found.films.push(film);
    }
  }
  const { sessionIds, practiceCodes, films } = found;
  return { sessionIds: once(sessionIds), practiceCodes: once(practiceCodes), films: once(films) };
}

/** Addresses often appear twice: in the link and in its text, or with another query. */
const once = <Id>(ids: Id[]): Id[] => [...new Set(ids)];

/** "https://site/drills/sport/category/name.jsp"; questions have addresses of the same form. */
const isDrillPage = (address: string) =>
  /^(?:[^/]*\/){4}.*\.\w/.test(address) && !address.includes('/drills/answers/');

/** Returns the message without its links if their content is shown below it. */
export function shownMessage(message: string, linked: LinkedContent): string {
  const hasContent = Object.values(linked).some((list) => list.length);
  if (!hasContent) return message;
  return message.replace(LINK, (_, address: string, words: string) =>
    address === 'here' ? 'see attached' : `<b>${words}</b>`,
  );
}
