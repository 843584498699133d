/**
 * Returns the app's route for a page of the web site. Users share links to questions, plans and
 * drills there, and phones may open these in the app.
 */
export function routeOfSitePage(path: string): string {
  // The web site serves the app below "/kv/".
  const route = path.replace(/^\/kv\//, '/');
  if (!route.startsWith('/drills/')) return route;
  if (route.startsWith('/drills/answers/')) return route.replace('/drills/', '/app/');
  if (route.includes('/sessionPlans/')) return route.replace('/drills/', '/app/plans/');
  return `/app${route}`;
}

/** Returns the id of the shared drawing in a link to the web site; undefined for other links. */
export function sharedDrawing(url: string): string | undefined {
  const [page, query] = url.split('?');
  return page.endsWith('/drills/OCB.do') ? (new URLSearchParams(query).get('id') ?? '') : undefined;
}

/** Returns the app's page for the link in the mail that shares a plan; undefined for other links. */
export function pageOfMailedPlan(url: string): string | undefined {
  const [page, query] = url.split('?');
  const id = Number(new URLSearchParams(query).get('seId'));
  return page.endsWith('/drills/EditSession.do') && id ? `/app/home#sessions/x/x/${id}` : undefined;
}
