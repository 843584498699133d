import { TAP } from '../../../ui/moving/move-handle.directive';

/** How far an item has been dragged, in px on the unscaled page. */
export interface Step {
  x: number;
  y: number;
  /** Distance from the handle's top to the pointer. */
  pointerY: number;
}

/**
 * Dragging within this distance of the scroll area's edge (px) scrolls the page, by `SPEED` px per
 * frame.
 */
const EDGE = 56;
const SPEED = 14;

/**
 * Moves an item with the pointer that pressed its handle, once per frame, even while the page
 * scrolls. Resolves to true if the item was dropped, and to false if the drag was cancelled or the
 * handle was only tapped.
 */
export function followPointer(
  press: PointerEvent,
  item: HTMLElement,
  scale: number,
  isFree: boolean,
  follow: (step: Step) => void,
): Promise<boolean> {
  const handle = press.currentTarget as HTMLElement;
  const scroller = item.closest<HTMLElement>('.scroller');
  const pointerY = (press.clientY - handle.getBoundingClientRect().top) / scale;
  const edges = scroller?.getBoundingClientRect();
  // Measured before dragging, because the dragged item could make the page longer and longer.
  const lowest = scroller ? scroller.scrollHeight - scroller.clientHeight : 0;
  const scrolled = { x: scroller?.scrollLeft ?? 0, y: scroller?.scrollTop ?? 0 };
  let { clientX, clientY } = press;
  let hasBegun = false;
  handle.setPointerCapture(press.pointerId);
  const isTap = () => Math.hypot(clientX - press.clientX, clientY - press.clientY) < TAP;

  const step = () => {
    if (!hasBegun) {
      if (isTap()) return;
      hasBegun = true;
      item.classList.add('theDragged');
      item.style.transition = '';
    }
    if (scroller && edges) {
      scroller.scrollTop = Math.min(lowest, scroller.scrollTop + scrollSpeed(clientY, edges));
    }
    const x = clientX - press.clientX + (scroller?.scrollLeft ?? 0) - scrolled.x;
    const y = clientY - press.clientY + (scroller?.scrollTop ?? 0) - scrolled.y;
    const way = { x: isFree ? x / scale : 0, y: y / scale, pointerY };
    item.style.transform = `translate(${way.x}px, ${way.y}px)`;
    follow(way);
  };
  return new Promise((resolve) => {
    const over = new AbortController();
    const { signal } = over;
    const end = (isDropped: boolean) => {
      if (isDropped) step();
      over.abort();
      // A drag that ends where it began opens the handle's buttons, so it must not move the item too.
      resolve(isDropped && !isTap());
    };
    const frame = () => {
      if (signal.aborted) return;
      step();
      requestAnimationFrame(frame);
    };
    const note = (event: PointerEvent) => ({ clientX, clientY } = event);
    // Without buttons, the release of the mouse was missed, as in a context menu.
    const move = (event: PointerEvent) => (event.buttons ? note(event) : end(false));
    handle.addEventListener('pointermove', move, { signal });
    handle.addEventListener('pointerup', (event) => (note(event), end(true)), { signal });
    handle.addEventListener('pointercancel', () => end(false), { signal });
    handle.addEventListener('lostpointercapture', () => end(false), { signal });
    const callOff = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      event.stopPropagation();
      end(false);
    };
    addEventListener('keydown', callOff, { signal, capture: true });
    requestAnimationFrame(frame);
  });
}

function scrollSpeed(y: number, { top, bottom }: DOMRect): number {
  if (y < top + EDGE) return -SPEED;
  return y > bottom - EDGE ? SPEED : 0;
}
