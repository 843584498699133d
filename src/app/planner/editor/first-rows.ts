/*
 * Limits how many rows are shown across all sections, keeping their order.
 */
import type { PageSection } from '../../plan/layout/render-object';

export function countRows(sections: readonly PageSection[]): number {
  return sections.reduce((sum, { practiceRows }) => sum + practiceRows.length, 0);
}

/** Returns the sections with only their first `limit` rows in total. */
export function firstRows(sections: PageSection[], limit: number): PageSection[] {
  if (countRows(sections) <= limit) return sections;
  let left = limit;
  return sections.flatMap((section) => {
    if (left <= 0) return [];
    const practiceRows = section.practiceRows.slice(0, left);
    // Subtracts the uncut length: with limit 5 and sections of 3 and 4 rows, `left` goes 5, 2, -2,
    // which drops later sections.
    left -= section.practiceRows.length;
    return [{ ...section, practiceRows }];
  });
}
