import type { Section } from '../section';

export const searchSection: Section = {
  pages: {
    search: () => import('./panel/search-modal.component').then((m) => m.SearchModalComponent),
  },
  services: {
    search: () => import('./search.service').then((m) => m.SearchService),
    recentSearches: () => import('./recent-search.service').then((m) => m.RecentSearchService),
  },
};
