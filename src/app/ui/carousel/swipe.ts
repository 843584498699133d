import { swallowClick } from '../swallow-click';

/** Called when a finger or pressed mouse moves sideways; distances in px, speeds in px/ms. */
export interface SwipeHandlers {
  canStart(target: Element): boolean;
  moved(dx: number): void;
  /** Both values are 0 if something else took over the swipe. */
  ended(dx: number, velocity: number): void;
}

/** Distance in px after which a pointer's direction is clear. Fingers and pens also slide in taps. */
const DECIDED = { mouse: 5, other: 10 };
/** A pointer that rests this long (ms) counts as standing still. */
const REST = 80;

interface Pointer {
  id: number;
  x: number;
  y: number;
  swiping: boolean;
  lastX: number;
  lastTime: number;
  velocity: number;
}

/**
 * Follows sideways swipes on an element whose style leaves only vertical panning to the browser.
 * Uses plain listeners, so that a moving finger redraws no view.
 */
export function followSwipes(element: HTMLElement, handlers: SwipeHandlers): () => void {
  let pointer: Pointer | undefined;
  const stop = new AbortController();
  const { signal } = stop;

  const end = (dx: number, velocity: number): void => {
    const { swiping } = pointer ?? {};
    pointer = undefined;
    if (swiping) handlers.ended(dx, velocity);
  };
  const lose = (): void => end(0, 0);

  const down = (event: PointerEvent): void => {
    const target = event.target as Element;
    if (!event.isPrimary || event.button !== 0 || !handlers.canStart(target)) return;
    // In a page that the user has zoomed into, fingers move the page.
    if ((window.visualViewport?.scale ?? 1) > 1) return;
    if (event.pointerType === 'mouse' && isOnWords(event)) return;
    const { clientX: x, clientY: y, pointerId: id, timeStamp } = event;
    pointer = { id, x, y, swiping: false, lastX: x, lastTime: timeStamp, velocity: 0 };
  };

  const move = (event: PointerEvent): void => {
    if (event.pointerId !== pointer?.id) return;
    // The mouse was released outside the element or in a context menu.
    if (event.type === 'pointermove' && !event.buttons) return lose();
    const dx = event.clientX - pointer.x;
    const dy = event.clientY - pointer.y;
    if (!pointer.swiping) {
      const decided = event.pointerType === 'mouse' ? DECIDED.mouse : DECIDED.other;
      if (Math.hypot(dx, dy) < decided) return;
      if (Math.abs(dy) > Math.abs(dx)) {
        pointer = undefined;
        return;
      }
      pointer.swiping = true;
      // The element under the finger may be removed during the swipe.
      element.setPointerCapture(pointer.id);
    }
    const elapsed = event.timeStamp - pointer.lastTime;
    if (elapsed > 0) {
      const latest = (event.clientX - pointer.lastX) / elapsed;
      pointer.velocity = elapsed > REST ? latest : 0.6 * latest + 0.4 * pointer.velocity;
      pointer.lastX = event.clientX;
      pointer.lastTime = event.timeStamp;
    }
    handlers.moved(dx);
  };

  const up = (event: PointerEvent): void => {
    if (event.pointerId !== pointer?.id) return;
    // While the page is busy, a quick finger may be lifted before any of its moves is reported.
    if (!pointer.swiping) move(event);
    if (!pointer) return;
    const { x, velocity, lastTime, swiping } = pointer;
    if (swiping) swallowClick(element);
    end(event.clientX - x, event.timeStamp - lastTime > REST ? 0 : velocity);
  };

  element.addEventListener('pointerdown', down, { signal });
  element.addEventListener('pointermove', move, { signal });
  element.addEventListener('pointerup', up, { signal });
  element.addEventListener('pointercancel', lose, { signal });
  // Otherwise a mouse would drag pictures and links away, or select text.
  element.addEventListener('dragstart', (event) => pointer && event.preventDefault(), { signal });
  // A gesture of Ionic, such as the swipe back from the edge, takes over.
  document.addEventListener('ionGestureCaptured', lose, { signal });
  return () => stop.abort();
}

/** Whether the pointer is over a text that the user can select. */
function isOnWords({ target, clientX: x, clientY: y }: PointerEvent): boolean {
  const element = target as Element;
  if (element.closest('a, button') || getComputedStyle(element).userSelect === 'none') return false;
  const range = document.createRange();
  return [...element.childNodes].some((node) => {
    if (node.nodeType !== Node.TEXT_NODE) return false;
    range.selectNode(node);
    return [...range.getClientRects()].some(
      ({ left, right, top, bottom }) => x >= left && x <= right && y >= top && y <= bottom,
    );
  });
}

/**
 * Returns whether a released swipe goes to the next slide (1), to the previous one (-1) or back to
 * the same (0). `dx` is how far the finger moved; `from` is how far the slide is from its place,
 * which differs if the finger caught it while it moved. Quick flicks count only with `shortSwipes`,
 * slow drags from half the slide's width.
 */
export function landing(
  dx: number,
  from: number,
  velocity: number,
  width: number,
  shortSwipes: boolean,
): -1 | 0 | 1 {
  const flicked = shortSwipes && Math.abs(velocity) > 0.25;
  // A flick back cancels the drag.
  if (flicked) return velocity * dx <= 0 ? 0 : dx < 0 ? 1 : -1;
  if (Math.abs(from) < width / 2) return 0;
  return from < 0 ? 1 : -1;
}
