/**
 * The app's own page for a page of the web site. People share questions, plans and drills by their
 * addresses there, and a phone may hand those straight to the app.
 */
export function routeOfSitePage(path: string): string {
  // The main site serves the web app below "/kv/".
  const route = path.replace(/^\/kv\//, '/');
  if (!route.startsWith('/drills/')) return route;
  if (route.startsWith('/drills/answers/')) return route.replace('/drills/', '/app/');
  if (route.includes('/sessionPlans/')) return route.replace('/drills/', '/app/plans/');
  return `/app${route}`;
}

/** The shared drawing that an address of the web site names by its id. */
export function sharedDrawing(url: string): string | undefined {
  const [page, query] = url.split('?');
  return page.endsWith('/drills/OCB.do') ? (new URLSearchParams(query).get('id') ?? '') : undefined;
}
