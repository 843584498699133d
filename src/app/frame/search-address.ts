import type { UrlTree } from '@angular/router';

/**
 * Returns the router's path to the search page for a term. The term may come from somebody else, so
 * it gets a path segment of its own, from which it can't lead to another page. Only "." and ".."
 * could, because browsers read them as folders. With a blank, they are ordinary words.
 */
export function searchAddress(term: string): string[] {
  const text = term.trim();
  if (!text) return ['/app/search'];
  return ['/app/search', /^\.{1,2}$/.test(text) ? `${text} ` : text];
}

/**
 * Returns the search term in an address. Other screens write terms differently, and some encode
 * them twice.
 */
export function termInAddress(parameter = ''): string {
  const text = parameter.replaceAll('-', ' ');
  try {
    return decodeURIComponent(text).trim();
  } catch {
    // A text such as "50% off" was never encoded.
    return text.trim();
  }
}

/** Returns the term of the search page, if that page is open. */
export function searchedTerm({ root }: UrlTree): string | undefined {
  const [, section, term] = root.children['primary']?.segments ?? [];
  return section?.path === 'search' ? termInAddress(term?.path) : undefined;
}
