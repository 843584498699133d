import type { Section } from '../section';

export const foldersSection: Section = {
  tabRoutes: [
    {
      path: 'folders',
      loadChildren: () => import('./folders.routes').then((m) => m.foldersRoutes),
    },
  ],
  viewer: {
    openers: { fromFolders: () => import('./folders.service').then((m) => m.FoldersService) },
  },
};
