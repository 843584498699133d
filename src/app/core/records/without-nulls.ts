/**
 * Takes the nulls out of a record, at every depth: what reads it then finds each field absent or whole.
 * Lists lose the entries that are null.
 */
export function withoutNulls<T>(value: T): T {
  if (Array.isArray(value)) {
    return value.filter((entry) => entry !== null).map(withoutNulls) as T;
  }
  if (typeof value !== 'object' || !value) return value;
  const fields = Object.entries(value).filter(([, field]) => field !== null);
  return Object.fromEntries(fields.map(([name, field]) => [name, withoutNulls(field)])) as T;
}
