import { firstValueFrom, type Observable } from 'rxjs';
import { readJson } from '../read-json';
import { holdsLostSession, saysNoRole } from './lost-session';

/** A value, or anything falsy if there is none. */
export type Perhaps<T> = T | false | 0 | '' | null | undefined;

/** How to judge an action's answers, if they say more than yes or no. */
export interface Terms<Reply, Result> {
  /** Matches the action's own refusals. */
  refusal?: RegExp;
  /**
   * Returns the result from a good answer; falsy if it is missing. Without this function, an empty
   * answer counts as success.
   */
  read?: (reply: Reply) => Perhaps<Result>;
  /**
   * Checks on the server whether the change was made. Resolves to a falsy value if not; rejects if
   * that is unknown.
   */
  find?: () => Promise<Perhaps<Result>>;
  /** True if an earlier try may have succeeded, so the server is checked first. */
  isRepeated?: boolean;
}

/** The error for a change that failed, or may have failed. */
export class ChangeFailedError extends Error {
  constructor(
    /** False if the server may have made the change without confirming it. */
    readonly isRefused: boolean,
    /** The server's answer. */
    readonly reply = '',
    /** False if the device had no connection, so that the request never left it. */
    readonly isSent = true,
  ) {
    super(isRefused ? 'The server has not done it.' : 'The server may have done it.');
  }
}

/** An answer without contents. */
const EMPTY = /^\s*(null|\{\s*\}|\[\s*\])?\s*$/;
const REFUSAL = /^\s*"?(false\s*$|(planner )?error|admin access is required)/i;
/**
 * Statuses of refusals, including a session that could not be renewed. 408 only means a slow
 * connection.
 */
const REFUSING_STATUS = /^(4(?!08)\d\d|666|ENV-01|requiresAdminAccess)$/;
/**
 * Failures that came with an answer. After any other failure, including a gateway's 504, there was
 * none.
 */
const ANSWERED_STATUS = /^(200|5(?!04)\d\d)$/;

const refuses = (text: string): boolean =>
  REFUSAL.test(text) || saysNoRole(text) || holdsLostSession(text);

/**
 * Sends a request that changes something, and resolves to its result. If there is no clear answer,
 * `find` checks on the server whether the change was made. A change that is missing after a timeout
 * may still be made, because a slow server goes on working. Rejects with `ChangeFailedError`.
 */
export async function sendAndConfirm<Reply, Result = true>(
  request: Observable<Reply>,
  { refusal, read, find, isRepeated }: Terms<Reply, Result> = {},
): Promise<Result> {
  /** Null if the change was not made, undefined if that is unknown. */
  const look = () =>
    find?.().then(
      (found) => found || null,
      () => undefined,
    );
  if (isRepeated) {
    const earlier = await look();
    if (earlier) return earlier;
    if (earlier === undefined) throw new ChangeFailedError(false);
  }
  const isSent = navigator.onLine;
  let isAnswered = true;
  const reply = await firstValueFrom(request).catch((failure) => {
    isAnswered = ANSWERED_STATUS.test(statusOf(failure));
    return messageIn(failure);
  });
  const text = typeof reply === 'string' ? reply : (JSON.stringify(reply) ?? '');
  if (refuses(text) || refusal?.test(text)) throw new ChangeFailedError(true, text);
  const isEmpty = reply !== undefined && EMPTY.test(text);
  const result = reply !== undefined && !isEmpty && (read ? read(reply as Reply) : true);
  if (result) return result as Result;
  const found = await look();
  if (found) return found;
  if (found === undefined && isEmpty && !read) return true as Result;
  throw new ChangeFailedError(found === null && isAnswered, text, isSent);
}

const statusOf = (failure: unknown): string =>
  `${(failure as { status?: unknown } | undefined)?.status ?? failure}`;

/** Finds a refusal in a failed request: by its status, or by a text in place of a record. */
function messageIn(failure: unknown): string | undefined {
  if (REFUSING_STATUS.test(statusOf(failure))) throw new ChangeFailedError(true);
  const text = (failure as { error?: { text?: string } } | undefined)?.error?.text ?? '';
  return refuses(text) ? text : undefined;
}

/**
 * Returns a function that reads a record. `id` is the name of a field that every such record has.
 */
export const recordWith =
  <T extends object>(id: keyof T) =>
  (reply: unknown): T | undefined => {
    const record = (typeof reply === 'string' ? readJson(reply) : reply) as T | null | undefined;
    return record?.[id] ? record : undefined;
  };

/**
 * Returns the message for a change that failed. `change` completes a sentence, as in "your rating was
 * saved".
 */
export const failureMessage = (error: unknown, refused: string, change: string): string =>
  isUnconfirmed(error) ? `We could not confirm that ${change}. Please try again.` : refused;

/** The same for something that the user saves, such as a "rating" or a "comment". */
export const notSaved = (error: unknown, what: string): string =>
  failureMessage(error, `Your ${what} was not saved. Please try again.`, `your ${what} was saved`);

const MAY_HAVE_GONE =
  'The server did not answer, so your email may already have been sent. Please ask the recipient before you send it again.';

/** The same for a mail, which can't be taken back. Returns the message and its heading. */
export const notSent = (error: unknown, refused: string, heading: string): [string, string] =>
  mayHaveGone(error) ? [MAY_HAVE_GONE, 'Not Confirmed'] : [refused, heading];

/** Whether the server may have made the change without confirming it. */
export const isUnconfirmed = (error: unknown): boolean =>
  error instanceof ChangeFailedError && !error.isRefused;

/** Whether a mail may have been sent. It can't have been if there was no connection. */
export const mayHaveGone = (error: unknown): boolean =>
  isUnconfirmed(error) && (error as ChangeFailedError).isSent;
