/** The scale at which a page of this width first shows in a window; phones and tablets start at its own size. */
export function startingScale(pageWidth: number, windowWidth: number): number {
  if (windowWidth <= 768) return 1;
  return Math.min(1358, Math.ceil(windowWidth * 0.9)) / (pageWidth + 200);
}
