import type { UserAttribute } from '../../account/user-attributes.service';

/** Name of the user attribute that stores the position of a slide, or "end". */
export const PROGRESS = 'KvOnboardingSlideProgress';

export type StoredProgress = Pick<UserAttribute, 'value'>;

/** The number of slides after those of the sport: "What people say" and "Where to start". */
export const FIXED_SLIDES = 2;

/** Codes of the sports that have onboarding slides. */
const TOP_SPORTS = new Set([
  1001, 1002, 1009, 1010, 1011, 1012, 1008, 1096, 1013, 2128, 3762, 3849, 1613, 4020,
]);

export const hasSlides = (sportCodeId: number | undefined): boolean =>
  TOP_SPORTS.has(Number(sportCodeId));
