import type { DrawingTool } from './drawing-tool';

/** Texts are typed in the toolbar, so a press on the sheet draws nothing. */
export const text: DrawingTool = {
  serves: ({ classCat }) => classCat === 'text',
  settings: ['text'],
};
