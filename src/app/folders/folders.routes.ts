import type { Routes } from '@angular/router';
import { FoldersMainComponent } from './folders-main/folders-main.component';

/** One page shows every address of the section, and keeps the folders that lie under the open one. */
export const foldersRoutes: Routes = [
  {
    path: '',
    component: FoldersMainComponent,
    children: [
      // Only gives links to shared folders an address of their own.
      { path: ':folderId/shared', children: [] },
      { path: ':folderId/:mediaId', children: [] },
      { path: ':folderId', children: [] },
    ],
  },
];
