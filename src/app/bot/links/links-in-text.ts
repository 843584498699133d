import { filmInLink } from '../../ui/film-link';
import { newUuid } from '../../core/uuid';
import type { BotAttachment } from './bot-attachment';

const CHARACTERS = '[-A-Z0-9+&@#/%=~_|$?!:,.]';
/**
 * Matches a link without the punctuation after it, and without a closing bracket that was opened
 * before it.
 */
const LINK = new RegExp(
  `(?:(?:https?|ftp|file)://|www\\.|ftp\\.)(?:\\(${CHARACTERS}*\\)|${CHARACTERS})*` +
    `(?:\\(${CHARACTERS}*\\)|[A-Z0-9+&@#/%=~_|$])`,
  'gi',
);
const WATCH = /youtube\.com\/watch/;

type Target = Pick<BotAttachment, 'type' | 'data'>;

/** Returns the links in a text that the app can open, in their order. */
export function linksIn(text: string, siteDomain: string, sportCodeId: number): BotAttachment[] {
  return (text.match(LINK) ?? []).flatMap((url) => {
    const target = targetOf(url, siteDomain);
    return target ? [{ ...target, url, sportCodeId, uuid: newUuid() } as BotAttachment] : [];
  });
}

/** Returns the item that an address names; nothing for other pages. */
export function targetOf(url: string, siteDomain: string): Target | undefined {
  if (url.includes('/sessionPlans/')) {
    return { type: 'sessionPlan', data: { id: parseInt(nameEnd(url), 10) } };
  }
  if (url.includes('/answers/')) {
    return { type: 'answer', data: { stringId: url.slice(url.lastIndexOf('/answers')) } };
  }
  const isSketch = url.includes('openSketch');
  const isOwnPage = url.includes(`${siteDomain}/`) && /^(?:[^/]*\/){4}.*\.\w/.test(url);
  if (WATCH.test(url)) return film(/[?&]v=([^&#]*)/.exec(url)?.[1]);
  const name = nameEnd(url);
  // The page of a whole category, such as "/A-Good-Start/practiceIndex.jsp", names no drill.
  if (isOwnPage && !isSketch && !name.includes('/')) {
    return { type: 'drill', data: { stringId: name } };
  }
  const linkedFilm = filmInLink(url);
  if (linkedFilm) return film(linkedFilm);
  if (isSketch) {
    return { type: 'sketch', data: { id: parseInt(url.split('openSketch/')[1] ?? '', 10) } };
  }
  return undefined;
}

const film = (id = ''): Target => ({ type: 'youtube', data: { stringId: id } });

/** Pages end in "-ID.jsp". */
const nameEnd = (url: string): string =>
  url.slice(url.lastIndexOf('-') + 1, Math.max(0, url.lastIndexOf('.jsp')));
