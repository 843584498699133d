import type { Route } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import type { Section } from '../section';

const page = () => import('./search-main.component').then((m) => m.SearchMainComponent);

/** A single component handles all searches and is reused when the term changes. */
const search: Route = {
  path: 'search',
  loadComponent: page,
  children: [{ path: ':searchTerm', children: [] }],
};

export const searchSection: Section = {
  tab: { name: 'search', label: 'tabs.search', icon: 'far-search', isAside: true },
  tabRoutes: [search],
  routes: [{ ...search, canActivate: [authGuard] }],
  pages: {
    search: () => {
      // Preload the results page, because a user who opens the search form will need it.
      page().catch(() => undefined);
      return import('./panel/search-modal.component').then((m) => m.SearchModalComponent);
    },
  },
  services: {
    search: () => import('./search.service').then((m) => m.SearchService),
    recentSearches: () => import('./recent-search.service').then((m) => m.RecentSearchService),
  },
};
