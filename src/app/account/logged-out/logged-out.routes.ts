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
    ],
  },
];
