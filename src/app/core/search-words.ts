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

/** Returns the words of a text, without the "s" in "children's" or "under 10 s". */
const wordsIn = (text: string): string[] =>
  (searchable(text).match(/[\p{L}\p{M}\p{N}]+/gu) ?? []).filter((word) => word !== 's');

const NUMBERS = [
  'zero',
  'one',
  'two',
  'three',
  'four',
  'five',
  'six',
  'seven',
  'eight',
  'nine',
  'ten',
];

/**
 * Writes numbers, ages and team sizes in one way: "under 12s" becomes "u12s", and "three against
 * three" "3v3".
 */
const withDigits = (text: string): string =>
  searchable(text)
    .replace(/\p{L}+/gu, (word) => (NUMBERS.includes(word) ? `${NUMBERS.indexOf(word)}` : word))
    .replace(/(?<!\p{L})under ?(?=\d)/gu, 'u')
    .replace(/(\d) ?(?:vs?|on|against) ?(?=\d)/g, '$1v');

/** Makes numbers words of their own: "u12" becomes "u 12", and "week 03" "week 3". */
const splitNumbers = (text: string): string => text.replace(/0*(\d+)/g, ' $1 ');

/** Returns a word without its ending: "hits" and "hitting" become "hit". */
function stem(word: string): string {
  // "defence", "defensive", "defender"
  if (/^(de|of)fen[cds]/.test(word)) return word.slice(0, 5);
  return word
    .replace(/(?<=..)s$/, '')
    .replace(/(?<=...)(ing|ed|e)$/, '')
    .replace(/(?<=.{7})er$/, '') // "goalkeeper", "goalkeeping", but not "letter", "let"
    .replace(/y$/, 'i') // "penalty", "penalties"
    .replace(/(?<=..)(.)\1$/, '$1');
}

/** Returns the typed words without their endings. */
export const stems = (term: string): string[] => wordsIn(term).map(stem);

/**
 * Returns how other words with a typed one begin: "warming" also finds "warmup", "striker"
 * "striking" and "center" "centre". But "keeper" doesn't find "keep".
 */
const startOf = (typed: string): string => typed.replace(/(?<=....)(?<!^keep)(ing|ers?|s)$/, '');

/** Whether a typed word is among the words of a text. `before` is the word typed before it. */
function isAmong(words: string[], typed: string, before = ''): boolean {
  // "3v3" finds "3 v 3", but not "3 v 2", and "20" doesn't find "2025". Languages whose letters have
  // no capitals (Lo) are often written without blanks.
  if (/[\d\p{Lo}]/u.test(typed)) {
    const blank = /\p{Lo}/u.test(typed) ? '' : ' ';
    const inRow = (parts: string[]) => blank + parts.join(blank) + blank;
    return inRow(words).includes(inRow(wordsIn(splitNumbers(typed))));
  }
  const start = startOf(typed);
  // "warm up" also finds "warmup".
  const wanted = [typed, startOf(before) + typed].map(stem);
  // Long lists are searched at each letter, and comparing endings takes long.
  const isLike = (word: string, index: number) =>
    [typed[0], before[0]].includes(word[0]) &&
    ((start.length > 2 && word.startsWith(start)) ||
      // "layup" finds "lay up".
      (start.length > 4 && `${word}${words[index + 1]}`.startsWith(start)) ||
      wanted.includes(stem(word)));
  // "keeper" finds "goalkeeper".
  return words.some((word) => start.length > 5 && word.includes(start)) || words.some(isLike);
}

/** Whether a text contains all typed words, in any order and with any endings. */
export function hasWords(text: string | null | undefined, term: string): boolean {
  const typed = wordsIn(withDigits(term));
  // A picture such as "⚽" is no word.
  if (!typed.length) return searchable(text ?? '').includes(searchable(term).trim());
  const words = wordsIn(splitNumbers(withDigits(text ?? '')));
  return typed.every((word, index) => isAmong(words, word, typed[index - 1]));
}

/** The same for a list that is searched while the user types: the last word may be incomplete. */
export function fitsTyping(text: string | null | undefined, term: string): boolean {
  const contains = (part: string) => searchable(text ?? '').includes(searchable(part).trim());
  const begun = /\S*$/.exec(term)?.[0] ?? '';
  const complete = term.slice(0, term.length - begun.length);
  return contains(term) || hasWords(text, term) || (hasWords(text, complete) && contains(begun));
}
