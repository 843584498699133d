/**
 * The search page of a term, for the router. Terms are other people's text: as a path segment of
 * their own they can't lead anywhere else, whatever they hold.
 */
export function searchAddress(term: string): string[] {
  return term ? ['/app/search', term] : ['/app/search'];
}
