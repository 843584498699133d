import type { Section } from '../section';

export const plannerSection: Section = {
  pages: {
    clipboard: () => import('./clipboard/clipboard.component').then((m) => m.ClipboardComponent),
    recentPlans: () =>
      import('./recent/recent-plans.component').then((m) => m.RecentPlansComponent),
  },
  services: {
    clipboard: () => import('./clipboard.service').then((m) => m.ClipboardService),
    planner: () => import('./planner-util.service').then((m) => m.PlannerUtilService),
    recentPlans: () => import('./recent-plans.service').then((m) => m.RecentPlansService),
    schools: () => import('./schools.service').then((m) => m.SchoolsService),
  },
};
