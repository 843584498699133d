import type { Routes } from '@angular/router';
import { FoldersMainComponent } from './folders-main/folders-main.component';

/** All addresses of the section show the same page, which keeps the parent folders open. */
export const foldersRoutes: Routes = [
  {
    path: '',
    component: FoldersMainComponent,
    children: [
      // The address in links to shared folders. It shows the same as the one without "shared".
      { path: ':folderId/shared', children: [] },
      { path: ':folderId/:mediaId', children: [] },
      { path: ':folderId', children: [] },
    ],
  },
];
