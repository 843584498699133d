import type { Route } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import type { Section } from '../section';

const search: Route = {
  path: 'search',
  children: ['', ':searchTerm'].map((path) => ({
    path,
    loadComponent: () => import('./search-main.component').then((m) => m.SearchMainComponent),
  })),
};

const service = () => import('./search.service').then((m) => m.SearchService);

export const searchSection: Section = {
  tabRoutes: [search],
  routes: [{ ...search, canActivate: [authGuard] }],
  pages: {
    search: () => import('./panel/search-modal.component').then((m) => m.SearchModalComponent),
  },
  services: {
    search: service,
    recentSearches: () => import('./recent-search.service').then((m) => m.RecentSearchService),
  },
  viewer: { openers: { fromSearch: service } },
};
