import { videoInLink } from '../../ui/video-link';
import { ADDRESS, parseSiteUrl } from '../site-url';

/** Content that a message links to. The app shows it below the text. */
export interface LinkedContent {
  sessionIds: number[];
  practiceCodes: string[];
  /** Ids at the video site. */
  videos: string[];
}

const LINK = /<a\s[^>]*?href="([^"]*)"[^>]*>(.*?)<\/a>/g;

/**
 * Finds links to plans, drills and videos in a message. `site` is the web site's domain without
 * "www.".
 */
export function contentLinkedIn(message: string | undefined, site: string): LinkedContent {
  const found: LinkedContent = { sessionIds: [], practiceCodes: [], videos: [] };
  for (const address of (message ?? '').match(ADDRESS) ?? []) {
    const page = parseSiteUrl(address, site);
    const video = videoInLink(address);
    if (page?.type === 'plan') found.sessionIds.push(page.id);
    else if (page?.type === 'drill') found.practiceCodes.push(page.code);
    else if (video && !page) found.videos.push(video);
  }
  const { sessionIds, practiceCodes, videos } = found;
  return { sessionIds: once(sessionIds), practiceCodes: once(practiceCodes), videos: once(videos) };
}

/** Addresses often appear twice: in the link and in its text, or with another query. */
const once = <Id>(ids: Id[]): Id[] => [...new Set(ids)];

/** Returns the message without its links, except to questions, if content is shown below it. */
export function shownMessage(message: string, linked: LinkedContent, site: string): string {
  const hasContent = Object.values(linked).some((list) => list.length);
  if (!hasContent) return message;
  return message.replace(LINK, (link, address: string, text: string) => {
    if (address === 'here') return 'see attached';
    return parseSiteUrl(address, site)?.type === 'question' ? link : `<b>${text}</b>`;
  });
}
