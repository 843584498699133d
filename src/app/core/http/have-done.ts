import { firstValueFrom, type Observable } from 'rxjs';
import { readJson } from '../read-json';
import { holdsLostSession, saysNoRole } from './lost-session';

/** What may be there, or not. */
export type Perhaps<T> = T | false | 0 | '' | null | undefined;

/** What an action's answers mean, where they mean more than yes or no. */
export interface Terms<Reply, Result> {
  /** Its own words for a refusal. */
  refusal?: RegExp;
  /** What a good answer holds; nothing where it lacks that. Without this an empty answer will do, too. */
  read?: (reply: Reply) => Perhaps<Result>;
  /** Looks at the server whether it was done: nothing where it was not. Fails where nobody can tell. */
  find?: () => Promise<Perhaps<Result>>;
  /** An earlier try may have done it, so the server is looked at first. */
  isRepeated?: boolean;
}

/** Something that was not done, as far as can be told. */
export class Undone extends Error {
  constructor(
    /** Otherwise nobody was told, and the server may have done it all the same. */
    readonly isRefused: boolean,
    /** What the server said. */
    readonly reply = '',
  ) {
    super(isRefused ? 'The server has not done it.' : 'The server may have done it.');
  }
}

/** An empty text or record: the server has nothing to say. */
const EMPTY = /^\s*(null|\{\s*\}|\[\s*\])?\s*$/;
const REFUSAL = /^\s*"?(false\s*$|(planner )?error|admin access is required)/i;
/** A session that could not be renewed refuses, too; 408 tells of a slow line. */
const REFUSING_STATUS = /^(4(?!08)\d\d|666|ENV-01|requiresAdminAccess)$/;
/** Any other failure means that no answer came; 504 is a gateway's word for that. */
const ANSWERED_STATUS = /^(200|5(?!04)\d\d)$/;

const refuses = (text: string): boolean =>
  REFUSAL.test(text) || saysNoRole(text) || holdsLostSession(text);

/**
 * Has the server do something, and gives what came of it. It is done, refused, or nobody is told: by no
 * answer, a broken or an empty one, or somebody else's page. Then the server is looked at. What is not there
 * after no answer may still come: a slow server goes on with its work. Fails with `Undone`.
 */
export async function haveDone<Reply, Result = true>(
  request: Observable<Reply>,
  { refusal, read, find, isRepeated }: Terms<Reply, Result> = {},
): Promise<Result> {
  /** Null where it was not done, `undefined` where nobody can tell. */
  const look = () =>
    find?.().then(
      (found) => found || null,
      () => undefined,
    );
  if (isRepeated) {
    const earlier = await look();
    if (earlier) return earlier;
    if (earlier === undefined) throw new Undone(false);
  }
  let isAnswered = true;
  const reply = await firstValueFrom(request).catch((failure) => {
    isAnswered = ANSWERED_STATUS.test(statusOf(failure));
    return wordsIn(failure);
  });
  const text = typeof reply === 'string' ? reply : (JSON.stringify(reply) ?? '');
  if (refuses(text) || refusal?.test(text)) throw new Undone(true, text);
  const isEmpty = reply !== undefined && EMPTY.test(text);
  const told = reply !== undefined && !isEmpty && (read ? read(reply as Reply) : true);
  if (told) return told as Result;
  const found = await look();
  if (found) return found;
  if (found === undefined && isEmpty && !read) return true as Result;
  throw new Undone(found === null && isAnswered, text);
}

const statusOf = (failure: unknown): string =>
  `${(failure as { status?: unknown } | undefined)?.status ?? failure}`;

/** A failure may refuse, by its status or by a text in the place of a record. */
function wordsIn(failure: unknown): string | undefined {
  if (REFUSING_STATUS.test(statusOf(failure))) throw new Undone(true);
  const text = (failure as { error?: { text?: string } } | undefined)?.error?.text ?? '';
  return refuses(text) ? text : undefined;
}

/** Reads a record by the field that tells it from others; without that it is none. */
export const recordWith =
  <T extends object>(id: keyof T) =>
  (reply: unknown): T | undefined => {
    const record = (typeof reply === 'string' ? readJson(reply) : reply) as T | null | undefined;
    return record?.[id] ? record : undefined;
  };

/** What the user reads of a deed that failed: `deed` as in "your rating was saved". */
export const wordsFor = (error: unknown, refused: string, deed: string): string =>
  isUnsure(error) ? `We could not confirm that ${deed}. Please try again.` : refused;

/** The same for a "rating" or a "comment". */
export const notSaved = (error: unknown, what: string): string =>
  wordsFor(error, `Your ${what} was not saved. Please try again.`, `your ${what} was saved`);

const MAY_HAVE_GONE =
  'No answer came from the server, so your mail may have gone already. Please ask the receiver before you send it again.';

/** The same for a mail, which nobody can take back; with its heading. */
export const notSent = (error: unknown, refused: string, heading: string): [string, string] =>
  isUnsure(error) ? [MAY_HAVE_GONE, 'Not Confirmed'] : [refused, heading];

/** Nobody can tell whether it was done. */
export const isUnsure = (error: unknown): boolean => error instanceof Undone && !error.isRefused;
