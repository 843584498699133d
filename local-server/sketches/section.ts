import type { ServerSection } from '../section.ts';
import { sketchActions } from './actions.ts';
import { prebuiltSketchFiles, sketchPageActions } from './page-actions.ts';
import { uploadActions, uploadMethods } from './uploads.ts';

export const sketchesSection: ServerSection = {
  actions: { ...sketchActions, ...sketchPageActions, ...uploadActions },
  live: uploadMethods,
  prebuilt: prebuiltSketchFiles,
};
