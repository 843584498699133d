import type { Section } from '../section';

export const favouritesSection: Section = {
  tabRoutes: [
    {
      path: 'favourites',
      loadComponent: () =>
        import('./favourites-main.component').then((m) => m.FavouritesMainComponent),
    },
  ],
  viewer: {
    openers: {
      fromFavourites: () => import('./favourites.service').then((m) => m.FavouritesService),
    },
  },
};
