import type { ServerSection } from '../section.ts';
import { notificationActions } from './notifications.ts';
import { pushActions } from './push.ts';

export const notificationsSection: ServerSection = {
  actions: { ...notificationActions, ...pushActions },
};
