import { hasTerm } from '../../core/same-words';
import type { SportCategory } from '../../drills/drill';
import type { FoundCategory } from '../search-results';

/** Words that occur in most descriptions. They are only looked for in titles. */
const COMMON = 'passing,video,drills,drill,pass,and,the,ball';
const AGES = ['u6', 'u8', 'u10', 'u12'];
const ENOUGH = ['Drills', 'Technique', 'Video', 'Games', 'Practices'];

/** Returns the categories that match the search term. */
export function matchingCategories(
  categories: readonly SportCategory[],
  searched: string,
): FoundCategory[] {
  const terms = termsIn(searched);
  return (
    categories
      // Headings can't be opened.
      .filter(({ type }) => type !== 'mainHeading' && type !== 'subFolder')
      .filter((category) => !category.catTitle?.startsWith('z'))
      .filter((category) => terms.some((term) => fits(category, term)))
      .map((category) => ({ ...category, catTitle: fullTitle(category.catTitle), used: true }))
  );
}

/** Splits a term of several words into pairs of neighbouring words. */
function termsIn(searched: string): string[] {
  const words = searched.split(' ');
  const terms =
    words.length > 1 ? words.slice(1).map((word, index) => `${words[index]} ${word}`) : words;
  return AGES.some((age) => searched.includes(age)) ? [...terms, 'junior'] : terms;
}

function fits({ catTitle, description }: SportCategory, term: string): boolean {
  const isCommon = COMMON.includes(term.toLowerCase());
  return hasTerm(catTitle, term) || (!isCommon && hasTerm(description, term));
}

function fullTitle(title: string): string {
  return ENOUGH.some((word) => title.includes(word)) ? title : `${title} Drills`;
}
