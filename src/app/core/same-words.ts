/** What was typed into a plain field, as the server holds it. */
export const asMarkup = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** Whether two texts say the same: the server may set their markup in its own way. */
export const sameWords = (one: string, other: string): boolean => wordsOf(one) === wordsOf(other);

const wordsOf = (markup: string): string =>
  (new DOMParser().parseFromString(markup, 'text/html').body.textContent ?? '').replace(/\s/g, '');

/** Whether a record has come to hold what it was to hold; numbers and flags may stand there as texts. */
export const holds = (stored: object, wanted: object): boolean =>
  Object.entries(wanted).every(
    ([name, value]) => written((stored as Record<string, unknown>)[name]) === written(value),
  );

const written = (value: unknown): string => `${value ?? ''}`.replace(/\s+/g, ' ').trim();
