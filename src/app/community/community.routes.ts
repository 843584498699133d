import type { Routes } from '@angular/router';
import { CommunityMainComponent } from './community-main.component';

/** One page shows every address of the section, and stays when they change. */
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
