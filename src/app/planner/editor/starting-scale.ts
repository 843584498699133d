/** Returns the scale at which a page of this width opens; 1 on phones and tablets. */
export function startingScale(pageWidth: number, windowWidth: number): number {
  if (windowWidth <= 768) return 1;
  return Math.min(1358, Math.ceil(windowWidth * 0.9)) / (pageWidth + 200);
}
