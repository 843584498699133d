import { type Outside, readRecord } from './incoming.ts';
import type { LiveServer } from './live.ts';
import type { Member, Person } from './person.ts';
import type { Account } from './samples/accounts.ts';
import type { Store } from './store.ts';

/** One request for a server action, as far as an action cares. */
export interface ActionRequest {
  method: string;
  /** Without leading slashes, session part and query: "drills/RateDrill.do". */
  path: string;
  /** What the stars of the action's name stand for, in order. */
  wild: string[];
  /** Query and form fields together; a field of the form wins. */
  fields: URLSearchParams;
  /** The request's raw body, and the files of a multipart form. */
  body: string;
  files: UploadedFile[];
  /** "http://localhost:4000", as the browser wrote it. */
  origin: string;
  /** Where this server really is, whatever the browser wrote. */
  ownOrigin: string;
  /** By which others find this server, as its settings name it: whoever asks may write any "Host". */
  siteAddress: string;
  /** That of the page that asks; the same, except where it asks the assistant. */
  pageOrigin: string;
  /** Where the assistant answers: the same server, but another host to browsers. */
  assistantOrigin: string;
  person: Person;
  sessionId: string | undefined;
  /** From which machine it comes. */
  from: string | undefined;
  /** The header of that name. */
  authorization: string | undefined;
  /** All cookies, as the browser sent them. */
  cookie: string | undefined;
  store: Store;
  live: LiveServer;
}

export interface SignedInRequest extends ActionRequest {
  person: Member;
  /** That of the person. */
  account: Account;
}

export interface UploadedFile {
  field: string;
  name: string;
  type: string;
  content: Buffer;
}

/** An answer with a status or headers of its own. */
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

/** What a text read finds in place of its reply when nobody is signed in. */
export const LOGIN_PAGE = '<html><body><form action="pleaseLogin.jsp"></form></body></html>';

type Answer = unknown | Promise<unknown>;

export interface Action {
  /** How the app reads the reply: a lost session is told in that form. */
  reads: 'json' | 'text';
  /** Whether it also answers those who are not signed in; `account` may then be absent. */
  open: boolean;
  run(request: ActionRequest & { account?: Account }): Answer;
}

/**
 * Actions by name. A star stands for one path segment (such as "drills", star, "catJSON.js"), two stars at the
 * end for the rest.
 */
export type Actions = Record<string, Action>;

/** An action for signed-in users whose reply is read as JSON. */
export function json(run: (request: SignedInRequest) => Answer): Action {
  return { reads: 'json', open: false, run: run as Action['run'] };
}

/** An action for signed-in users whose reply is read as text. */
export function text(run: (request: SignedInRequest) => Answer): Action {
  return { reads: 'text', open: false, run: run as Action['run'] };
}

/** The same for everybody, signed in or not. */
export function openJson(run: Action['run']): Action {
  return { reads: 'json', open: true, run };
}

export function openText(run: Action['run']): Action {
  return { reads: 'text', open: true, run };
}

/** Finds what a path asks for: by its exact name, else by the first name with stars that fits. */
export function findByPath<T>(
  table: Record<string, T>,
  path: string,
): { found: T; wild: string[] } | undefined {
  if (Object.hasOwn(table, path)) return { found: table[path], wild: [] };
  for (const [name, found] of Object.entries(table)) {
    if (!name.includes('*')) continue;
    const wild = path.match(patternOf(name));
    if (wild) return { found, wild: wild.slice(1) };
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

/** A number field; NaN when it is missing or no number. */
export function numberField(request: ActionRequest, name: string): number {
  const value = request.fields.get(name);
  return value ? Number(value) : NaN;
}

/** A field that holds a record as JSON; absent when it is missing or broken. */
export function jsonField<T extends object = Outside>(
  request: ActionRequest,
  name: string,
): T | undefined {
  return readRecord<T>(request.fields.get(name));
}
