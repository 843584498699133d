import { swallowClick } from '../swallow-click';

/** What happens to a finger or pressed mouse that moves sideways; distances in px, speeds in px/ms. */
export interface SwipeHandlers {
  canStart(target: Element): boolean;
  moved(dx: number): void;
  /** Also after a swipe that something else took over: then both are 0. */
  ended(dx: number, velocity: number): void;
}

/** How far a pointer moves before its direction is known. */
const DECIDED = 5;
/** After such a rest, in ms, the pointer counts as standing still. */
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
 * Listens past the framework, so that a moving finger redraws no view.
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
    const { clientX: x, clientY: y, pointerId: id, timeStamp } = event;
    pointer = { id, x, y, swiping: false, lastX: x, lastTime: timeStamp, velocity: 0 };
  };

  const move = (event: PointerEvent): void => {
    if (event.pointerId !== pointer?.id) return;
    const dx = event.clientX - pointer.x;
    const dy = event.clientY - pointer.y;
    if (!pointer.swiping) {
      if (Math.hypot(dx, dy) < DECIDED) return;
      if (Math.abs(dy) > Math.abs(dx)) {
        pointer = undefined;
        return;
      }
      pointer.swiping = true;
      // What lies under the finger may go away meanwhile.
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
    // While the page is busy, a quick finger may have left before any of its moves arrives.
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
  // A mouse would drag pictures and links away, or mark text.
  element.addEventListener('dragstart', (event) => pointer && event.preventDefault(), { signal });
  // The toolkit's own gestures, such as the swipe back from the edge, take the finger over.
  document.addEventListener('ionGestureCaptured', lose, { signal });
  return () => stop.abort();
}

/**
 * Where a released slide goes: a slide on (1) or back (-1), or home again (0). `dx` is how far the
 * finger drew it, `from` how far it is from its place: more than that if the finger caught it on its
 * way. Quick flicks turn the slide where `shortSwipes` are taken, slow drags from half its width.
 */
export function landing(
  dx: number,
  from: number,
  velocity: number,
  width: number,
  shortSwipes: boolean,
): -1 | 0 | 1 {
  const flicked = shortSwipes && Math.abs(velocity) > 0.25;
  // A flick against the drag calls the slide back.
  if (flicked) return velocity * dx <= 0 ? 0 : dx < 0 ? 1 : -1;
  if (Math.abs(from) < width / 2) return 0;
  return from < 0 ? 1 : -1;
}
