import { firstCurve } from '../board/lines';
import { arcLength } from '../board/points';
import type { DrawingTool } from './drawing-tool';

/** How far up the curve of a mere tap goes. */
const RISE = 100;

export const curvedLine: DrawingTool = {
  serves: ({ classCat, id }) => classCat === 'line' && !id.includes('straight'),
  settings: ['strokeWidth', 'endCap', 'lineKind'],
  begin({ shapes, look, press }) {
    let end = press;
    const live = shapes.finishCurvedLine(look, firstCurve(press, end));
    const draw = () => shapes.finishCurvedLine(look, firstCurve(press, end), live);
    return {
      live,
      move(to) {
        end = to;
        draw();
      },
      finish() {
        // Near the upper edge it goes down instead.
        if (arcLength(press, end) === 0) end = { x: press.x, y: Math.abs(press.y - RISE) };
        return draw();
      },
    };
  },
};
