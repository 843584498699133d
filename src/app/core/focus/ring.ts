/** Width of the ring around a focused element; px. */
const RING_WIDTH = 5;

/** Whether the user moves through the page with the keyboard at the moment. */
export const movesByKeys = (): boolean => 'keys' in document.documentElement.dataset;

/**
 * Tells the stylesheet whether the user works with the keyboard, and which focus rings would be cut
 * off.
 */
export function followKeys(): void {
  const { dataset } = document.documentElement;
  const listen = { capture: true, passive: true };
  const follow = ({ key }: KeyboardEvent) => {
    // Letters don't count, because touch users type them, too.
    if (/^(Tab|Arrow)/.test(key)) dataset['keys'] = '';
  };
  document.addEventListener('keydown', follow, listen);
  document.addEventListener('pointerdown', () => delete dataset['keys'], listen);
  document.addEventListener('focusin', ({ target }) => {
    if (!movesByKeys() || !(target instanceof HTMLElement)) return;
    if (isCutOff(target)) target.dataset['ring'] = 'inside';
    else delete target.dataset['ring'];
  });
}

/** Whether part of the ring around the element would be hidden. */
function isCutOff(element: Element): boolean {
  const ring = element.getBoundingClientRect();
  const cuts = ({ top, left, right, bottom }: Pick<DOMRect, 'top' | 'left' | 'right' | 'bottom'>) =>
    ring.top - RING_WIDTH < top ||
    ring.left - RING_WIDTH < left ||
    ring.right + RING_WIDTH > right ||
    ring.bottom + RING_WIDTH > bottom;
  if (cuts({ top: 0, left: 0, right: innerWidth, bottom: innerHeight })) return true;
  for (let container = element.parentElement; container; container = container.parentElement) {
    const { contentVisibility, overflow } = getComputedStyle(container);
    const isCutting = overflow !== 'visible' || contentVisibility === 'auto';
    if (isCutting && cuts(container.getBoundingClientRect())) return true;
  }
  return false;
}
