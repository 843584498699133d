import type { Section } from '../section';

export const chalkboardSection: Section = {
  services: {
    chalkboard: () => import('./chalkboard-utils.service').then((m) => m.ChalkboardUtilsService),
  },
};
