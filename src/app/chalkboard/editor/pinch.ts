import { measureFingers } from '../../ui/two-fingers';

/** Called while two fingers move on the sheet. */
export interface PinchMoves {
  /** Called when the second finger touches; the first finger's press must then be cancelled. */
  begin(): void;
  scroll(dx: number, dy: number): void;
  zoom(growth: number, about: { clientX: number; clientY: number }): void;
}

/**
 * Listens for pinches with two fingers, and for the wheel with Ctrl, which touchpads send for a
 * pinch. Other listeners don't get the events of a pinch. Returns a function that stops listening.
 */
export function followPinches(view: HTMLElement, moves: PinchMoves): () => void {
  const fingers = new Map<number, PointerEvent>();
  const listeners = new AbortController();
  const options = { signal: listeners.signal, capture: true };
  let isPinching = false;

  view.addEventListener(
    'pointerdown',
    (event) => {
      if (event.pointerType !== 'touch') return;
      fingers.set(event.pointerId, event);
      if (fingers.size !== 2) return;
      isPinching = true;
      event.stopPropagation();
      moves.begin();
    },
    options,
  );
  window.addEventListener(
    'pointermove',
    (event) => {
      if (!isPinching || !fingers.has(event.pointerId)) return;
      event.stopPropagation();
      if (fingers.size !== 2) return;
      const before = measureFingers(fingers.values());
      fingers.set(event.pointerId, event);
      const after = measureFingers(fingers.values());
      moves.scroll(before.x - after.x, before.y - after.y);
      if (before.distance > 0) {
        const middle = { clientX: after.x, clientY: after.y };
        moves.zoom(after.distance / before.distance, middle);
      }
    },
    options,
  );
  for (const end of ['pointerup', 'pointercancel'] as const) {
    window.addEventListener(
      end,
      ({ pointerId }) => {
        fingers.delete(pointerId);
        if (!fingers.size) isPinching = false;
      },
      options,
    );
  }
  view.addEventListener(
    'wheel',
    (event) => {
      if (!event.ctrlKey) return;
      event.preventDefault();
      moves.zoom(Math.exp(-event.deltaY / 200), event);
    },
    { ...options, passive: false },
  );
  return () => listeners.abort();
}
