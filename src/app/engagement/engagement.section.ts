/*
 * Declares the section's route, page, service and viewer slide, each behind a function with a
 * dynamic import, so that its code is loaded only when that function is called.
 */
import type { Section } from '../section';

export const engagementSection: Section = {
  routes: [
    {
      path: 'corvane',
      loadComponent: () => import('./corvane/corvane.component').then((m) => m.CorvaneComponent),
    },
  ],
  pages: {
    feedback: () =>
      import('./feedback/feedback-modal.component').then((m) => m.FeedbackModalComponent),
  },
  services: { levelUp: () => import('./level-up.service').then((m) => m.LevelUpService) },
  viewer: {
    slides: {
      Advert: () => import('./corvane/advert-card.component').then((m) => m.AdvertCardComponent),
    },
  },
};
