import type { NamedSport } from '../core/sports/sport-definitions.service';
import type { InteractionNotification } from '../item/notification/interaction-notification';
import type { HomeSegment } from './home-segment.service';

/** Where a tap on a notification leads. The app first switches to the sport named here. */
export interface Target extends NamedSport {
  /** A route below "/app/", or a web address. */
  route?: string;
  /** Whether the route opens on top of the current page, so that the user can go back to it. */
  forward?: boolean;
  segment?: HomeSegment;
  /** Whether to open the follower's profile. */
  profile?: boolean;
  sketch?: boolean;
  /** Id of a saved plan. */
  plan?: number;
  /** Whether the item was deleted after the notification was sent. */
  isDeleted?: boolean;
}

/** For each kind of item that users can delete: the field with its record. */
const RECORDS: Record<string, keyof InteractionNotification> = {
  SessionEntity: 'session',
  SessionEntityPop: 'session',
  CustomPractice: 'chalkBoard',
  CustomPracticeRating: 'chalkBoard',
  Thread: 'question',
  ForumMessage: 'answer',
};

interface Context {
  userAccountId: number | undefined;
  folderOf(sportCodeId: number): string;
}

const withoutRoot = (address: string) => address.replace(/^\/?drills\//, '');

/** Makes the question scroll to the answer that the notification is about. */
const atMessage = (route: string, message: { forumMessageId?: number } | undefined) =>
  message?.forumMessageId ? `${route}?message=${message.forumMessageId}` : route;

export function targetOf(not: InteractionNotification, context: Context): Target {
  const { contentType, answer, practice, question, session } = not;
  const did = not.interactionType.name;
  if (contentType === 'Following') return { profile: true };
  if (did === 'fake' && contentType !== 'Practice') return {};
  // A reply to a question may come with the question alone.
  if (contentType in RECORDS && !not[RECORDS[contentType]] && !question) return { isDeleted: true };
  if (session && /^SessionEntity(Pop)?$/.test(contentType))
    return planTarget(not, session, context);
  if (contentType === 'SessionFolder' && did === 'shared') {
    return { route: `folders/${not.sessionFolder?.sessionFolderId}/shared` };
  }
  if (contentType === 'RoleLink') {
    return /^(accepted|added)$/.test(did) ? { route: 'home', segment: 'myTeam' } : {};
  }
  if (contentType === 'ForumMessage' && answer && /^(accepted|commented)$/.test(did)) {
    const route = atMessage(`answers/open/${answer.threadId}`, answer);
    return did === 'commented' ? { route, sportName: answer.sportName } : { route };
  }
  if (/^CustomPractice/.test(contentType) && /^(addedFavourite|rated|commented)$/.test(did)) {
    return { sketch: true };
  }
  if (question && (did === 'responded' || contentType === 'Thread')) {
    const { messages, pageName, sportName } = question;
    const by = not.interactionUsers?.[0]?.userAccount.userAccountId;
    const latest = messages?.filter(({ creatorId }) => creatorId === by).at(-1);
    return { route: atMessage(withoutRoot(pageName), latest), forward: true, sportName };
  }
  if (practice && /^Practice(Rating)?$/.test(contentType)) {
    return { route: did === 'commented' ? `${practice.pageHref}?comments=1` : practice.pageHref };
  }
  if (contentType === 'PushCampaign' && did === 'pushed') return campaignTarget(not, context);
  return {};
}

function planTarget(
  { interactionType }: InteractionNotification,
  session: NonNullable<InteractionNotification['session']>,
  { userAccountId }: Context,
): Target {
  const { publishedSessionUrl, sessionEntityId, sportCodeId } = session;
  const isPublic = !!publishedSessionUrl && /^(commented|rated)$/.test(interactionType.name);
  const plan = Number(sessionEntityId);
  if (!isPublic) return { plan };
  const route = `plans/${withoutRoot(publishedSessionUrl)}`;
  const isForeign = interactionType.name === 'commented' && session.authorId !== userAccountId;
  return { route, sportCodeId, ...(isForeign && { plan }) };
}

function campaignTarget({ pushCampaign }: InteractionNotification, { folderOf }: Context): Target {
  const { href = '', sportCodeId = -1 } = pushCampaign ?? {};
  const target = targetInAddress(href) ?? { route: href || undefined };
  return sportCodeId > 0 ? { ...target, sportFolder: folderOf(sportCodeId) } : target;
}

/** Returns the page for a keyword in the address of a campaign or push notification. */
export function targetInAddress(address: string): (Target & { route: string }) | undefined {
  const [, page, rest] = /(?:^|\/)(public|activity|myTeam)(?:\/(.*))?$/.exec(address) ?? [];
  if (page === 'public') return { route: 'community', sportFolder: rest?.split('/').pop() };
  if (page === 'activity') return { route: 'home', segment: page, sportFolder: rest };
  return page ? { route: 'home', segment: 'myTeam' } : undefined;
}
