import { daysBetween, monthsBetween, startOfDay } from '../core/written-dates';
import { pictureHeight } from '../ui/cards/picture-shapes';

/** Under which drawings of about the same age stand together, the latest first. */
export type DateLabel =
  'Today' | 'Yesterday' | 'In the last Week' | 'In the last Month' | 'In the last Year' | 'Older';

/** How old a drawing is, by the calendar; `today` began at midnight. */
export function dateLabel(modified: number, today: number): DateLabel {
  const day = startOfDay(modified);
  const months = monthsBetween(day, today);
  if (Number.isNaN(months) || months >= 12) return 'Older';
  if (months > 0) return 'In the last Year';
  const days = daysBetween(day, today);
  if (days <= 1) return days < 1 ? 'Today' : 'Yesterday';
  return days < 7 ? 'In the last Week' : 'In the last Month';
}

/** The width of a card in percent, by that of the column in px. */
export function communityColWidth(width: number): number {
  if (width < 500) return 50;
  if (width < 768) return 100 / 3;
  if (width < 1024) return 25;
  return width < 1400 ? 20 : 100 / 6;
}

/** Below the pictures of a row, with the gap to the next one; px. */
const WORDS = 93;

export const communityRowHeight = (width: number): number =>
  WORDS + pictureHeight(width, Math.floor(100 / communityColWidth(width) + 1e-9));

export interface Dated {
  /** When it was changed; epoch ms. */
  time: number;
}

export interface CommunityRow<T> {
  listLabel: DateLabel;
  /** The label stands above the row: the one before has another. */
  isFirst: boolean;
  cells: { item: T; loopIndex: number }[];
}

/** Fills rows in the list's order; each holds drawings of one label. */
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

/** The row that shows the drawing at that place of the list. */
export function rowOf(rows: readonly CommunityRow<unknown>[], loopIndex: number): number {
  return rows.findIndex(({ cells }) => cells.some((cell) => cell.loopIndex === loopIndex));
}
