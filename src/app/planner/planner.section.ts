import type { Section } from '../section';

export const plannerSection: Section = {
  pages: {
    recentPlans: () =>
      import('./recent/recent-plans.component').then((m) => m.RecentPlansComponent),
    planEditor: () => import('./editor/planner.component').then((m) => m.PlannerComponent),
    phonePlan: () =>
      import('./phone-viewer/session-mob.component').then((m) => m.SessionMobComponent),
  },
  services: {
    planner: () => import('./planner-util.service').then((m) => m.PlannerUtilService),
    recentPlans: () => import('./recent-plans.service').then((m) => m.RecentPlansService),
    schools: () => import('./schools.service').then((m) => m.SchoolsService),
  },
  item: {
    addTargets: { plan: () => import('./plan-target').then((m) => m.PlanTarget) },
  },
};
