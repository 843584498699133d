/** Width divided by height: of the pictures of drills and drawings, and of those of plans. */
export const PICTURE_SHAPE = 3 / 2;
export const PLAN_SHAPE = 300 / 205;

/** Space around the cards of a grid, and between two cards; px. */
const [EDGE, GAP] = [12, 8];

/** Returns the height in px of the pictures in a grid that is `width` px wide. */
export function pictureHeight(width: number, columns: number, shape = PICTURE_SHAPE): number {
  const card = (width - 2 * EDGE - GAP * (columns - 1)) / columns;
  return Math.max(0, Math.round(card / shape));
}

/** Returns width divided by height for an upright or square item, `null` for any other. */
export function uprightShape(item: {
  width?: number | string;
  height?: number | string;
}): number | null {
  const shape = Number(item.width) / Number(item.height);
  return shape > 0 && shape <= 1 ? shape : null;
}
