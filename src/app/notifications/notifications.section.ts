import type { Section } from '../section';

export const notificationsSection: Section = {
  pages: {
    notifications: () => import('./notifications.component').then((m) => m.NotificationsComponent),
  },
  services: {
    notifications: () => import('./notifications.service').then((m) => m.NotificationsService),
  },
};
