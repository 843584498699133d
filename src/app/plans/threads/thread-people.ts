import type { Person } from '../../core/records/person';
import type { SharedItem } from '../shared-comments.service';

/** Who takes part in a conversation, as its bubble and its head show it. */
export interface ThreadPeople {
  /** The one other person, where there are two. */
  imageUser?: Person;
  /** Everybody but the reader, in the server's order. */
  others: Person[];
  /** At most two letters. */
  initials: string;
  /** Heads drawn on the bubble of a group; 0 for any other. */
  heads: 0 | 3 | 4;
}

/** The reader is known by their role. */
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
