const LEAST = 11;
const MOST = 2000;
const MOST_FOR_STAFF = 4000;

/**
 * Returns what is wrong with the length of an answer; an empty text if the answer is empty. The
 * minimum counts visible text, the maximum counts HTML.
 */
export function answerError(markup: string, isStaff: boolean): string | undefined {
  const seen = seenLength(markup);
  const now = (length: number) => `, currently ${length} Characters`;
  if (!markup) return '';
  if (seen < LEAST) return `Answer must be longer than ${LEAST - 1} characters${now(seen)}`;
  if (markup.length <= (isStaff ? MOST_FOR_STAFF : MOST)) return undefined;
  return `Answer must be shorter than ${MOST} characters${now(markup.length)}`;
}

/** Returns the number of visible characters in HTML. */
export const seenLength = (markup: string): number =>
  markup
    .replace(/<[^>]*>/g, '')
    .replace(/&#?\w+;/g, ' ')
    .trim().length;
