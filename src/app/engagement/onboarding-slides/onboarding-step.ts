import { FIXED_SLIDES, type StoredProgress } from './onboarding-progress';

export interface OnboardingStep {
  /** From 1 on; the last one is the end. */
  position: number;
  count: number;
  title: string;
}

/** The step at which somebody left; whoever went further in another sport has reached the end. */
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
