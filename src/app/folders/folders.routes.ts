import type { Routes } from '@angular/router';
import { FoldersMainComponent } from './folders-main/folders-main.component';

/** All addresses of the section show the same page, which keeps the parent folders open. */
export const foldersRoutes: Routes = [
  {
    path: '',
    component: FoldersMainComponent,
    children: [
      // Lets links to shared folders have an address of their own.
      { path: ':folderId/shared', children: [] },
      { path: ':folderId/:mediaId', children: [] },
      { path: ':folderId', children: [] },
    ],
  },
];
