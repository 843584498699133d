import type { Routes } from '@angular/router';
import { PlansComponent } from './library/plans.component';

/** One page shows every address of the library, and stays when they change. */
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
