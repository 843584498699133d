import { animateScroll } from '../ui/animate-scroll';

/**
 * Rows that were never shown have an estimated height, so measure the distance again at the end.
 */
const LOOKS = 3;

/** Scrolls until the row is `above` px below the top of the area. */
export function scrollToRow(
  area: HTMLElement,
  row: Element,
  ms: number,
  above = 0,
  looks = LOOKS,
): void {
  const distance = row.getBoundingClientRect().top - area.getBoundingClientRect().top - above;
  const most = area.scrollHeight - area.clientHeight;
  const to = Math.max(0, Math.min(most, area.scrollTop + distance));
  if (!looks || Math.abs(to - area.scrollTop) < 2) return;
  animateScroll(area, 'scrollTop', to, ms, () => scrollToRow(area, row, 150, above, looks - 1));
}

/**
 * Calls `notify` whenever the element becomes visible again, after another page or tab. Returns a
 * function that stops this.
 */
export function whenShownAgain(element: HTMLElement, notify: () => void): () => void {
  let isShown = true;
  const sizes = new ResizeObserver(([{ contentRect }]) => {
    const wasShown = isShown;
    isShown = contentRect.width > 0;
    if (isShown && !wasShown) notify();
  });
  sizes.observe(element);
  return () => sizes.disconnect();
}
