/** The user's attribute that holds how far they came. */
export const PROGRESS = 'KvOnboardingSlideProgress';
