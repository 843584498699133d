import { ADDRESS, parseSiteUrl } from '../../answers/site-url';
import { newUuid } from '../../core/uuid';
import { videoInLink } from '../../ui/video-link';
import type { BotAttachment } from './bot-attachment';

const WATCH = /youtube\.com\/watch/;
/** Pages of items that a user has made. */
const OWN_ITEM = /\/(openSession|openSketch)\/(\d+)/;

type Target = Pick<BotAttachment, 'type' | 'data'>;

/** Returns the links in a text that the app can open, in their order. */
export function linksIn(text: string, siteDomain: string, sportCodeId: number): BotAttachment[] {
  return (text.match(ADDRESS) ?? []).flatMap((url) => {
    const target = targetOf(url, siteDomain);
    return target ? [{ ...target, url, sportCodeId, uuid: newUuid() } as BotAttachment] : [];
  });
}

/** Returns the item that an address names; nothing for other pages. */
function targetOf(url: string, siteDomain: string): Target | undefined {
  if (WATCH.test(url)) return video(/[?&]v=([^&#]*)/.exec(url)?.[1]);
  const [, kind, number] = OWN_ITEM.exec(url) ?? [];
  if (kind) {
    return { type: kind === 'openSketch' ? 'sketch' : 'sessionPlan', data: { id: Number(number) } };
  }
  const page = parseSiteUrl(url, siteDomain);
  if (page?.type === 'plan') return { type: 'sessionPlan', data: { id: page.id } };
  if (page?.type === 'question') return { type: 'answer', data: { stringId: page.page } };
  if (page) return { type: 'drill', data: { stringId: page.code } };
  const linkedVideo = videoInLink(url);
  return linkedVideo ? video(linkedVideo) : undefined;
}

const video = (id = ''): Target => ({ type: 'youtube', data: { stringId: id } });
