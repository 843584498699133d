import { measureFingers } from '../../ui/two-fingers';

/** What two fingers do to the view. */
export interface PinchMoves {
  /** A second finger came down: the first one meant no press. */
  begin(): void;
  scroll(dx: number, dy: number): void;
  zoom(growth: number, about: { clientX: number; clientY: number }): void;
}

/**
 * Follows two fingers on the sheet, and the wheel with Ctrl, which is how a touchpad pinches. While
 * they move, nobody else hears of them. Gives the way to stop.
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
