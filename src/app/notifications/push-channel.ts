import type { HomeSegment } from './home-segment.service';

/** Where a notification leads, and what changes on the way. */
export interface PushTarget {
  route: string;
  /** The folder name of the sport that becomes current. */
  sportFolder?: string;
  segment?: HomeSegment;
}

const after = (text: string, mark: string) => text.slice(text.lastIndexOf(mark) + mark.length);

/** Reads the channel of a notification; absent when it leads nowhere. */
export function pushTarget(channel: string | undefined): PushTarget | undefined {
  if (!channel || channel.includes('noti')) return undefined;
  if (channel.includes('public/')) {
    return { route: 'app/community', sportFolder: after(channel, '/') };
  }
  if (channel.includes('activity')) {
    const sportFolder = channel.includes('activity/') ? after(channel, 'activity/') : undefined;
    return { route: 'app/home', sportFolder, segment: 'activity' };
  }
  if (channel.includes('myTeam')) return { route: 'app/home', segment: 'myTeam' };
  if (channel.startsWith('drills/') || channel.includes('sessionPlans/')) {
    return { route: `/app/${channel}` };
  }
  if (channel.startsWith('#chats/open/'))
    return { route: `/app/chats/open/${after(channel, '/')}` };
  return { route: channel };
}

/** The fields of a notification, which each delivery service wraps in its own way. */
export function pushPayload(data: unknown): { ch?: string; ct?: string } {
  const wrapped = data as { aps?: object; gcm?: object } | null | undefined;
  return wrapped?.aps ?? wrapped?.gcm ?? wrapped ?? {};
}
