import type { Routes } from '@angular/router';
import { authGuard } from './auth.guard';
import { SectionPlaceholderComponent } from './frame/section-placeholder/section-placeholder.component';

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'app/home' },
  { path: 'app/:section', canActivate: [authGuard], component: SectionPlaceholderComponent },
];
