import type { IncomingMessage, ServerResponse } from 'node:http';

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

/** Whose calls a server takes besides those of its own pages: origins such as "https://app.example.org". */
export type Admitted = readonly string[];

/** The pages inside the phone apps, to which every server is another host. */
export const PHONE_PAGES: Admitted = ['https://localhost', 'capacitor://localhost'];

/**
 * Whether the app itself asks. Browsers send the reader's cookie with every request, also with a
 * picture or a link in what somebody else has written, so an action must not listen to those.
 */
export function isOwnCall(request: IncomingMessage, path: string, admitted: Admitted): boolean {
  const wanted = request.headers['sec-fetch-dest'];
  // Older browsers don't say what they want.
  if ((!wanted || wanted === 'document') && PAGES.includes(path)) return true;
  if (wanted === 'image' && PICTURES.includes(path)) return true;
  const isMailing = wanted === 'document' && path === MAILING_PAGE;
  const isCall = !wanted || wanted === 'empty' || isMailing;
  return isCall && isOwnPage(request, admitted);
}

/**
 * Whether a page of this server asks, or an admitted one. A sibling host's gets the cookie, too, and so does
 * one on another port.
 */
export function isOwnPage({ headers }: IncomingMessage, admitted: Admitted): boolean {
  const site = headers['sec-fetch-site'];
  const page = headers.origin ?? (site ? undefined : headers.referer);
  if (site === 'same-origin' || site === 'none') return true;
  // No browser asks without a word about its page, unless the page has forbidden it.
  if (!page) return !site && !/Mozilla/.test(headers['user-agent'] ?? '');
  const { host, protocol } = URL.parse(page) ?? {};
  return host === headers.host || admitted.includes(`${protocol}//${host}`);
}

/** Lets admitted pages ask, with their cookies; true when they only asked for leave. */
export function admitPage(
  request: IncomingMessage,
  response: ServerResponse,
  admitted: Admitted,
): boolean {
  const { origin = '' } = request.headers;
  if (!admitted.includes(origin)) return false;
  response.setHeader('access-control-allow-origin', origin);
  response.setHeader('access-control-allow-credentials', 'true');
  response.setHeader('vary', 'origin');
  if (request.method !== 'OPTIONS') return false;
  response.setHeader('access-control-allow-methods', 'GET, HEAD, POST, PUT, DELETE');
  const headers = request.headers['access-control-request-headers'];
  if (headers) response.setHeader('access-control-allow-headers', headers);
  response.writeHead(204).end();
  return true;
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
