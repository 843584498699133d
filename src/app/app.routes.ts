import { inject } from '@angular/core';
import { Router, type Routes } from '@angular/router';
import { authGuard } from './account/auth.guard';
import { afterNextPaint } from './core/timing';
import { sectionRoutes, tabRoutes } from './sections';
import { AppLoadingSkeletonComponent } from './start/app-loading-skeleton.component';
import { NotFoundComponent } from './start/not-found.component';

/** Lets the browser show the press on a button before the next page is built. */
async function pressShown(): Promise<boolean> {
  const router = inject(Router);
  const isByPress = router.navigated && router.currentNavigation()?.trigger === 'imperative';
  if (isByPress) await afterNextPaint();
  return true;
}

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
    canMatch: [pressShown],
    canActivate: [authGuard],
    children: insideFrame,
  },
  ...sectionRoutes,
  { path: '**', component: NotFoundComponent },
];
