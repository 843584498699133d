import type { Section } from '../section';

export const communitySection: Section = {
  tabRoutes: [
    {
      path: 'community',
      loadChildren: () => import('./community.routes').then((m) => m.communityRoutes),
    },
  ],
  viewer: {
    openers: { fromCommunity: () => import('./community.service').then((m) => m.CommunityService) },
  },
};
