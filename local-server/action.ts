import { type Outside, readRecord } from './incoming.ts';
import type { LiveServer } from './live.ts';
import type { SignedInPerson, Person } from './person.ts';
import type { Account } from './samples/accounts.ts';
import type { Store } from './store.ts';

/** A request for a server action. */
export interface ActionRequest {
  method: string;
  /** Without leading slashes, session part and query: "drills/RateDrill.do". */
  path: string;
  /** The path segments that the stars in the action's name matched, in order. */
  pathParams: string[];
  /** Query and form fields together. Form fields come first when both have the same name. */
  fields: URLSearchParams;
  /** The request's raw body, and the files of a multipart form. */
  body: string;
  files: UploadedFile[];
  /** Origin that the browser asked for, such as "http://localhost:4000". */
  origin: string;
  /**
   * Where this server really listens. Use it for own requests, because anybody can write any
   * "Host".
   */
  ownOrigin: string;
  /**
   * Address of this server in e-mails, from its settings: the "Host" header can't be trusted for
   * that.
   */
  siteAddress: string;
  /**
   * Origin of the page that sent the request. It differs from `origin` when the page asks the
   * assistant.
   */
  pageOrigin: string;
  /**
   * Origin of the assistant: the same server, under a host name that browsers treat as another
   * site.
   */
  assistantOrigin: string;
  person: Person;
  sessionId: string | undefined;
  /** Network address of the client, also behind a proxy. */
  from: string | undefined;
  /** False if it came through a proxy or tunnel, and so perhaps from a stranger. */
  isFromThisMachine: boolean;
  /** The "Authorization" header. */
  authorization: string | undefined;
  /** The "Cookie" header. */
  cookie: string | undefined;
  store: Store;
  live: LiveServer;
}

export interface SignedInRequest extends ActionRequest {
  person: SignedInPerson;
  /** The account of `person`. */
  account: Account;
}

export interface UploadedFile {
  field: string;
  name: string;
  type: string;
  content: Buffer;
}

/** A reply with its own status or headers. */
export class Reply {
  readonly body: unknown;
  readonly status: number;
  readonly headers: Record<string, string>;

  constructor(body: unknown, status = 200, headers: Record<string, string> = {}) {
    this.body = body;
    this.status = status;
    this.headers = headers;
  }
}

/** The main server sends this page in place of a text when nobody is signed in. */
export const LOGIN_PAGE = '<html><body><form action="pleaseLogin.jsp"></form></body></html>';

type Answer = unknown | Promise<unknown>;

export interface Action {
  /** Format in which the app reads the reply. It decides how a lost session is reported. */
  reads: 'json' | 'text';
  /** Whether guests may use it, too; `account` is then absent. */
  open: boolean;
  run(request: ActionRequest & { account?: Account }): Answer;
}

/**
 * Actions by path. A star matches one path segment, as in "drills", star, "catJSON.js"; two stars
 * at the end match the rest.
 */
export type Actions = Record<string, Action>;

/** Defines an action for signed-in users whose reply is read as JSON. */
export function json(run: (request: SignedInRequest) => Answer): Action {
  return { reads: 'json', open: false, run: run as Action['run'] };
}

/** Defines an action for signed-in users whose reply is read as text. */
export function text(run: (request: SignedInRequest) => Answer): Action {
  return { reads: 'text', open: false, run: run as Action['run'] };
}

/** Like `json`, but open to guests. */
export function openJson(run: Action['run']): Action {
  return { reads: 'json', open: true, run };
}

export function openText(run: Action['run']): Action {
  return { reads: 'text', open: true, run };
}

/**
 * Returns the entry for a path: the one with exactly that name, else the first whose stars match.
 */
export function findByPath<T>(
  table: Record<string, T>,
  path: string,
): { found: T; pathParams: string[] } | undefined {
  if (Object.hasOwn(table, path)) return { found: table[path], pathParams: [] };
  for (const [name, found] of Object.entries(table)) {
    if (!name.includes('*')) continue;
    const pathParams = path.match(patternOf(name));
    if (pathParams) return { found, pathParams: pathParams.slice(1) };
  }
  return undefined;
}

const patterns = new Map<string, RegExp>();

function patternOf(name: string): RegExp {
  let pattern = patterns.get(name);
  if (!pattern) {
    const source = name
      .replace(/[.+?^${}()|[\]\\]/g, '\\$&')
      .replace(/\*\*$/, '(.+)')
      .replace(/\*(?!\))/g, '([^/]*)');
    pattern = new RegExp(`^${source}$`);
    patterns.set(name, pattern);
  }
  return pattern;
}

/** Returns a field as a number, or NaN if it is missing or not a number. */
export function numberField(request: ActionRequest, name: string): number {
  const value = request.fields.get(name);
  return value ? Number(value) : NaN;
}

/** Returns the record in a field with JSON, or undefined if it is missing or malformed. */
export function jsonField<T extends object = Outside>(
  request: ActionRequest,
  name: string,
): T | undefined {
  return readRecord<T>(request.fields.get(name));
}
