/*
 * Describes the home section to the rest of the app: its tab, its routes, its newsfeed service and
 * one kind of viewer slide. The same page serves the tab routes and a route of its own, and
 * `authGuard` is added only to the latter.
 */
import type { Type } from '@angular/core';
import type { Route } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import type { ReadsAhead, Section } from '../section';
import { NewsfeedService } from './newsfeed.service';

const homeAt = (path: string): Route => ({
  path,
  loadComponent: () => import('./shell/home.component').then((m) => m.HomeComponent),
  data: { ahead: NewsfeedService satisfies Type<ReadsAhead> },
});

export const homeSection: Section = {
  tab: { name: 'home', label: 'tabs.home', icon: 'fas-home' },
  tabRoutes: [homeAt('home'), homeAt('home/:segment')],
  routes: [{ ...homeAt('home'), canActivate: [authGuard] }],
  services: { newsfeed: async () => NewsfeedService },
  viewer: {
    slides: {
      SOW: () => import('./sessions/session-item.component').then((m) => m.SessionItemComponent),
    },
  },
};
