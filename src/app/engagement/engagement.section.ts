import type { Section } from '../section';

export const engagementSection: Section = {
  pages: {
    feedback: () =>
      import('./feedback/feedback-modal.component').then((m) => m.FeedbackModalComponent),
  },
  services: { levelUp: () => import('./level-up.service').then((m) => m.LevelUpService) },
};
