import type { Route } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import type { Section } from '../section';

const homeAt = (path: string): Route => ({
  path,
  loadComponent: () => import('./shell/home.component').then((m) => m.HomeComponent),
});

export const homeSection: Section = {
  tabRoutes: [homeAt('home'), homeAt('home/:segment')],
  routes: [{ ...homeAt('home'), canActivate: [authGuard] }],
  services: { newsfeed: () => import('./newsfeed.service').then((m) => m.NewsfeedService) },
  viewer: {
    slides: {
      SOW: () => import('./sessions/session-item.component').then((m) => m.SessionItemComponent),
    },
  },
};
