/** The rule by which typed words find texts. The local server searches by it, too. */

/**
 * Returns a text for comparison with another. Case, accents and the dot of an "i" don't count, nor
 * which dash, blank or apostrophe was typed. Accents are removed by number: those of Japanese and
 * Hindi change the letter.
 */
export const searchable = (text: string): string =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replaceAll('ı', 'i')
    .replace(/[\s\p{Pd}]+/gu, ' ')
    .replace(/[’‘ʼ`´]/g, "'");

/** Returns the typed words without their endings, so that "passing" also finds "passes". */
export function stems(term: string): string[] {
  const words = searchable(term)
    .replace(/'s(?= |$)/g, '')
    .match(/[\p{L}\p{M}\p{N}]+/gu);
  return (words ?? []).map((word) =>
    word.length > 5
      ? word.replace(/((?<=....)ies|ing|ers?|es|ed|[sey])$/, '')
      : word.replace(/(?<=..[^s])s$/, ''),
  );
}

/** Languages that are written without blanks. */
const UNSPACED = /^[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Mymr}]/u;

/**
 * Returns a pattern for each stem that finds it at the beginning of a word. A number must be
 * complete: "20" doesn't find "2025". "warmup" finds "warm-up", and "warm up" finds "warmup".
 */
export const wordPatterns = (words: readonly string[]): RegExp[] =>
  words.map((stem, index) => {
    // "ups" finds "up", but not "upper".
    const letters = stem.length > 5 ? [...stem].join(' ?') : stem.replace(/^(..)s$/, '$1[s ]');
    const start = UNSPACED.test(stem) ? '' : index ? ` (?:${words[index - 1]})?` : ' ';
    return new RegExp(`${start}${letters}${/\d$/.test(stem) ? '(?!\\p{N})' : ''}`, 'u');
  });

/** Returns the words of a text in the form in which `wordPatterns` finds them. */
export const wordsIn = (text: string): string =>
  ` ${searchable(text).replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')} `;

/** Whether a text contains all typed words, in any order and with any endings. */
export function hasWords(text: string | null | undefined, term: string): boolean {
  const words = stems(term);
  // A picture such as "⚽" is no word.
  if (!words.length) return searchable(text ?? '').includes(searchable(term).trim());
  const inText = wordsIn(text ?? '');
  return wordPatterns(words).every((word) => word.test(inText));
}
