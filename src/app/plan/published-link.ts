import { shownText } from '../ui/texts';
import type { SessionEntityBean } from './session-plan';

/** A public link is opened with this at first: only a protected one asks for its pass code then. */
export const NO_CODE = 'anything';

/** The page on which everybody who has the link can open a plan. */
export const publishedAddress = (site: string, publishId: string): string =>
  `${site}/published/${publishId}`;

/** A plan of the coach's own that is public already needs no new link. */
export function knownPublishId(plan: SessionEntityBean): string | undefined {
  const { isPublished, pricingTier, publishedDate, publishId } = plan;
  const isOwnPublic = isPublished === 'PUBLISHED' && pricingTier === -1 && !publishedDate;
  return (isOwnPublic && publishId) || undefined;
}

/** The id in the server's reply, a piece of a page with a link; nothing when there is none. */
export function publishIdIn(reply: string): string | undefined {
  return /.*OPS\.do\?id=([\w-]+)/s.exec(reply)?.[1];
}

/** The code that protects the link, as the same reply tells it; empty without one. */
export function passCodeIn(reply: string): string {
  const [, told = ''] = /.*Pass Code:<\/span> (.*?)<\/div>/s.exec(reply) ?? [];
  return shownText(told);
}
