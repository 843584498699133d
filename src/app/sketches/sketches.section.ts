import type { Section } from '../section';

export const sketchesSection: Section = {
  viewer: { uploads: () => import('./nexter.service').then((m) => m.NexterService) },
};
