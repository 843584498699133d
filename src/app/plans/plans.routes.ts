import type { Routes } from '@angular/router';
import { PlansComponent } from './library/plans.component';

/** All addresses of the library show the same page, which stays when the address changes. */
export const plansRoutes: Routes = [
  {
    path: '',
    component: PlansComponent,
    children: [
      { path: ':sportFolder/sessionPlans/:sessionFileName', children: [] },
      { path: 'sessionPlans/:sessionFileName', children: [] },
    ],
  },
];
