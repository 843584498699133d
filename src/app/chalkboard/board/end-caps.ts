import type { CapType } from '../catalogue/chalk-tool';
import { bezier, type Curve } from './curves';
import { angleOf, midpoint, minus, plus, turned, type XY } from './points';

/**
 * Corners of an arrow, or ends of the bar that marks a screen, in the coordinates of the line's
 * path.
 */
export interface CapPoints {
  midPoint: XY;
  arrowPoint?: XY;
  upperArm?: XY;
  lowerArm?: XY;
  upperPoint?: XY;
  lowerPoint?: XY;
}

export interface EndCap {
  startType: CapType;
  endType: CapType;
  startPath?: CapPoints;
  endPath?: CapPoints;
}

/** The options in the toolbar. */
export type EndCapChoice = 'arrow' | 'arrowDbl' | 'none' | 'screen';

export function endCapOf(choice: string): EndCap {
  if (choice === 'arrowDbl') return { startType: 'arrow', endType: 'arrow' };
  if (choice === 'none') return { startType: '', endType: '' };
  return { startType: '', endType: choice === 'screen' ? 'screen' : 'arrow' };
}

/**
 * Returns the points of one end cap; nothing if that end has none. `line` holds the two ends of a
 * straight line or the four points of a curve.
 */
export function addEndCap(
  line: readonly XY[],
  kind: CapType,
  offset: XY,
  isAtStart: boolean,
  unit: number,
): CapPoints | undefined {
  const points = isAtStart ? [...line].reverse() : line;
  const tip = minus(points[points.length - 1], offset);
  const behind = points.length === 4 ? bezier(points as unknown as Curve, 0.99) : points[0];
  const angle = angleOf(minus(tip, minus(behind, offset)));
  const at = (x: number, y: number): XY => plus(tip, turned({ x, y }, angle));
  if (kind === 'arrow') {
    const length = 12 * unit;
    const [upperArm, lowerArm] = [at(-length, -length / 3), at(-length, length / 3)];
    return { arrowPoint: tip, upperArm, lowerArm, midPoint: midpoint(upperArm, lowerArm) };
  }
  if (kind === 'screen') {
    return { midPoint: tip, lowerPoint: at(0, 10 * unit), upperPoint: at(0, -10 * unit) };
  }
  return undefined;
}

/** Returns the outline of an end cap: a triangle or a bar. */
export function capOutline(cap: CapPoints | undefined): XY[] {
  const points = cap
    ? [cap.arrowPoint, cap.upperArm, cap.lowerArm, cap.lowerPoint, cap.upperPoint]
    : [];
  return points.filter((point) => !!point);
}
