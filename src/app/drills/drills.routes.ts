import type { Routes } from '@angular/router';
import { DrillsMainComponent } from './section/drills-main.component';

/**
 * One page shows every address of the section, and stays when they change: what is open, scrolled
 * and typed outlives a look at another tab.
 */
export const drillsRoutes: Routes = [
  {
    path: '',
    component: DrillsMainComponent,
    children: [
      { path: ':sportName/index.jsp', children: [] },
      { path: ':sportName/:catHypenated/:fileName', children: [] },
      { path: ':sportName/:catHypenated', children: [] },
      { path: ':sportName', children: [] },
    ],
  },
];
