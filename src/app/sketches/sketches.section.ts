/*
 * Gives the app functions that load this section's page and services on first call, so importing
 * the section does not pull in their code.
 */
import type { Section } from '../section';

const page = () => import('./sketch-page/sketch.component').then((m) => m.SketchComponent);

export const sketchesSection: Section = {
  services: {
    animator: () => import('./animator/animator.service').then((m) => m.AnimatorService),
    uploads: () => import('./uploads/upload-window.service').then((m) => m.UploadWindowService),
  },
  viewer: {
    slides: { SKETCH: page, COMMUNITY_DRILL: page },
    pendingUploads: () => import('./nexter.service').then((m) => m.NexterService),
  },
};
