import type { Routes } from '@angular/router';
import { CommunityMainComponent } from './community-main.component';

/** All addresses of the section lead to one page, which stays open when the address changes. */
export const communityRoutes: Routes = [
  {
    path: '',
    component: CommunityMainComponent,
    children: [
      { path: ':sportName/:publishId', children: [] },
      { path: ':sportName', children: [] },
    ],
  },
];
