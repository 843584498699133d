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
 * scrolls. Resolves to true if the item was dropped, and to false if the drag was cancelled.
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
  handle.setPointerCapture(press.pointerId);
  item.classList.add('theDragged');
  item.style.transition = '';

  const step = () => {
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
      resolve(isDropped);
    };
    const frame = () => {
      if (signal.aborted) return;
      step();
      requestAnimationFrame(frame);
    };
    handle.addEventListener('pointermove', (event) => ({ clientX, clientY } = event), { signal });
    handle.addEventListener('pointerup', () => end(true), { signal });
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
