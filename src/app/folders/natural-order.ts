/** Splits a text into digits and other characters. */
const runsOf = (text: string) => text.match(/\d+|\D+/g) ?? [];
const isDigits = (run = '') => /^\d/.test(run);

function compare<T>(a: T, b: T): -1 | 0 | 1 {
  return a < b ? -1 : a > b ? 1 : 0;
}

/**
 * Compares titles with numbers in numerical order: "Week 2" comes before "Week 10". Ignores case.
 * Returns `true` if `b` is missing, because any text comes after a missing one. The app itself
 * doesn't call this: its lists use `sortFolders`.
 */
export function cmpStringsWithNumbers(a: string, b: string | undefined): number | true {
  if (!b) return true;
  const [first, second] = [a.toUpperCase(), b.toUpperCase()];
  const [runs, others] = [runsOf(first), runsOf(second)];
  if (runs.length && isDigits(runs[0]) === isDigits(others[0])) {
    // Both texts start with the same kind, so digits are always compared with digits.
    for (let at = 0; at < Math.min(runs.length, others.length); at++) {
      const [run, other] = [runs[at], others[at]];
      const order = isDigits(run) ? compare(Number(run), Number(other)) : compare(run, other);
      if (order) return order;
    }
  }
  return compare(first, second);
}
