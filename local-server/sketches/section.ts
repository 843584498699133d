import type { ServerSection } from '../section.ts';
import { sketchActions } from './actions.ts';
import { uploadActions, uploadMethods } from './uploads.ts';

export const sketchesSection: ServerSection = {
  actions: { ...sketchActions, ...uploadActions },
  live: uploadMethods,
};
