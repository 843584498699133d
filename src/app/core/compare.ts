import { searchable } from './search-words';

/** Returns text typed into a plain field in the form in which the server stores it. */
export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** Whether two texts have the same words. The server may change their markup. */
export const haveSameText = (one: string, other: string): boolean =>
  stripTags(one) === stripTags(other);

const stripTags = (markup: string): string =>
  (new DOMParser().parseFromString(markup, 'text/html').body.textContent ?? '').replace(/\s/g, '');

/** Whether a text contains a term letter by letter, as when names are completed while typing. */
export const hasTerm = (text: string | null | undefined, term: string): boolean =>
  searchable(text ?? '').includes(searchable(term).trim());

/** Whether a stored record has all the wanted values. Numbers and flags may be stored as texts. */
export const hasValues = (stored: object, wanted: object): boolean =>
  Object.entries(wanted).every(
    ([name, value]) => written((stored as Record<string, unknown>)[name]) === written(value),
  );

const written = (value: unknown): string => `${value ?? ''}`.replace(/\s+/g, ' ').trim();
