import type { DrawingTool } from './drawing-tool';

/** Used while several objects are selected together. */
export const group: DrawingTool = {
  serves: ({ classCat }) => classCat === 'group',
  settings: ['align'],
};
