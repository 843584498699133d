import type { SessionPracticeBean } from './session-plan';

/**
 * Returns a diagram's size on the page: the plan's scale sets the width, the picture's shape the
 * height.
 */
export function diagramSize(
  entry: SessionPracticeBean,
  movieScale: number,
): { width: number; height: number } {
  const scale = movieScale / 100;
  const width = scale * 300;
  const picture = entry.practiceVariant?.practice ?? entry.customPractice;
  const known = picture && picture.width > 0 && picture.height > 0;
  return { width, height: known ? (picture.height * width) / picture.width : scale * 200 };
}
