import { hasWords } from '../../core/search-words';
import type { SportCategory } from '../../drills/drill';
import type { FoundCategory } from '../search-results';

/** Words that occur in most descriptions. They are only looked for in titles. */
const COMMON = 'passing,video,drills,drill,pass,and,the,ball';
const AGES = ['u6', 'u8', 'u10', 'u12'];
/** Shorter words are only looked for together with their neighbours. */
const LONG = 4;
const ENOUGH = ['Drills', 'Technique', 'Video', 'Games', 'Practices'];

/** Returns the categories that match the search term. */
export function matchingCategories(
  categories: readonly SportCategory[],
  searched: string,
): FoundCategory[] {
  const listed = categories
    // Headings can't be opened.
    .filter(({ type }) => type !== 'mainHeading' && type !== 'subFolder')
    .filter((category) => !category.catTitle?.startsWith('z'));
  const anyFits = (terms: string[]) =>
    listed.some((category) => terms.some((term) => fits(category, term)));
  const all = searched
    .toLowerCase()
    .split(' ')
    .filter((word) => /[\p{L}\d]/u.test(word));
  const telling = all.filter((word) => !/^drills?$/.test(word));
  const words = telling.length ? telling : all;
  const pairs = pairsIn(words);
  const terms = anyFits(pairs) ? pairs : words.filter((word) => word.length >= LONG);
  const isForChildren = AGES.some((age) => all.some((word) => word.startsWith(age)));
  const wanted = isForChildren ? [...terms, 'junior'] : terms;
  return listed
    .filter((category) => wanted.some((term) => fits(category, term)))
    .map((category) => ({ ...category, catTitle: fullTitle(category.catTitle), used: true }));
}

/** Returns all pairs of neighbouring words; a single word stays alone. */
const pairsIn = (words: string[]): string[] =>
  words.length > 1 ? words.slice(1).map((word, index) => `${words[index]} ${word}`) : words;

function fits({ catTitle, description }: SportCategory, term: string): boolean {
  const isCommon = COMMON.includes(term.toLowerCase());
  return hasWords(catTitle, term) || (!isCommon && hasWords(description, term));
}

function fullTitle(title: string): string {
  return ENOUGH.some((word) => title.includes(word)) ? title : `${title} Drills`;
}
