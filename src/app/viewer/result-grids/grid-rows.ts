/** A card and its index in the whole list. */
export interface GridCell<T> {
  item: T;
  index: number;
}

/** Returns the width of a card in percent of the grid, for a column of this width in px. */
export function colWidthAt(width: number): number {
  if (!width) return 25;
  if (width < 768) return 50;
  return width < 1024 ? 25 : 20;
}

export function gridRows<T>(items: readonly T[], colWidth: number): GridCell<T>[][] {
  const columns = Math.floor(100 / colWidth);
  const rows: GridCell<T>[][] = [];
  items.forEach((item, index) => (rows[Math.floor(index / columns)] ??= []).push({ item, index }));
  return rows;
}
