import type { FrameSections } from './frame/sections';

/*
 * What the frame opens and reads of the sections: a button or menu entry appears with the entry
 * that it needs. Each section adds its own here.
 */
export const frameSections: FrameSections = {
  pages: {},
  services: {
    clipboard: () => import('./planner/clipboard.service').then((m) => m.ClipboardService),
    drills: () => import('./drills/drills.service').then((m) => m.DrillsService),
  },
};
