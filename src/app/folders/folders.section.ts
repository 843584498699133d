import type { Section } from '../section';

const service = () => import('./folders.service').then((m) => m.FoldersService);

export const foldersSection: Section = {
  tab: { name: 'folders', label: 'sideMenu.folders', icon: 'fas-cabinet-filing', isAside: true },
  tabRoutes: [
    {
      path: 'folders',
      loadChildren: () => import('./folders.routes').then((m) => m.foldersRoutes),
    },
  ],
  services: { folders: service },
  viewer: {
    openers: { fromFolders: service },
  },
};
