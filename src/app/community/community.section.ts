/*
 * Registers the community tab and its route, whose code is loaded only when the address is first
 * visited.
 */
import type { Section } from '../section';

export const communitySection: Section = {
  tab: {
    name: 'community',
    label: 'tabs.community',
    icon: 'fas-users',
    quietIcon: 'fad-users',
    needs: 'coach',
  },
  tabRoutes: [
    {
      path: 'community',
      loadChildren: () => import('./community.routes').then((m) => m.communityRoutes),
    },
  ],
};
