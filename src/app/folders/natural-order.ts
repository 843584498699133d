/** Runs of digits and runs of everything else. */
const runsOf = (text: string) => text.match(/\d+|\D+/g) ?? [];
const isDigits = (run = '') => /^\d/.test(run);

function compare<T>(a: T, b: T): -1 | 0 | 1 {
  return a < b ? -1 : a > b ? 1 : 0;
}

/**
 * Orders titles as people count: "Week 2" comes before "Week 10". Letters in either case are the same.
 * Any text comes after a missing one, which is told by `true`.
 */
export function cmpStringsWithNumbers(a: string, b: string | undefined): number | true {
  if (!b) return true;
  const [first, second] = [a.toUpperCase(), b.toUpperCase()];
  const [runs, others] = [runsOf(first), runsOf(second)];
  if (runs.length && isDigits(runs[0]) === isDigits(others[0])) {
    // From a common beginning on, the runs of both take turns in the same way.
    for (let at = 0; at < Math.min(runs.length, others.length); at++) {
      const [run, other] = [runs[at], others[at]];
      const order = isDigits(run) ? compare(Number(run), Number(other)) : compare(run, other);
      if (order) return order;
    }
  }
  return compare(first, second);
}
