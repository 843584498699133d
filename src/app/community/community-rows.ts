import { daysBetween, monthsBetween, startOfDay } from '../core/written-dates';
import { pictureHeight } from '../ui/cards/picture-shapes';

/** Headings for drawings of about the same age, latest first. */
export type DateLabel =
  'Today' | 'Yesterday' | 'In the last Week' | 'In the last Month' | 'In the last Year' | 'Older';

/**
 * Returns the heading for a drawing by its last change. `today` is the last midnight; both in epoch
 * ms.
 */
export function dateLabel(modified: number, today: number): DateLabel {
  const day = startOfDay(modified);
  const months = monthsBetween(day, today);
  if (Number.isNaN(months) || months >= 12) return 'Older';
  if (months > 0) return 'In the last Year';
  // Where summer time begins at midnight, that day starts an hour late.
  const days = Math.round(daysBetween(day, today));
  if (days <= 1) return days < 1 ? 'Today' : 'Yesterday';
  return days < 7 ? 'In the last Week' : 'In the last Month';
}

/** Returns the width of a card in percent of a column that is `width` px wide. */
export function communityColWidth(width: number): number {
  if (width < 500) return 50;
  if (width < 768) return 100 / 3;
  if (width < 1024) return 25;
  return width < 1400 ? 20 : 100 / 6;
}

/** Height of the texts below the pictures, including the gap to the next row; px. */
const TEXT_HEIGHT = 93;

export const communityRowHeight = (width: number, textScale: number): number =>
  TEXT_HEIGHT * textScale + pictureHeight(width, Math.floor(100 / communityColWidth(width) + 1e-9));

export interface Dated {
  /** Time of the last change; epoch ms. */
  time: number;
}

export interface CommunityRow<T> {
  listLabel: DateLabel;
  /** Whether the label is shown above the row, because the previous row has another one. */
  isFirst: boolean;
  cells: { item: T; loopIndex: number }[];
}

/** Arranges items in rows, in the order of the list. A row holds only items with the same label. */
export function communityRows<T extends Dated>(
  items: readonly T[],
  colWidth: number,
  today: number,
): CommunityRow<T>[] {
  const columns = Math.floor(100 / colWidth + 1e-9);
  const rows: CommunityRow<T>[] = [];
  items.forEach((item, loopIndex) => {
    const last = rows.at(-1);
    const listLabel = dateLabel(item.time, today);
    const isSame = last?.listLabel === listLabel;
    if (last && isSame && last.cells.length < columns) last.cells.push({ item, loopIndex });
    else rows.push({ listLabel, isFirst: !isSame, cells: [{ item, loopIndex }] });
  });
  return rows;
}

/** Returns the index of the row that contains the drawing with this index; -1 if none does. */
export function rowOf(rows: readonly CommunityRow<unknown>[], loopIndex: number): number {
  return rows.findIndex(({ cells }) => cells.some((cell) => cell.loopIndex === loopIndex));
}
