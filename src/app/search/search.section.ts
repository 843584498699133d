import type { Section } from '../section';

export const searchSection: Section = {
  services: {
    search: () => import('./search.service').then((m) => m.SearchService),
    recentSearches: () => import('./recent-search.service').then((m) => m.RecentSearchService),
  },
};
