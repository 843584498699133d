import { targetInAddress, type Target } from './notification-target';

/** Returns where the channel of a push notification leads, if anywhere. */
export function pushTarget(channel: string | undefined): (Target & { route: string }) | undefined {
  if (!channel || channel.includes('noti')) return undefined;
  const target = targetInAddress(channel);
  if (target) return { ...target, route: `app/${target.route}` };
  if (channel.startsWith('drills/') || channel.includes('sessionPlans/')) {
    return { route: `/app/${channel}` };
  }
  if (channel.startsWith('#chats/open/'))
    return { route: `/app/chats/open/${channel.split('/').pop()}` };
  return { route: channel };
}

/** Returns the fields of a push notification, which each delivery service wraps in its own way. */
export function pushPayload(data: unknown): { ch?: string; ct?: string } {
  const wrapped = data as { aps?: object; gcm?: object } | null | undefined;
  return wrapped?.aps ?? wrapped?.gcm ?? wrapped ?? {};
}
