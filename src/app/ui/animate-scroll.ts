/** Scrolls an element to a position within `ms`. Returns a function that stops it. */
export function animateScroll(
  element: HTMLElement,
  property: 'scrollLeft' | 'scrollTop',
  to: number,
  ms: number,
  done?: () => void,
): () => void {
  const from = element[property];
  const began = performance.now();
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  let frame = 0;
  const step = (now: number): void => {
    const share = isStill ? 1 : Math.min(1, Math.max(0, now - began) / ms);
    element[property] = from + (to - from) * (1 - (1 - share) ** 3);
    if (share < 1) frame = requestAnimationFrame(step);
    else done?.();
  };
  frame = requestAnimationFrame(step);
  return () => cancelAnimationFrame(frame);
}
