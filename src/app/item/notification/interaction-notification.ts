import type { Person } from '../../core/records/person';
import type { PicturedItem } from '../../core/thumbnail.service';
import type { PicturedPlan } from '../../ui/plan-picture';
import type { PicturedSketch } from '../../ui/sketch-picture';

/** What other users did with the user's content, or a message to the user. Times are epoch ms. */
export interface InteractionNotification {
  interactionNotificationId: number;
  interactionType: { name: string };
  contentType: string;
  /** Empty or null while unread. */
  viewedMillis?: string | number | null;
  lastInteractionMillis?: string | number;
  interactionUsers?: { userAccount: ActingUser }[];
  /** The user who is being followed. */
  userAccount?: ActingUser;
  session?: PicturedPlan & {
    sessionEntityId: number;
    sportCodeId: number;
    authorId?: number;
    pricingTier?: number;
    publishedSessionUrl?: string;
    title?: string;
    userRating?: { rating?: number };
  };
  sessionFolder?: { sessionFolderId: number; folderName: string };
  roleLink?: { confirmed: boolean };
  answer?: {
    threadId: number;
    forumMessageId?: number;
    creatorId?: number;
    sportName?: string;
    thread?: { sportName?: string };
  };
  question?: {
    title: string;
    sportName?: string;
    pageName: string;
    question?: { forumMessageId: number };
    messages?: { forumMessageId: number; creatorId?: number }[];
  };
  practice?: PicturedItem & {
    pageHref: string;
    sportName?: string;
    title?: string;
    practiceTitle?: string;
    userRating?: { rating?: number };
  };
  chalkBoard?: PicturedSketch & {
    authorId?: number;
    customType?: string;
    hasYouTubeVideo?: boolean;
    title?: string;
    description?: string;
    sportDetail?: { sportName?: string };
    userRating?: { rating?: number };
  };
  pushCampaign?: {
    /** May hold the marker "|!firstName!|". */
    message: string;
    messageReplaced?: string;
    href?: string;
    sportCodeId?: number;
    tracking?: string;
  };
  conversationTitle?: string;
  contactLabel?: { name: string; displayTeam: boolean };
  directMessage?: { icon?: string; message: string };
  unallocatedUsers?: unknown;
}

export type ActingUser = Person & { firstName?: string };

export const isUnread = ({
  viewedMillis,
}: Pick<InteractionNotification, 'viewedMillis'>): boolean =>
  viewedMillis === '' || viewedMillis == null;

/**
 * Returns the notifications that can be shown, or undefined if the reply is no record. The server may
 * leave an empty list out.
 */
export function notificationsIn(
  reply: { notifications?: InteractionNotification[] } | null | undefined,
): InteractionNotification[] | undefined {
  if (!reply || Array.isArray(reply)) return undefined;
  return (reply.notifications ?? [])
    .filter((one) => one?.interactionType?.name)
    .map((one) => ({
      ...one,
      interactionUsers: one.interactionUsers?.filter((user) => user?.userAccount),
    }));
}

/**
 * Reply to the regular request for unread notifications. It also carries announcements to all
 * users.
 */
export interface UnviewedReply {
  notifications?: InteractionNotification[];
  restartWarning?: string | null;
  /** How long the site will be down; empty for about a minute. */
  majorRestart?: string;
  lockOutUsers?: string[];
  lockOutIPs?: string[];
}
