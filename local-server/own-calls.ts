import type { IncomingMessage, ServerResponse } from 'node:http';

/** Actions that are opened as a page: shared links. */
const PAGES = ['drills/OPS.do', 'drills/OCB.do', 'drills/EditSession.do'];
/** The older website's page, which mails a link for a new password. The app opens it as a page. */
const MAILING_PAGE = 'drills/utils/login.jsp';
/** Counts a view; the app requests it as a picture. */
const PICTURES = ['AddLogEvent.do'];

/**
 * Whether a request may change something. Every page may ask the assistant, because it has no
 * access to accounts.
 */
export function mayChangeData(method: string, path: string): boolean {
  if (path.startsWith('assistant/')) return false;
  return method === 'POST' || /\.do$|^servlet\//.test(path) || path === MAILING_PAGE;
}

/** Origins of other pages that may call this server, such as "https://app.example.org". */
export type AllowedOrigins = readonly string[];

/** Origins of the pages inside the phone apps. */
export const PHONE_PAGES: AllowedOrigins = ['https://localhost', 'capacitor://localhost'];

/** Returns "document" for a link, "image" for a picture, and "empty" or nothing for a call. */
function destinationOf({ headers }: IncomingMessage): string | undefined {
  const { accept = '', 'sec-fetch-dest': named } = headers;
  // Without https, browsers don't name it.
  if (!named && accept.startsWith('text/html')) return 'document';
  return !named && accept.startsWith('image/') ? 'image' : named;
}

/**
 * Whether a request comes from the app. Browsers send the user's cookie with every request, even
 * for a picture or link in a text by somebody else, so those must not run actions.
 */
export function isOwnCall(
  request: IncomingMessage,
  path: string,
  allowedOrigins: AllowedOrigins,
): boolean {
  const wanted = destinationOf(request);
  if ((!wanted || wanted === 'document') && PAGES.includes(path)) return true;
  if (wanted === 'image' && PICTURES.includes(path)) return true;
  const isMailing = wanted === 'document' && path === MAILING_PAGE;
  const isCall = !wanted || wanted === 'empty' || isMailing;
  return isCall && isOwnPage(request, allowedOrigins);
}

/**
 * Whether a request comes from a page of this server or of an allowed origin. Pages on other ports
 * and sibling hosts also send the cookie, so it proves nothing.
 */
export function isOwnPage({ headers }: IncomingMessage, allowedOrigins: AllowedOrigins): boolean {
  const site = headers['sec-fetch-site'];
  const page = headers.origin ?? (site ? undefined : headers.referer);
  if (site === 'same-origin' || site === 'none') return true;
  // Browsers always name the page's origin, unless the page suppresses it. Other clients don't.
  if (!page) return !site && !/Mozilla/.test(headers['user-agent'] ?? '');
  const { host, protocol } = URL.parse(page) ?? {};
  return host === headers.host || allowedOrigins.includes(`${protocol}//${host}`);
}

/**
 * Whether a path belongs to the control desk or to the stand-ins for social networks, where anybody
 * can sign in as anybody.
 */
export const isForThisMachine = (path: string): boolean => /^(?:local|networks)(?:\/|$)/.test(path);

const isThisMachine = (host = '') => /^(?:localhost|127\.0\.0\.1|\[::1\])(?::\d+)?$/i.test(host);

/**
 * Whether a request comes from this machine. Requests from elsewhere arrive through a proxy or
 * tunnel. Most of these name the client or the host that it wanted, but not all do, so nobody counts
 * as near if the site's address names another host.
 */
export const isFromThisMachine = ({ headers }: IncomingMessage, siteAddress: string): boolean =>
  isThisMachine(URL.parse(siteAddress)?.host) &&
  !headers['x-forwarded-for'] &&
  isThisMachine(headers.host);

/**
 * Adds the headers that let allowed pages call this server with their cookies (CORS). Returns true
 * if that has answered the request, which was a preflight.
 */
export function handleCors(
  request: IncomingMessage,
  response: ServerResponse,
  allowedOrigins: AllowedOrigins,
): boolean {
  const { origin = '' } = request.headers;
  if (!allowedOrigins.includes(origin)) return false;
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
 * Keeps scripts in SVG pictures from running, because they would act as the user who opens the
 * picture. This covers all SVG replies of this server.
 */
export function blockSvgScripts(response: ServerResponse): void {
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
