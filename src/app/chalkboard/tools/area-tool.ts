import { type Area, spanArea } from '../board/areas';
import { type DrawingTool, type ToolContext, endOfTap } from './drawing-tool';

/** Side length of the area drawn by a mere tap, in canvas units. */
const SIDE = 80;

/** Creates a tool that draws an area from corner to corner. */
export function areaTool(id: string, create: (context: ToolContext) => Area): DrawingTool {
  return {
    serves: (tool) => tool.id === id,
    settings: ['strokeWidth', 'opacity'],
    begin(context) {
      const { canvas, press } = context;
      const live = create(context);
      let end = press;
      return {
        live,
        move(to) {
          end = to;
          spanArea(live, press, end);
        },
        finish() {
          if (canvas.isTap(press, end)) {
            const { width, height } = canvas.sheetSize;
            const [x, y] = [endOfTap(press.x, SIDE, width), endOfTap(press.y, SIDE, height)];
            spanArea(live, press, { x, y });
          }
          return live;
        },
      };
    },
  };
}
