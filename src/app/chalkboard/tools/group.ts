import type { DrawingTool } from './drawing-tool';

/** Several objects selected together. */
export const group: DrawingTool = {
  serves: ({ classCat }) => classCat === 'group',
  settings: ['align'],
};
