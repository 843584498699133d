import { expect, it } from 'vitest';
import {
  type Box,
  type Dragged,
  type DropList,
  dropZones,
  zonesToShow,
  zoneUnder,
} from './drop-zones';

const box = (left: number, top: number, width: number, height: number): Box => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
});

/** Two columns side by side, with blocks of 100 px height, and an empty column below them. */
const list = (left: number, top: number, count: number): DropList => ({
  type: 'practiceNote',
  first: { sectionIndex: 0 },
  box: box(left, top, 200, 100 * count),
  items: Array.from({ length: count }, (_, index) => box(left, top + 100 * index, 200, 100)),
});
const lists = [list(0, 0, 3), list(200, 0, 1), list(0, 400, 0)];
const zones = dropZones(lists);

/**
 * Drags a block of the first column by x and y px, holding the handle at its top left. Returns the
 * drop zone it ends in.
 */
function taken(index: number, x: number, y: number) {
  const dragged: Dragged = {
    list: lists[0],
    index,
    box: box(x, 100 * index + y, 200, 100),
    handle: box(x, 100 * index + y, 24, 24),
  };
  return zoneUnder(zonesToShow(zones, dragged, 100 * index + y + 12), dragged)?.id;
}

it.each([
  { what: 'at its own position', index: 1, x: 0, y: 0, zone: undefined },
  { what: 'behind itself', index: 0, x: 0, y: 80, zone: undefined },
  { what: 'before the last one', index: 0, x: 0, y: 190, zone: '0-2' },
  { what: 'at the end of its column', index: 0, x: 0, y: 300, zone: '0-3' },
  { what: 'at the top of the next column', index: 0, x: 190, y: 0, zone: '1-0' },
  { what: 'between two columns, by its handle', index: 1, x: 150, y: -100, zone: '0-0' },
  { what: 'in an empty column', index: 0, x: 0, y: 395, zone: '2-0' },
  { what: 'beside everything', index: 0, x: 900, y: 300, zone: undefined },
])('drops a block $what', ({ index, x, y, zone }) => {
  expect(taken(index, x, y)).toBe(zone);
});
