import { firstValueFrom, type Observable } from 'rxjs';
import { accepted } from './accepted';

/** Something that was not done, as far as can be told. */
export class Undone extends Error {
  /** `isSure`: the server has said so; otherwise it may have done it all the same. */
  constructor(readonly isSure: boolean) {
    super(isSure ? 'The server has not done it.' : 'The server may have done it.');
  }
}

/**
 * Has the server do something, and gives what came of it. A request without an answer may have been
 * carried out, so `find` looks at the server then: it gives nothing where it was not done, and fails where
 * nobody can tell. Fails with `Undone`.
 */
export async function carryOut<T>(
  deed: Observable<string>,
  /** Gives nothing for an answer that holds less than it should. */
  read: (reply: string) => T | undefined,
  find: () => Promise<T | undefined>,
): Promise<T> {
  const reply = await firstValueFrom(deed).catch(() => '');
  const isTaken = accepted(reply);
  if (reply.trim() && !isTaken) throw new Undone(true);
  const result = isTaken ? read(reply) : undefined;
  if (result !== undefined) return result;
  const found = await find().catch(() => {
    throw new Undone(false);
  });
  if (found === undefined) throw new Undone(true);
  return found;
}

/** The same for an answer that says no more than yes; `isDone` fails where nobody can tell. */
export async function haveDone(
  deed: Observable<string>,
  isDone: () => Promise<boolean>,
): Promise<void> {
  await carryOut(
    deed,
    () => true,
    async () => (await isDone()) || undefined,
  );
}

/** For a deed of which no record tells. */
export const nobodyKnows = (): Promise<never> => Promise.reject(new Undone(false));

/** What the user reads of a deed that failed: `deed` as in "your rating was saved". */
export function wordsFor(error: unknown, refused: string, deed: string): string {
  const isUnsure = error instanceof Undone && !error.isSure;
  return isUnsure ? `We could not confirm that ${deed}. Please try again.` : refused;
}

/** The same for a "rating" or a "comment". */
export const notSaved = (error: unknown, what: string): string =>
  wordsFor(error, `Your ${what} was not saved. Please try again.`, `your ${what} was saved`);
