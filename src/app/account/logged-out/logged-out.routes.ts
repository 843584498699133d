/*
 * Maps the addresses of the signed-out area to its pages, all shown inside one frame component
 * whose outlet swaps the children. The welcome and login pages are imported along with this table,
 * while the three password pages are fetched when first opened.
 */
import type { Routes } from '@angular/router';
import { LoggedOutComponent } from './logged-out.component';
import { LoginComponent } from './login/login.component';
import { MainWelcomeComponent } from './main-welcome/main-welcome.component';

/** The signed-out pages, mounted below both "welcome" and "logged-out". */
export const loggedOutRoutes: Routes = [
  {
    path: '',
    component: LoggedOutComponent,
    children: [
      { path: '', pathMatch: 'full', component: MainWelcomeComponent },
      { path: 'login', component: LoginComponent },
      {
        path: 'forgot',
        loadComponent: () => import('./forgot/forgot.component').then((m) => m.ForgotComponent),
      },
      {
        path: 'forgot-success',
        loadComponent: () =>
          import('./forgot-success/forgot-success.component').then((m) => m.ForgotSuccessComponent),
      },
      {
        path: 'reset',
        loadComponent: () =>
          import('./reset-password/reset-password.component').then((m) => m.ResetPasswordComponent),
      },
    ],
  },
];
