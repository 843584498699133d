/** Named values of a request. Whoever writes one in has nothing to encode. */
export type Values = Readonly<Record<string, string | number | boolean | null | undefined>>;

/**
 * The text of a query or a form. A value may hold anything; without one its name is left out. Pages
 * come without the site's decoration, unless the values ask for another one.
 */
export function queryOf(values: Values): string {
  return Object.entries({ ...values, dec: values['dec'] ?? 'none' })
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${name}=${encodeURIComponent(`${value}`)}`)
    .join('&');
}
