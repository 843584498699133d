/*
 * Draws a line from the press to the pointer, passing `live` back on each move; a tap gets a
 * horizontal line instead.
 */
import { type DrawingTool, endOfTap } from './drawing-tool';

/** Length of the line drawn by a mere tap, in canvas units. */
const LENGTH = 100;

export const straightLine: DrawingTool = {
  serves: ({ classCat, id }) => classCat === 'line' && id.includes('straight'),
  settings: ['strokeWidth', 'endCap', 'lineKind'],
  begin({ canvas, shapes, look, press }) {
    let end = press;
    const live = shapes.finishLine(look, press, end);
    const draw = () => shapes.finishLine(look, press, end, live);
    return {
      live,
      move(to) {
        end = to;
        draw();
      },
      finish() {
        if (canvas.isTap(press, end)) {
          // On a sheet 480 wide, a tap at x 200 ends at 300, but one at 420 ends at 320, since 520
          // is outside.
          end = { x: endOfTap(press.x, LENGTH, canvas.sheetSize.width), y: press.y };
        }
        return draw();
      },
    };
  },
};
