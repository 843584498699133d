/*
 * Draws a curve between the press and the pointer. Each move recomputes it from both ends and
 * hands `live` back to the shape service; a tap gets a default end instead.
 */
import { firstCurve } from '../board/lines';
import { type DrawingTool, endOfTap } from './drawing-tool';

/** Height of the curve drawn by a mere tap, in canvas units. */
const RISE = 100;

export const curvedLine: DrawingTool = {
  serves: ({ classCat, id }) => classCat === 'line' && !id.includes('straight'),
  settings: ['strokeWidth', 'endCap', 'lineKind'],
  begin({ canvas, shapes, look, press }) {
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
        if (canvas.isTap(press, end)) {
          // The curve rises from y 300 to 200, but from y 60 it goes down to 160, because -40
          // would leave the sheet.
          end = { x: press.x, y: endOfTap(press.y, -RISE, canvas.sheetSize.height) };
        }
        return draw();
      },
    };
  },
};
