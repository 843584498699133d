/*
 * Declares the account section: its routes, and the pages that are opened by name. Each component
 * or list of child routes is behind a dynamic import, so its code is loaded only when it is
 * needed.
 */
import type { Route, UrlMatcher } from '@angular/router';
import type { Section } from '../section';

/**
 * Matches several first path segments with one route, so that the page around the section stays
 * when the user moves between them.
 */
function startsWith(...words: string[]): UrlMatcher {
  // Consumes just the first segment and leaves the rest to the child routes: of "welcome/a", "a"
  // remains. An empty address has no first segment, so it doesn't match.
  return ([first]) => (words.includes(first?.path) ? { consumed: [first] } : null);
}

const oldWelcome: Route = {
  path: 'oldWelcome',
  loadComponent: () =>
    import('./logged-out/welcome/welcome.component').then((m) => m.WelcomeComponent),
};

export const accountSection: Section = {
  routes: [
    oldWelcome,
    {
      matcher: startsWith('welcome', 'logged-out'),
      loadChildren: () => import('./logged-out/logged-out.routes').then((m) => m.loggedOutRoutes),
    },
    {
      path: 'register-options',
      loadComponent: () =>
        import('./register/register-options/register-options.component').then(
          (m) => m.RegisterOptionsComponent,
        ),
    },
    {
      path: 'register',
      loadComponent: () =>
        import('./register/register-page/register-page.component').then(
          (m) => m.RegisterPageComponent,
        ),
    },
  ],
  pages: {
    changeSport: () =>
      import('./sports/change-sport.component').then((m) => m.ChangeSportComponent),
    studentProfiles: () =>
      import('./student/student-modal.component').then((m) => m.StudentModalComponent),
  },
};
