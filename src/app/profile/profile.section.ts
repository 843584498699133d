import { authGuard } from '../account/auth.guard';
import type { Section } from '../section';

const ownProfile = () => import('./settings.component').then((m) => m.SettingsComponent);

export const profileSection: Section = {
  routes: [
    {
      path: 'settings',
      canActivate: [authGuard],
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
