import type { Routes } from '@angular/router';
import { authGuard } from './account/auth.guard';
import { AppLoadingSkeletonComponent } from './start/app-loading-skeleton.component';
import { sectionRoutes, tabRoutes } from './sections';
import { NotFoundComponent } from './start/not-found.component';

const insideFrame: Routes = [
  ...tabRoutes,
  { path: '', pathMatch: 'full', redirectTo: 'home' },
  { path: '**', component: NotFoundComponent },
];

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'app/home' },
  { path: 'skeleton', component: AppLoadingSkeletonComponent },
  {
    path: 'app',
    loadComponent: () => import('./frame/tabs/tabs.page').then((m) => m.TabsPage),
    canActivate: [authGuard],
    children: insideFrame,
  },
  ...sectionRoutes,
  { path: '**', component: NotFoundComponent },
];
