import type { SessionPracticeBean } from './session-plan';

/** The box of a diagram on the page: its width follows the plan's scale, its height the picture. */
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
