import { measureFingers } from '../../ui/two-fingers';

/** Called while two fingers move on the sheet. */
export interface PinchMoves {
  /**
   * Called when the press of the first finger must be cancelled: a second finger or a pen touches,
   * or the phone takes the finger away, as for a call.
   */
  begin(): void;
  scroll(dx: number, dy: number): void;
  zoom(growth: number, about: { clientX: number; clientY: number }): void;
}

/**
 * Listens for pinches with two fingers, and for the wheel with Ctrl, which touchpads send for a
 * pinch. Other listeners get neither the events of a pinch, nor those of a hand that rests on the
 * sheet while a pen draws. Returns a function that stops listening.
 */
export function followPinches(view: HTMLElement, moves: PinchMoves): () => void {
  const fingers = new Map<number, PointerEvent>();
  /** Touches of a hand that holds a pen, by id. */
  const resting = new Set<number>();
  let pen: number | undefined;
  const listeners = new AbortController();
  const options = { signal: listeners.signal, capture: true };
  let isPinching = false;

  view.addEventListener(
    'pointerdown',
    (event) => {
      if (event.pointerType === 'pen') {
        pen = event.pointerId;
        if (!fingers.size) return;
        moves.begin();
        for (const id of fingers.keys()) resting.add(id);
        fingers.clear();
        isPinching = false;
      }
      if (event.pointerType !== 'touch') return;
      if (pen !== undefined) {
        resting.add(event.pointerId);
        event.stopPropagation();
        return;
      }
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
      if (resting.has(event.pointerId)) event.stopPropagation();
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
      (event) => {
        const { pointerId } = event;
        const isDrawing = pointerId === pen || (fingers.has(pointerId) && !isPinching);
        if (isDrawing && event.type === 'pointercancel') moves.begin();
        if (pointerId === pen) pen = undefined;
        if (resting.delete(pointerId)) event.stopPropagation();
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
