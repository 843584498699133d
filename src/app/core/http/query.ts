/** Named values of a request, not yet encoded. */
export type Values = Readonly<Record<string, string | number | boolean | null | undefined>>;

/**
 * Returns the text of a query or a form, without names that have no value. By default, "dec=none"
 * asks for pages without the site's surrounding layout.
 */
export function queryOf(values: Values): string {
  return Object.entries({ ...values, dec: values['dec'] ?? 'none' })
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${name}=${encodeURIComponent(`${value}`)}`)
    .join('&');
}
