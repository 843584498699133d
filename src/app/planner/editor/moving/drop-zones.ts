import type { MovedKind } from '../../../plan/layout/moves';
import type { PlanPosition } from '../../../plan/layout/positions';

/** A rectangle in px on the unscaled page. */
export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** A list on the page that takes items of one type, with the rectangles of its items. */
export interface DropList {
  type: MovedKind;
  /** The position of its first item. */
  first: PlanPosition;
  box: Box;
  items: Box[];
}

/** A gap between two items, or at the start or end of a list, where an item can be dropped. */
export interface DropZone {
  id: string;
  list: DropList;
  /** Index of the item after the gap; at the end of the list, the number of items. */
  index: number;
  box: Box;
}

export interface Dragged {
  list: DropList;
  index: number;
  box: Box;
  handle: Box;
}

const HEIGHT = 24;
const HOVERED = 54;

export function intersect(one: Box, other: Box): boolean {
  return (
    Math.max(one.left, other.left) < Math.min(one.right, other.right) &&
    Math.max(one.top, other.top) < Math.min(one.bottom, other.bottom)
  );
}

/** Returns a drop zone for every gap in the lists. */
export function dropZones(lists: readonly DropList[]): DropZone[] {
  return lists.flatMap((list, at) => {
    const { box, items } = list;
    const gaps = [...items.map(({ top }) => top), items.at(-1)?.bottom ?? box.top];
    return gaps.map((y, index) => ({
      id: `${at}-${index}`,
      list,
      index,
      box: { left: box.left, right: box.right, top: y - HEIGHT / 2, bottom: y + HEIGHT / 2 },
    }));
  });
}

/**
 * Whether the zone is directly before or after the dragged item, so that a drop would change
 * nothing.
 */
function isOwn({ list, index }: DropZone, dragged: Dragged): boolean {
  return list === dragged.list && (index === dragged.index || index === dragged.index + 1);
}

/**
 * Returns the zones near the pointer: the nearest, the next one below it, and those at the same
 * height.
 */
export function zonesToShow(
  zones: readonly DropZone[],
  dragged: Dragged,
  pointerY: number,
): DropZone[] {
  const others = zones
    .filter((zone) => !isOwn(zone, dragged))
    .sort((one, other) => one.box.top - other.box.top);
  if (!others.length) return [];
  const distance = ({ box }: DropZone) => Math.abs((box.top + box.bottom) / 2 - pointerY);
  const nearest = others.reduce((best, zone) => (distance(zone) < distance(best) ? zone : best));
  const isAbove = nearest.box.top < pointerY;
  const next = isAbove && others.find(({ box }) => box.top > nearest.box.top);
  const tops = [nearest, ...(next ? [next] : [])].map(({ box }) => box.top);
  return others.filter(({ box }) => tops.some((top) => Math.abs(top - box.top) < 1));
}

/**
 * Returns the shown zone that the dragged item overlaps. If there are several, the item's handle
 * decides.
 */
export function zoneUnder(
  shown: readonly DropZone[],
  { box, handle }: Dragged,
  hovered?: DropZone,
): DropZone | undefined {
  const covered = shown.filter((zone) => intersect(zone.box, box));
  if (covered.length < 2) return covered[0];
  // The highlighted zone is drawn taller, so the handle can go further before leaving it.
  const reach = (zone: DropZone): Box => {
    const more = zone === hovered ? (HOVERED - HEIGHT) / 2 : 0;
    return { ...zone.box, top: zone.box.top - more, bottom: zone.box.bottom + more };
  };
  return covered.find((zone) => intersect(reach(zone), handle));
}
