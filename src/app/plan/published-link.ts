import { htmlToText } from '../ui/texts';
import type { SessionEntityBean } from './session-plan';

/**
 * Pass code that is sent first for every public link; only a protected one then asks for the real
 * code.
 */
export const NO_CODE = 'anything';

/** Returns the address of the page where anyone with the link can open a plan. */
export const publishedAddress = (site: string, publishId: string): string =>
  `${site}/published/${publishId}`;

/** Returns the id of the existing link if a plan is the coach's own and already public. */
export function knownPublishId(plan: SessionEntityBean): string | undefined {
  const { isPublished, pricingTier, publishedDate, publishId } = plan;
  const isOwnPublic = isPublished === 'PUBLISHED' && pricingTier === -1 && !publishedDate;
  return (isOwnPublic && publishId) || undefined;
}

/** Returns the id in the server's reply, which is HTML with a link; nothing if there is none. */
export function publishIdIn(reply: string): string | undefined {
  return /.*OPS\.do\?id=([\w-]+)/s.exec(reply)?.[1];
}

/** Returns the pass code in the same reply; empty if the link isn't protected. */
export function passCodeIn(reply: string): string {
  const [, passCode = ''] = /.*Pass Code:<\/span> (.*?)<\/div>/s.exec(reply) ?? [];
  return htmlToText(passCode);
}
