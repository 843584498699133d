import type { Section } from '../section';

export const plannerSection: Section = {
  pages: {
    clipboard: () => import('./clipboard/clipboard.component').then((m) => m.ClipboardComponent),
  },
  services: {
    clipboard: () => import('./clipboard.service').then((m) => m.ClipboardService),
    recentPlans: () => import('./recent-plans.service').then((m) => m.RecentPlansService),
  },
};
