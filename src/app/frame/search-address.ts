import type { UrlTree } from '@angular/router';

/**
 * The search page of a term, for the router. Terms are other people's text: as a path segment of
 * their own they can't lead anywhere else, whatever they hold; "." and ".." alone would, since
 * browsers read them as folders.
 */
export function searchAddress(term: string): string[] {
  const words = term.trim();
  return /^\.{0,2}$/.test(words) ? ['/app/search'] : ['/app/search', words];
}

/** The term that an address names. Other screens write it in ways of their own, some encoded twice. */
export function termInAddress(parameter = ''): string {
  const words = parameter.replaceAll('-', ' ');
  try {
    return decodeURIComponent(words);
  } catch {
    // "50% off" is what it says.
    return words;
  }
}

/** The term of the search page, while that is open. */
export function searchedTerm({ root }: UrlTree): string | undefined {
  const [, section, term] = root.children['primary']?.segments ?? [];
  return section?.path === 'search' ? termInAddress(term?.path) : undefined;
}
