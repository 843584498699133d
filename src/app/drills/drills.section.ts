import type { Route } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import type { Section } from '../section';

const drillsAt = (path: string): Route => ({
  path,
  loadChildren: () => import('./drills.routes').then((m) => m.drillsRoutes),
});

const service = () => import('./drills.service').then((m) => m.DrillsService);

export const drillsSection: Section = {
  tab: { name: 'drills', label: 'tabs.drills', icon: 'fas-drills', needs: 'drills' },
  tabRoutes: [drillsAt('drills')],
  routes: [{ ...drillsAt('drill'), canActivate: [authGuard] }],
  services: { drills: service },
  viewer: {
    slides: {
      DRILL: () => import('./drill-page/drills.component').then((m) => m.DrillsComponent),
    },
    openers: { parentFolder: service },
  },
};
