import type { Routes } from '@angular/router';
import { DrillsMainComponent } from './section/drills-main.component';

/**
 * One component handles all addresses of the section. It stays alive when the address changes, and
 * so keeps scroll positions and typed text.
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
