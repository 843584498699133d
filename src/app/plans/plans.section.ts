/*
 * Declares what the plans library adds to the app: a tab, its routes and its entries in the
 * content viewer. Code is imported only when a route or viewer entry asks for it.
 */
import type { Section } from '../section';

export const plansSection: Section = {
  tab: { name: 'plans', label: 'tabs.plans', icon: 'fas-plans', needs: 'coach' },
  tabRoutes: [
    { path: 'plans', loadChildren: () => import('./plans.routes').then((m) => m.plansRoutes) },
    // The address of a plan in shared links and in the content viewer.
    {
      path: ':sportFolder/sessionPlans/:sessionFileName',
      redirectTo: 'plans/:sportFolder/sessionPlans/:sessionFileName',
    },
  ],
  routes: [
    {
      path: 'published',
      children: ['', ':publishedId'].map((path) => ({
        path,
        // Both addresses, with and without an id, load the same component.
        loadComponent: () =>
          import('./published/published.component').then((m) => m.PublishedComponent),
      })),
    },
  ],
  viewer: {
    slides: {
      SESSION: () =>
        import('./summary/session-summary.component').then((m) => m.SessionSummaryComponent),
    },
    openers: { inPlans: () => import('./plans.service').then((m) => m.PlansService) },
  },
};
