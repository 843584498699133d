import type { SportCategory } from '../../drills/drill';
import type { FoundCategory } from '../search-results';

/** Words that most descriptions hold: they count in titles alone. */
const COMMON = 'passing,video,drills,drill,pass,and,the,ball';
const AGES = ['u6', 'u8', 'u10', 'u12'];
const ENOUGH = ['Drills', 'Technique', 'Video', 'Games', 'Practices'];

/** The categories that fit what was searched for. */
export function matchingCategories(
  categories: readonly SportCategory[],
  searched: string,
): FoundCategory[] {
  const terms = termsIn(searched);
  return (
    categories
      // Headings lead nowhere.
      .filter(({ type }) => type !== 'mainHeading' && type !== 'subFolder')
      .filter((category) => !category.catTitle?.startsWith('z'))
      .filter((category) => terms.some((term) => fits(category, term)))
      .map((category) => ({ ...category, catTitle: fullTitle(category.catTitle), used: true }))
  );
}

/** Of several words each two neighbours count together. */
function termsIn(searched: string): string[] {
  const words = searched.split(' ');
  const terms =
    words.length > 1 ? words.slice(1).map((word, index) => `${words[index]} ${word}`) : words;
  return AGES.some((age) => searched.includes(age)) ? [...terms, 'junior'] : terms;
}

function fits({ catTitle = '', description = '' }: SportCategory, term: string): boolean {
  const wanted = term.toLowerCase();
  return (
    catTitle.toLowerCase().includes(wanted) ||
    (!COMMON.includes(wanted) && description.toLowerCase().includes(wanted))
  );
}

function fullTitle(title: string): string {
  return ENOUGH.some((word) => title.includes(word)) ? title : `${title} Drills`;
}
