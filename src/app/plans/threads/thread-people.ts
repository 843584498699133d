import type { Person } from '../../core/records/person';
import type { SharedItem } from '../shared-comments.service';

/** The people in a conversation, as shown on its bubble and in its header. */
export interface ThreadPeople {
  /** The other person, if there are only two. */
  imageUser?: Person;
  /** Everybody except the user, in the server's order. */
  others: Person[];
  /** At most two letters. */
  initials: string;
  /** Number of heads on the bubble of a group; otherwise 0. */
  heads: 0 | 3 | 4;
}

/** Returns the people in a conversation. `userRoleId` identifies the user. */
export function peopleOf(item: SharedItem, userRoleId: number): ThreadPeople {
  const { comments } = item;
  const commenters = (item.commenters ?? []).filter((one) => one?.userAccount);
  const others = commenters
    .filter(({ roleId }) => roleId !== userRoleId)
    .map(({ userAccount }) => userAccount);
  const last = others.at(-1);
  if (commenters.length === 2) {
    return { imageUser: last, others, initials: initialsOf(last), heads: 0 };
  }
  const latest = comments.at(-1)?.creatorId;
  const author = commenters.find(({ roleId }) => roleId === latest && roleId !== userRoleId);
  const initials = initialsOf(author?.userAccount ?? last);
  const heads = commenters.length > 3 ? 4 : commenters.length === 3 ? 3 : 0;
  return { others, initials, heads };
}

function initialsOf(person: Person | undefined): string {
  const names = person?.fullName?.trim().split(/\s+/) ?? [];
  const ends = names.length > 1 ? [names[0], names[names.length - 1]] : names;
  return ends.map(([first = '']) => first.toUpperCase()).join('');
}
