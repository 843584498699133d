/**
 * The search page of a term, for the router. Terms are other people's text: as a path segment of
 * their own they can't lead anywhere else, whatever they hold; "." and ".." alone would, since
 * browsers read them as folders.
 */
export function searchAddress(term: string): string[] {
  const words = term.trim();
  return /^\.{0,2}$/.test(words) ? ['/app/search'] : ['/app/search', words];
}
