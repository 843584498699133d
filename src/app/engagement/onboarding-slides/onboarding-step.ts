import { FIXED_SLIDES, type StoredProgress } from './onboarding-progress';

export interface OnboardingStep {
  /** Starts at 1. */
  position: number;
  count: number;
  title: string;
}

/**
 * Returns the slide for the stored progress. A position from a sport with more slides counts as the
 * last one.
 */
export function onboardingStep(
  progress: StoredProgress | number,
  titles: readonly string[],
): OnboardingStep {
  const count = titles.length + FIXED_SLIDES;
  const value = typeof progress === 'number' ? progress : progress.value;
  const reached = value === 'end' ? count : Number(value) || 1;
  const position = Math.min(Math.max(1, reached), count);
  return { position, count, title: titles[position - 1] ?? 'What people say?' };
}
