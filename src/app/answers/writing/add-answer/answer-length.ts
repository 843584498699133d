const MIN_LENGTH = 11;
const MAX_LENGTH = 2000;
const MAX_LENGTH_FOR_STAFF = 4000;

/**
 * Returns what is wrong with the length of an answer; an empty text if the answer is empty. The
 * minimum counts visible text, the maximum counts HTML.
 */
export function answerError(markup: string, isStaff: boolean): string | undefined {
  const seen = seenLength(markup);
  const now = (length: number) => `, currently ${length} Characters`;
  if (!markup) return '';
  if (seen < MIN_LENGTH)
    return `Answer must be longer than ${MIN_LENGTH - 1} characters${now(seen)}`;
  if (markup.length <= (isStaff ? MAX_LENGTH_FOR_STAFF : MAX_LENGTH)) return undefined;
  return `Answer must be shorter than ${MAX_LENGTH} characters${now(markup.length)}`;
}

/** Returns the number of visible characters in HTML. */
export const seenLength = (markup: string): number =>
  markup
    .replace(/<[^>]*>/g, '')
    .replace(/&#?\w+;/g, ' ')
    .trim().length;
