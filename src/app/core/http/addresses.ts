/** The page that describes the signed-in user; a login is forwarded to it. */
export const USER_PAGE = 'drills/iphone/app2010/properties.jsp';

/** Joins a host and a path, which may begin with a slash. */
export const joinUrl = (host: string, path: string): string => `${host}/${path.replace(/^\//, '')}`;

const SESSION = ';jsessionid=';

/** Parameters that change with every request, and so can't be part of a cache key. */
const CHANGING_PARAMETERS = ['ttl=', 'd=', '%26t=', 't=', 'dt='];

/** Returns an address without its query and session id. */
const withoutQuery = (address: string): string => address.split(/[?;]/)[0];

/** Whether a request goes to a server action, and not to a file. */
export const isServerAction = (address: string): boolean =>
  /\.(?:do|jsp)$/.test(withoutQuery(address));

/** Actions that only return data, or record that something was seen. */
const READING =
  /\/(?:(?:JSON|Render)\/\w+|(?:Check|Find|Following|General|Get|Load|Open|Public|Purchasable|Related|Search|Sport|Top|TrendingC|Unviewed)\w*|\w*Search|EditCustomPractice|EditSession|OCB|OPS|Question|SharedItems|User|UsersFavourites)\.do/;
const PASSING_BY =
  /\/(?:AddLogEvent|JustViewed|KeepAlive|Login|LogoutAction|RecordSessionView|RecordUserInteraction|SetViewed|ViewedComments)\.do/;

/**
 * Whether a request may change the signed-in user's data on the server. Most such requests are GET
 * requests.
 */
export function changesData(address: string): boolean {
  const path = withoutQuery(address);
  return path.endsWith('.do') && !READING.test(path) && !PASSING_BY.test(path);
}

/**
 * Whether the reply from an address describes the signed-in user, as it also does after a login.
 */
export function bringsUser(address: string): boolean {
  const [path, query] = address.split('?');
  const forwardPage = new URLSearchParams(query).get('forwardPage') ?? '';
  return [path.split(';')[0], forwardPage.split('?')[0]].some((page) => page.endsWith(USER_PAGE));
}

/** Adds the query, the time to live in seconds and the current time to an address. */
export function stampAddress(address: string, params: string, ttl: number, now: number): string {
  const tail = `${params}&ttl=${ttl}&dt=${now}`;
  return tail.includes('?') ? address + tail : `${address}?${tail}`;
}

/** Returns the text that adds a session id to an address. It ends with the "?" of the query. */
export function sessionPart(id: string): string {
  return `${SESSION}${id}?`;
}

/** Returns the session id in an address. */
export function sessionIn(address: string): string | undefined {
  const start = address.indexOf(SESSION);
  return start < 0 ? undefined : address.slice(start + SESSION.length).split('?')[0];
}

/** Inserts the session part before the query. Text after a second "?" is dropped. */
export function insertSession(address: string, part: string): string {
  const [path, query = ''] = address.split('?');
  return path + part + query;
}

export function isPassingParameter(parameter: string): boolean {
  return CHANGING_PARAMETERS.some((prefix) => parameter.startsWith(prefix));
}

/** Returns one cache key for all forms in which a request and its reply write the same address. */
export function cacheKey(address: string): string {
  let key = address;
  const query = key.indexOf('?');
  if (query >= 0) {
    const parameters = key
      .slice(query + 1)
      .split('&')
      .filter((parameter) => !isPassingParameter(parameter));
    key = `${key.slice(0, query)}?${parameters.join('&')}`;
  }
  const scheme = /^https?:\/\//.exec(key)?.[0] ?? '';
  key = scheme + key.slice(scheme.length).replace('//', '/');
  key = key.replace(/;jsessionid=[^?]*/, '');
  return key.replace(/properties\.jsp.*$/s, 'properties.jsp?dec=none');
}

const SECRET_FIELD =
  /((?:^|[?&\s"'])(?:password|pw2?|p1|p2|p|phrase|newPassword|currentPassword|ui|e|ea|userHash|token|fbId|socialJson|networkLogins|authorizationCode)=)[^&\s"']*/gi;
const SECRET_MEMBER =
  /("(?:password|phrase|userHash|uniqueIdentifier|kvJSession|token)"\s*:\s*)"[^"]*"/gi;

/** A mailed password link has two secret values, under any names. */
const PASSWORD_LINK = /(\/reset\?)[^\s"']+/g;

/** Hides the secrets in a text that goes to a console, a mail or the analytics. */
export function withoutSecrets(text: string): string {
  return text
    .replace(PASSWORD_LINK, '$1***')
    .replace(SECRET_FIELD, '$1***')
    .replace(SECRET_MEMBER, '$1"***"')
    .replace(/(;jsessionid=)[^?&\s]*/gi, '$1***');
}
