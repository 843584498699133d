import type { Route, Routes, UrlMatcher } from '@angular/router';
import { authGuard } from './auth.guard';
import { AppLoadingSkeletonComponent } from './start/app-loading-skeleton.component';
import { NotFoundComponent } from './start/not-found.component';

/*
 * Each section brings its own routes and loads on first use:
 *   { path: 'plans', loadChildren: () => import('./plans/plans.routes').then((m) => m.plansRoutes) }
 * Until it exists, its addresses show `waiting`.
 */
const waiting = (path: string, section: string): Route => ({
  path,
  children: [
    {
      path: '**',
      loadComponent: () =>
        import('./frame/section-placeholder/section-placeholder.component').then(
          (m) => m.SectionPlaceholderComponent,
        ),
      data: { section },
    },
  ],
});

/** One mount for several first words: moving between them keeps the page around the section. */
function startsWith(...words: string[]): UrlMatcher {
  return ([first]) => (words.includes(first?.path) ? { consumed: [first] } : null);
}

const drills = (path: string): Route => ({
  path,
  loadChildren: () => import('./drills/drills.routes').then((m) => m.drillsRoutes),
});

/** The sections inside the tab frame; the first word of the path names the tab. */
const tabRoutes: Routes = [
  waiting('home', 'Home'),
  drills('drills'),
  waiting('plans', 'Plans'),
  waiting('favourites', 'Favourites'),
  waiting('community', 'Community'),
  {
    path: 'folders',
    loadChildren: () => import('./folders/folders.routes').then((m) => m.foldersRoutes),
  },
  waiting('helpCenter', 'The help centre'),
  waiting('answers', 'Answers'),
  waiting('answers/:sportName', 'Answers'),
  waiting('search', 'Search'),
  waiting(':sportName/sessionPlans/:sessionFileName', 'Plans'),
  waiting('', 'Home'),
];

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'app/home' },
  { path: 'skeleton', component: AppLoadingSkeletonComponent },
  {
    path: 'app',
    loadComponent: () => import('./frame/tabs/tabs.page').then((m) => m.TabsPage),
    canActivate: [authGuard],
    children: tabRoutes,
  },
  waiting('corvane', 'Corvane'),
  { ...waiting('home', 'Home'), canActivate: [authGuard] },
  { ...drills('drill'), canActivate: [authGuard] },
  { ...waiting('answer', 'Answers'), canActivate: [authGuard] },
  { ...waiting('search', 'Search'), canActivate: [authGuard] },
  { ...waiting('settings', 'Settings'), canActivate: [authGuard] },
  waiting('not-logged-in', 'This page'),
  waiting('dev/home', 'This page'),
  {
    path: 'oldWelcome',
    loadComponent: () =>
      import('./account/logged-out/welcome/welcome.component').then((m) => m.WelcomeComponent),
  },
  {
    matcher: startsWith('welcome', 'logged-out'),
    loadChildren: () =>
      import('./account/logged-out/logged-out.routes').then((m) => m.loggedOutRoutes),
  },
  {
    path: 'register-options',
    loadComponent: () =>
      import('./account/register/register-options/register-options.component').then(
        (m) => m.RegisterOptionsComponent,
      ),
  },
  {
    path: 'register',
    loadComponent: () =>
      import('./account/register/register-page/register-page.component').then(
        (m) => m.RegisterPageComponent,
      ),
  },
  waiting('printPdf', 'Printing'),
  waiting('sessionOverview', 'Printing'),
  waiting('published', 'Published plans'),
  { path: '**', component: NotFoundComponent },
];
