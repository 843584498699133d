/*
 * Registers the guarded settings route, the pages of this section by name, and the profile as the
 * viewer's slide for users. Components sit behind dynamic imports, so their code loads when first
 * asked for.
 */
import { inject } from '@angular/core';
import { type CanActivateFn, type GuardResult, Router } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import { UserAccountService } from '../account/user-account.service';
import type { Section } from '../section';

/** Keeps pupils out, because a class shares one account and they may not change it. */
const ownAccountGuard: CanActivateFn = async (route, state) => {
  // Both services must be injected before the first await, because the injection context is gone
  // afterwards. authGuard is likewise called while that context still exists.
  const [account, router] = [inject(UserAccountService), inject(Router)];
  const mayEnter = (await authGuard(route, state)) as GuardResult;
  // Only a plain true leads to the check for pupils. A refusal or redirect from authGuard is
  // returned unchanged, so its target is kept.
  const isPupil = mayEnter === true && account.currentUser().user?.isStudentUser;
  return isPupil ? router.createUrlTree(['/app/home']) : mayEnter;
};

/**
 * One loader serves both the page and the viewer slide, so they show the same component.
 */
const ownProfile = () => import('./settings.component').then((m) => m.SettingsComponent);

export const profileSection: Section = {
  routes: [
    {
      path: 'settings',
      canActivate: [ownAccountGuard],
      loadComponent: () =>
        import('./settings-modal-nav.component').then((m) => m.SettingsModalNavComponent),
    },
  ],
  pages: {
    ownProfile,
    accountDesktop: () =>
      import('./settings/menus/edit-modal-nav-desktop.component').then(
        (m) => m.EditModalNavDesktopComponent,
      ),
    accountDetails: () =>
      import('./settings/details/details-modal.component').then((m) => m.DetailsModalComponent),
    accountMobile: () =>
      import('./settings/menus/user-modal.component').then((m) => m.UserModalComponent),
    groupToolsHost: () =>
      import('./group-tools/voucher-tools-nav.component').then((m) => m.VoucherToolsNavComponent),
    groupTools: () =>
      import('./group-tools/voucher-tools.component').then((m) => m.VoucherToolsComponent),
  },
  viewer: { slides: { USER: ownProfile } },
};
