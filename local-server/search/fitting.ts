/** Returns the words of a term without their endings, so that "passing" also finds "passes". */
export function stems(term: string): string[] {
  const words = term.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  return words.map((word) =>
    word.length > 5 ? word.replace(/(ing|ers?|es|s|ed)$/, '') : word.replace(/(?<=..[^s])s$/, ''),
  );
}

/** Finds words that begin with a stem. A number must be complete: "20" doesn't find "2025". */
const wordWith = (stem: string) =>
  new RegExp(`(?<![\\p{L}\\p{N}])${stem}${/\d$/.test(stem) ? '(?!\\p{N})' : ''}`, 'u');

/**
 * Returns the records that contain every word of the term. Records that contain them in an earlier
 * text come first.
 */
export function fitting<T>(
  records: readonly T[],
  term: string,
  textsOf: (record: T) => (string | undefined)[],
): T[] {
  const wanted = stems(term).map(wordWith);
  if (!wanted.length) return [];
  return records
    .map((record) => {
      const texts = textsOf(record).map((text) => (text ?? '').toLowerCase());
      const places = wanted.map((word) => texts.findIndex((text) => word.test(text)));
      return { record, place: places.includes(-1) ? -1 : Math.max(...places) };
    })
    .filter(({ place }) => place >= 0)
    .sort((a, b) => a.place - b.place)
    .map(({ record }) => record);
}
