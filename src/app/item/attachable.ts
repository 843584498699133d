import type { UserDetails } from '../account/user-details';
import { isOwn } from '../account/user-record';

/** What a drill, user-made item or plan says about its readers. Drills are always public. */
interface Item {
  authorId?: number;
  userProfileId?: number;
  privateContent?: boolean;
  /** Only plans have this id. */
  sessionEntityId?: number;
  openToPublic?: boolean;
  publishedSessionUrl?: string;
}

/**
 * Whether the user can attach an item to a question or answer. The forum's readers see what the
 * author of a message has attached only if it is public or the author's own.
 */
export function canAttach(item: Item, signedIn: UserDetails): boolean {
  const isPublic = item.sessionEntityId
    ? item.openToPublic || item.publishedSessionUrl
    : !item.privateContent;
  return !!isPublic || isOwn(item, signedIn);
}
