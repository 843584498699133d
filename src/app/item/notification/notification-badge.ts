/*
 * Maps a notification's content type and action to an icon and an optional accent. The order of
 * the checks matters, because the first match returns and later checks are by action alone.
 */
import type { IconName } from '../../ui/icon/icon-name';
import type { InteractionNotification } from './interaction-notification';

export interface Badge {
  icon?: IconName;
  accent?: 'sketch' | 'answer';
}

/** Returns the small icon on the acting user's portrait that shows what they did. */
export function badgeOf(not: InteractionNotification): Badge | undefined {
  const { contentType } = not;
  const did = not.interactionType.name;
  // Drills and sketches end here whatever the action, so a comment on a drill gets no badge
  // although the check for comments below would match it.
  if (contentType === 'Practice' || contentType === 'CustomPractice') {
    const accent = contentType === 'CustomPractice' ? ('sketch' as const) : undefined;
    if (did === 'addedFavourite') return { icon: 'fas-thumbs-up', accent };
    if (did === 'rated') return { icon: 'fas-star', accent };
    return undefined;
  }
  if (contentType === 'Conversation') return { icon: 'fas-comment-exclamation' };
  if (did === 'shared' || did === 'fake') {
    return { icon: contentType === 'SessionFolder' ? 'fas-folder' : 'fas-share' };
  }
  if (did === 'following') return { icon: 'fas-user-plus', accent: 'sketch' };
  if (contentType === 'RoleLink' && /^(added|accepted)$/.test(did)) return { icon: 'fas-users' };
  if (contentType === 'ForumMessage' && did === 'accepted') return { icon: 'fas-thumbs-up' };
  if (/^(commented|responded|posted|replied)$/.test(did)) {
    return { icon: 'fas-comments', accent: contentType === 'Thread' ? 'answer' : undefined };
  }
  // Reached by ratings of other content, such as a plan.
  return did === 'rated' ? { icon: 'fas-star' } : undefined;
}
