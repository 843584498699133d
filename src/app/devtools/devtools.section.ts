/*
 * Defines the routes of two developer pages, each loaded through a dynamic import when the router
 * needs it.
 */
import type { Section } from '../section';

export const devtoolsSection: Section = {
  routes: [
    {
      path: 'not-logged-in',
      loadComponent: () =>
        import('./not-logged-in/not-logged-in.page').then((m) => m.NotLoggedInPage),
    },
    {
      path: 'dev/home',
      loadComponent: () => import('./old-home/home.page').then((m) => m.HomePage),
    },
  ],
};
