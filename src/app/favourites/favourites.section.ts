import type { Section } from '../section';

export const favouritesSection: Section = {
  tab: { name: 'favourites', label: 'sideMenu.favourites', icon: 'fas-thumbs-up', isAside: true },
  tabRoutes: [
    {
      path: 'favourites',
      loadComponent: () =>
        import('./favourites-main.component').then((m) => m.FavouritesMainComponent),
    },
  ],
};
