import type { IncomingMessage, ServerResponse } from 'node:http';
import { isPhonePage } from './phone-pages.ts';

/** Actions that people open as a page: links to what was shared. */
const PAGES = ['drills/OPS.do', 'drills/OCB.do', 'drills/EditSession.do'];
/** The older web site's page, which mails a link to choose a new password: the app itself leads there. */
const MAILING_PAGE = 'drills/utils/login.jsp';
/** Counts a view by a picture that the app shows. */
const PICTURES = ['AddLogEvent.do'];

/** Whether something may be done, not only shown. Every page may ask the assistant, which knows nobody. */
export function isOrder(method: string, path: string): boolean {
  if (path.startsWith('assistant/')) return false;
  return method === 'POST' || /\.do$|^servlet\//.test(path) || path === MAILING_PAGE;
}

/**
 * Whether the app itself asks. Browsers send the reader's cookie with every request, also with a
 * picture or a link in what somebody else has written, so an action must not listen to those.
 */
export function isOwnCall({ headers }: IncomingMessage, path: string): boolean {
  const wanted = headers['sec-fetch-dest'];
  const isForeign = headers['sec-fetch-site'] === 'cross-site';
  if (wanted === 'document' && PAGES.includes(path)) return true;
  if (wanted === 'document' && path === MAILING_PAGE) return !isForeign;
  if (wanted === 'image' && PICTURES.includes(path)) return true;
  const isCall = !wanted || wanted === 'empty';
  return isCall && (!isForeign || isPhonePage(headers.origin));
}

/** Whether a live connection is opened by a page of this server, or by one of the phone apps. */
export function isOwnPage({ headers: { host, origin } }: IncomingMessage): boolean {
  return !origin || isPhonePage(origin) || URL.parse(origin)?.host === host;
}

/**
 * A drawing may hold scripts, which would act for whoever opens it by itself. No section has to
 * remember that, wherever its drawings come from.
 */
export function disarmDrawings(response: ServerResponse): void {
  const writeHead = response.writeHead.bind(response) as (...head: unknown[]) => ServerResponse;
  response.setHeader('x-content-type-options', 'nosniff');
  response.writeHead = (...head: unknown[]) => {
    const headers = head.at(-1) as Record<string, unknown>;
    const type = headers?.['content-type'] ?? response.getHeader('content-type');
    if (String(type).startsWith('image/svg')) {
      response.setHeader('content-security-policy', "sandbox; script-src 'none'");
    }
    return writeHead(...head);
  };
}
