const LEAST = 11;
const MOST = 2000;
const MOST_FOR_STAFF = 4000;

/**
 * What is wrong with the length of an answer, counted with its markup. The empty text for an empty
 * answer, which only can't be sent.
 */
export function answerTrouble({ length }: string, isStaff: boolean): string | undefined {
  const now = `, currently ${length} Characters`;
  if (!length) return '';
  if (length < LEAST) return `Answer must be longer than ${LEAST - 1} characters${now}`;
  if (length <= (isStaff ? MOST_FOR_STAFF : MOST)) return undefined;
  return `Answer must be shorter than ${MOST} characters${now}`;
}
