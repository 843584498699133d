import type { Section } from '../section';

export const foldersSection: Section = {
  tab: { name: 'folders', label: 'sideMenu.folders', icon: 'fas-cabinet-filing', isAside: true },
  tabRoutes: [
    {
      path: 'folders',
      loadChildren: () => import('./folders.routes').then((m) => m.foldersRoutes),
    },
  ],
  services: { folders: () => import('./folders.service').then((m) => m.FoldersService) },
};
