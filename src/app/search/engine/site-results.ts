/*
 * Turns the raw entries of the site search into results without a record, which RunningSearch
 * later completes page by page. Each address is cleaned, given the sport's own name, classified
 * and then shortened to serve as the key. The first entry for a key wins, and the order of the
 * search is kept.
 */
import type { Sport } from '../../core/sports/sport-definition';
import type { SearchResultItem } from '../search-results';
import { filterUrls } from './site-address';

/** A result of the site search. */
export interface SiteEntry {
  link?: string;
  title?: string;
  snippet?: string;
}

const PREFIX = 'Coaching: ';
const LONGEST_TITLE = 30;
const CRICKET = 1012;

/** Returns the pages that belong to the sport, without duplicates. */
export function siteResults(
  entries: readonly SiteEntry[],
  sport: Sport,
): SearchResultItem<never>[] {
  const kept = new Map<string, SearchResultItem<never>>();
  for (const { link = '', title = '', snippet = '' } of entries) {
    // The query has to go before the address is classified, because an "&" in it would rule the
    // page out.
    const address = inSport(withoutQuery(link), sport);
    const type = filterUrls(address, sport);
    const isOfNoUse =
      /[{}]/.test(title) ||
      type === 'noKnown' ||
      (sport.sportCodeId === CRICKET && link.includes('Grass-Root'));
    // Drops the host. If "drills" doesn't occur, the index is -1 and the whole address is kept.
    const pageHref = address.slice(Math.max(0, address.indexOf('drills')));
    if (isOfNoUse || kept.has(pageHref)) continue;
    kept.set(pageHref, {
      pageHref,
      title: shortTitle(title),
      description: snippet,
      thumb: '',
      type,
    });
  }
  return [...kept.values()];
}

function withoutQuery(link: string): string {
  const query = link.lastIndexOf('?');
  return query > 0 ? link.slice(0, query) : link;
}

function inSport(address: string, { sportName }: Sport): string {
  return sportName === 'Football' && address.includes('drills/')
    ? address.replace('/Soccer/', '/Football/')
    : address;
}

function shortTitle(title: string): string {
  const prefix = title.indexOf(PREFIX);
  // Also drops what precedes the prefix: "The Coaching: Passing" becomes "Passing".
  const own = prefix < 0 ? title : title.slice(prefix + PREFIX.length);
  return own.length > LONGEST_TITLE ? `${own.slice(0, LONGEST_TITLE)}...` : own;
}
