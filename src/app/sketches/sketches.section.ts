import type { Section } from '../section';

const page = () => import('./sketch-page/sketch.component').then((m) => m.SketchComponent);

export const sketchesSection: Section = {
  viewer: {
    slides: { SKETCH: page, COMMUNITY_DRILL: page },
    uploads: () => import('./nexter.service').then((m) => m.NexterService),
  },
};
