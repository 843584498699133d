/*
 * Draws a path that starts at the press and is formed further with each move. A tap gets no
 * default length here.
 */
import type { DrawingTool } from './drawing-tool';

export const freehand: DrawingTool = {
  serves: ({ classCat }) => classCat === 'freeHand',
  settings: ['strokeWidth'],
  begin({ shapes, look, press }) {
    const live = shapes.createPath(look, press);
    return {
      live,
      move: (to) => shapes.formPath(live, to),
      finish: () => shapes.finishPath(live),
    };
  },
};
