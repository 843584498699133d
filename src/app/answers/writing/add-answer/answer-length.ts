const LEAST = 11;
const MOST = 2000;
const MOST_FOR_STAFF = 4000;

/**
 * What is wrong with the length of an answer, given as markup. The empty text for an empty answer,
 * which only can't be sent. The words that one sees must be enough; the server has room for so much markup.
 */
export function answerTrouble(markup: string, isStaff: boolean): string | undefined {
  const seen = seenLength(markup);
  const now = (length: number) => `, currently ${length} Characters`;
  if (!markup) return '';
  if (seen < LEAST) return `Answer must be longer than ${LEAST - 1} characters${now(seen)}`;
  if (markup.length <= (isStaff ? MOST_FOR_STAFF : MOST)) return undefined;
  return `Answer must be shorter than ${MOST} characters${now(markup.length)}`;
}

/** How many characters of a text one sees. */
export const seenLength = (markup: string): number =>
  markup
    .replace(/<[^>]*>/g, '')
    .replace(/&#?\w+;/g, ' ')
    .trim().length;
