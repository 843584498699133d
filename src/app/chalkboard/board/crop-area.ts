import { type Box, boxAround, grown } from './points';

/** One of the shapes that an exported picture can have. */
export interface CropZone {
  /** Width divided by height. */
  aspectRatio: number;
  /** Width of the exported picture in px. */
  exportWidth: number;
  /** Smallest width of the export area, in canvas units. */
  minWidth: number;
}

export interface Sheet {
  width: number;
  height: number;
}

const MARGIN = 5;

/** Sorts the zones by how close their shape is to an aspect ratio; ties keep their order. */
function byNearness(zones: readonly CropZone[], aspectRatio: number): CropZone[] {
  const distance = (zone: CropZone) => Math.abs(zone.aspectRatio - aspectRatio);
  return [...zones].sort((a, b) => distance(a) - distance(b));
}

export function closestZone(zones: readonly CropZone[], aspectRatio: number): CropZone {
  return byNearness(zones, aspectRatio)[0];
}

/**
 * Gives an area another aspect ratio and moves it onto the sheet. It shrinks only if it doesn't
 * fit.
 */
export function keptOnSheet({ left, top, width }: Box, aspectRatio: number, sheet: Sheet): Box {
  const fittedWidth = Math.min(width, sheet.width, sheet.height * aspectRatio);
  const height = fittedWidth / aspectRatio;
  return {
    left: Math.max(0, Math.min(left, sheet.width - fittedWidth)),
    top: Math.max(0, Math.min(top, sheet.height - height)),
    width: fittedWidth,
    height,
  };
}

/**
 * Returns the export area around the drawn objects, in the zone with the closest shape that can
 * hold them all. If none can, returns the largest area of the closest zone.
 */
export function areaAround(
  drawn: readonly Box[],
  zones: readonly CropZone[],
  sheet: Sheet,
): { zone: CropZone; area: Box } {
  const box = onSheet(grown(boxAround(drawn), MARGIN), sheet);
  const sizes = byNearness(zones, box.width / box.height).map((zone) => {
    const needed = Math.max(box.width, box.height * zone.aspectRatio);
    const room = Math.min(sheet.width, sheet.height * zone.aspectRatio);
    return { zone, width: Math.max(needed, zone.minWidth), holds: needed <= room + 0.01 };
  });
  const { zone, width } = sizes.find(({ holds }) => holds) ?? sizes[0];
  return { zone, area: keptOnSheet({ ...box, width }, zone.aspectRatio, sheet) };
}

/**
 * Returns the export area as older editors computed it. They chose the zone with the closest shape
 * even if it couldn't hold everything.
 */
export function olderAreaAround(
  drawn: readonly Box[],
  zones: readonly CropZone[],
  sheet: Sheet,
): Box {
  const box = grown(boxAround(drawn), MARGIN);
  const { aspectRatio, minWidth } = closestZone(zones, box.width / box.height);
  const width = Math.min(Math.max(box.width, minWidth), sheet.width);
  const height = width / aspectRatio;
  return {
    left: Math.max(0, Math.min(box.left, sheet.width - width)),
    top: Math.max(0, Math.min(box.top, sheet.height - height)),
    width,
    height,
  };
}

/** Returns the part of a box that lies on the sheet; the rest can't be in the picture. */
function onSheet(box: Box, sheet: Sheet): Box {
  const left = Math.max(0, Math.min(box.left, sheet.width - 1));
  const top = Math.max(0, Math.min(box.top, sheet.height - 1));
  const right = Math.min(sheet.width, Math.max(left + 1, box.left + box.width));
  const bottom = Math.min(sheet.height, Math.max(top + 1, box.top + box.height));
  return { left, top, width: right - left, height: bottom - top };
}
