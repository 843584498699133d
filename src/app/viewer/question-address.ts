/**
 * Returns a question's address in the app; empty if it has no page. Questions about the app are in
 * the help centre.
 */
export function questionAddress(pageName: string | undefined): string {
  if (!pageName) return '';
  const page = pageName.slice(Math.max(0, pageName.indexOf('/answers')));
  return `/app${page.replace(/^\/answers(?=\/Support\/)/, '/helpCenter')}`;
}
