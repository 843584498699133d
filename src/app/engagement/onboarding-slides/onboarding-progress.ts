import type { UserAttribute } from '../../account/user-attributes.service';

/** The user's attribute that holds how far they came: the position of a slide, or "end". */
export const PROGRESS = 'KvOnboardingSlideProgress';

export type StoredProgress = Pick<UserAttribute, 'value'>;

/** Two slides follow those of the sport: what others say, and where to start. */
export const FIXED_SLIDES = 2;

/** The slides exist for these sports only, by their codes. */
const TOP_SPORTS = new Set([
  1001, 1002, 1009, 1010, 1011, 1012, 1008, 1096, 1013, 2128, 3762, 3849, 1613, 4020,
]);

export const hasSlides = (sportCodeId: number | undefined): boolean =>
  TOP_SPORTS.has(Number(sportCodeId));
