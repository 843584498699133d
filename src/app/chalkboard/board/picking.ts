import { Ellipse, type FabricObject, Point, util } from 'fabric/es';
import { isArea } from './areas';
import type { Sheet } from './crop-area';
import { LinePath } from './line-path';
import { type Box, contains, grown, type XY } from './points';

/** Returns the box around everything that an object paints, in canvas units. */
export function paintedBox(object: FabricObject): Box {
  return object instanceof LinePath ? object.paintedBox : object.getBoundingRect();
}

/**
 * How much of a moved object must stay on the sheet, in canvas units; smaller objects stay on it
 * whole.
 */
const REACHABLE = 24;

/** Returns how far to move objects back so that they can still be reached on the sheet. */
export function offsetToSheet(objects: readonly FabricObject[], sheet: Sheet): XY {
  const along = (start: 'left' | 'top', size: 'width' | 'height'): number => {
    const ways = objects.map(paintedBox).map((box) => {
      const held = Math.min(REACHABLE, box[size]);
      const [least, most] = [held - box[size], sheet[size] - held];
      return Math.max(least, Math.min(most, box[start])) - box[start];
    });
    return Math.max(0, ...ways) || Math.min(0, ...ways);
  };
  return { x: along('left', 'width'), y: along('top', 'height') };
}

interface Hit {
  /** Distance from the point to the painted object. */
  distance: number;
  /** Whether the object hides everything below it at this point. */
  covers?: boolean;
}

/**
 * Share of the tolerance that counts as the distance to an area when it is pressed inside. Objects
 * close to the press are then picked before the area.
 */
const SEE_THROUGH = 0.99;

function hit(object: FabricObject, point: XY, tolerance: number): Hit | undefined {
  if (!contains(grown(paintedBox(object), tolerance), point)) return undefined;
  if (object instanceof LinePath) {
    const distance = object.distanceTo(point);
    // A press anywhere in the box of a freehand stroke selects it, but a press on its line comes
    // first.
    const isInBox = object.strokeType === 'freeHand' && contains(paintedBox(object), point);
    return { distance: isInBox ? Math.min(distance, tolerance * SEE_THROUGH) : distance };
  }
  const at = new Point(point).transform(util.invertTransform(object.calcTransformMatrix()));
  const [scaleX, scaleY] = [Math.abs(object.scaleX), Math.abs(object.scaleY)];
  const outside = outsideOf(object, { x: at.x * scaleX, y: at.y * scaleY });
  if (!isArea(object) || outside > 0) return { distance: Math.max(0, outside) };
  const isSolid = !!object.fill && object.fill !== 'transparent';
  const inside = isSolid ? tolerance * SEE_THROUGH : Math.min(-outside, tolerance * SEE_THROUGH);
  return { distance: inside, covers: isSolid && object.opacity === 1 };
}

/** Returns the distance from a point to an object's outline; negative inside the object. */
function outsideOf(object: FabricObject, { x, y }: XY): number {
  const [halfWidth, halfHeight] = [object.getScaledWidth() / 2, object.getScaledHeight() / 2];
  if (object instanceof Ellipse) {
    const share = Math.hypot(x / (halfWidth || 1), y / (halfHeight || 1));
    return (share - 1) * Math.min(halfWidth, halfHeight);
  }
  const [dx, dy] = [Math.abs(x) - halfWidth, Math.abs(y) - halfHeight];
  return dx > 0 && dy > 0 ? Math.hypot(dx, dy) : Math.max(dx, dy);
}

/**
 * Returns the object nearest to a press, within the tolerance; the topmost one if several are
 * equally near. So thin lines and small players are easy to touch.
 */
export function pick(
  objects: readonly FabricObject[],
  point: XY,
  tolerance: number,
): FabricObject | undefined {
  let best: { object: FabricObject; distance: number } | undefined;
  for (let i = objects.length - 1; i >= 0; i--) {
    const object = objects[i];
    if (!object.visible || !object.evented) continue;
    const found = hit(object, point, tolerance);
    if (!found || found.distance > tolerance) continue;
    if (!best || found.distance < best.distance) best = { object, distance: found.distance };
    if (best.distance === 0 || found.covers) break;
  }
  return best?.object;
}
