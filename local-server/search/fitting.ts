import { hasWords, stems } from '../../src/app/core/search-words.ts';

/** Words that many users add to a search, although they say nothing about its topic. */
const ADDED =
  /^(drills?|exercises?|practi[cs]es?|training|sessions?|plans?|videos?|how|to|teach|coach(ing)?|the|an?|for|and|with)$/i;

/** Returns the term without the words of `extra`, unless nothing else is left. */
function without(term: string, isExtra: (word: string) => boolean): string {
  const words = term.split(/[\s,.:;!?]+/).filter(Boolean);
  const others = words.filter((word) => !isExtra(word));
  return (others.length ? others : words).join(' ');
}

/** Removes the sport's name from a term, because texts about a sport seldom contain it. */
export function withoutSport(term: string, sport = ''): string {
  const names = sport.toLowerCase().split(' ');
  return without(term, (word) => names.includes(word.toLowerCase()));
}

/**
 * Returns the records that contain every word of the term. Records that contain them in an earlier
 * text come first.
 */
export function fitting<T>(
  records: readonly T[],
  term: string,
  textsOf: (record: T) => (string | undefined)[],
): T[] {
  const wanted = without(term, (word) => ADDED.test(word));
  if (!stems(wanted).length) return [];
  return records
    .map((record) => {
      const texts = textsOf(record).map((text) => (text ?? '').replace(/<[^<>]*>/g, ' '));
      const upTo = (index: number) => texts.slice(0, index + 1).join('\n');
      return { record, index: texts.findIndex((_, index) => hasWords(upTo(index), wanted)) };
    })
    .filter(({ index }) => index >= 0)
    .sort((a, b) => a.index - b.index)
    .map(({ record }) => record);
}
