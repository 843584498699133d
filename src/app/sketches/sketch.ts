import type { UserDetails } from '../account/user-details';
import { asksForPupil } from '../account/user-record';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { DescribedSketch } from '../item/description/described-item';

/** A user-made item with the fields that its page needs. */
export type Sketch = DescribedSketch & {
  sportDetail?: { sportName?: string };
  /** The canvas of a drawing; null if it has none. */
  template?: unknown;
  /** Id and picture of a film that a search has found. */
  kvVidId?: string;
  thumb?: string;
  owner?: boolean;
  waitingForTranscode?: boolean;
};

/**
 * Returns whether the signed-in user made the item. The pupils of a class share its account, but not
 * their items.
 */
export function isOwnSketch({ authorId, userProfileId }: Sketch, user: UserDetails): boolean {
  const { userAccountId } = user.user ?? {};
  if (!(Number(authorId) > 0) || Number(authorId) !== Number(userAccountId)) return false;
  const pupil = user.userProfile?.userProfileId;
  return pupil ? Number(userProfileId ?? pupil) === pupil : !asksForPupil(user);
}

/** Returns whether the item is stored on the server, which gives every item an id. */
export function isStored(sketch: Partial<CustomPracticeBean> | undefined): boolean {
  return Number(sketch?.customPracticeId) > 0;
}
