/**
 * Returns whether two values are deeply equal. Numbers may differ by a tiny rounding error, because
 * Fabric shifts objects slightly when they are selected together.
 */
export function isAlike(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a === 'number' && typeof b === 'number') return Math.abs(a - b) < 1e-6;
  if (!a || !b || typeof a !== 'object' || typeof b !== 'object') return false;
  const [one, other] = [Object.entries(a), b as Record<string, unknown>];
  return (
    one.length === Object.keys(b).length && one.every(([key, value]) => isAlike(value, other[key]))
  );
}
