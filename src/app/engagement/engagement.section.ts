import type { Section } from '../section';

export const engagementSection: Section = {
  services: { levelUp: () => import('./level-up.service').then((m) => m.LevelUpService) },
};
