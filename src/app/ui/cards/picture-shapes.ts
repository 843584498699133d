/** The width of a drill's or drawing's picture by its height, and that of a plan's. */
export const PICTURE_SHAPE = 3 / 2;
export const PLAN_SHAPE = 300 / 205;

/** Around a grid's cards, and between two of them; px. */
const [EDGE, GAP] = [12, 8];

/** How high, in px, the pictures are in a grid of so many columns that is `width` px wide. */
export function pictureHeight(width: number, columns: number, shape = PICTURE_SHAPE): number {
  const card = (width - 2 * EDGE - GAP * (columns - 1)) / columns;
  return Math.max(0, Math.round(card / shape));
}

/** An upright or square item's own shape, where there is room for its height; `null` for all others. */
export function uprightShape(item: {
  width?: number | string;
  height?: number | string;
}): number | null {
  const shape = Number(item.width) / Number(item.height);
  return shape > 0 && shape <= 1 ? shape : null;
}
