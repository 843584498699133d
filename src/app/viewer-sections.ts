import type { ViewerSections } from './viewer/sections';

/*
 * Each section adds the slide that shows its items in the content viewer, and the service that
 * follows the viewer when it was opened from there. Kinds without a slide show title and picture.
 */
export const viewerSections: ViewerSections = {
  slides: {
    DRILL: () => import('./drills/drill-page/drills.component').then((m) => m.DrillsComponent),
  },
  uploads: () => import('./sketches/nexter.service').then((m) => m.NexterService),
  openers: {
    fromFolders: () => import('./folders/folders.service').then((m) => m.FoldersService),
    parentFolder: () => import('./drills/drills.service').then((m) => m.DrillsService),
  },
};
