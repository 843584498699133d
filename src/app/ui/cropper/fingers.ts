import { measureFingers } from '../two-fingers';

export interface FingerMoves {
  drag(dx: number, dy: number): void;
  /** Zooms by the factor `growth` around a point, measured from the element's middle. */
  zoom(growth: number, at: { x: number; y: number }): void;
}

/** Follows drags by finger or mouse, pinches and the wheel. Returns a function that ends this. */
export function followFingers(element: HTMLElement, moves: FingerMoves): () => void {
  const fingers = new Map<number, PointerEvent>();
  const listeners = new AbortController();
  const { signal } = listeners;

  const fromMiddle = (x: number, y: number) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    return { x: x - left - width / 2, y: y - top - height / 2 };
  };

  element.addEventListener(
    'pointerdown',
    (event) => {
      element.setPointerCapture(event.pointerId);
      if (fingers.size < 2) fingers.set(event.pointerId, event);
    },
    { signal },
  );
  element.addEventListener(
    'pointermove',
    (event) => {
      // The release of a mouse can be missed, as in a context menu.
      if (!event.buttons) fingers.delete(event.pointerId);
      if (!fingers.has(event.pointerId)) return;
      const before = measureFingers(fingers.values());
      fingers.set(event.pointerId, event);
      const after = measureFingers(fingers.values());
      moves.drag(after.x - before.x, after.y - before.y);
      if (fingers.size === 2 && before.distance > 0) {
        moves.zoom(after.distance / before.distance, fromMiddle(after.x, after.y));
      }
    },
    { signal },
  );
  for (const end of ['pointerup', 'pointercancel'] as const) {
    element.addEventListener(end, (event) => fingers.delete(event.pointerId), { signal });
  }
  element.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      moves.zoom(Math.exp(-event.deltaY / 500), fromMiddle(event.clientX, event.clientY));
    },
    { signal, passive: false },
  );
  return () => listeners.abort();
}
