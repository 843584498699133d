import { glide } from '../ui/glide';

/** Rows that were never shown have an estimated height: the way is measured again at its end. */
const LOOKS = 3;

/** Brings the row to `above` px below the top of the area within `ms`. */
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
  glide(area, 'scrollTop', to, ms, () => scrollToRow(area, row, 150, above, looks - 1));
}

/** Tells each time the element can be seen again, after another page or tab; returns what ends it. */
export function whenShownAgain(element: HTMLElement, tell: () => void): () => void {
  let isShown = true;
  const sizes = new ResizeObserver(([{ contentRect }]) => {
    const wasShown = isShown;
    isShown = contentRect.width > 0;
    if (isShown && !wasShown) tell();
  });
  sizes.observe(element);
  return () => sizes.disconnect();
}
