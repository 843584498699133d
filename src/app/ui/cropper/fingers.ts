export interface FingerMoves {
  drag(dx: number, dy: number): void;
  /** By which factor, and about which point, seen from the element's middle. */
  zoom(growth: number, at: { x: number; y: number }): void;
}

/** Follows a finger or the mouse, two fingers that pinch, and the wheel; gives the way to stop. */
export function followFingers(element: HTMLElement, moves: FingerMoves): () => void {
  const fingers = new Map<number, { x: number; y: number }>();
  const listeners = new AbortController();
  const { signal } = listeners;

  const fromMiddle = (x: number, y: number) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    return { x: x - left - width / 2, y: y - top - height / 2 };
  };
  const middle = () => {
    const all = [...fingers.values()];
    const x = all.reduce((sum, finger) => sum + finger.x, 0) / all.length;
    const y = all.reduce((sum, finger) => sum + finger.y, 0) / all.length;
    const spread = Math.hypot(all[0].x - (all[1]?.x ?? x), all[0].y - (all[1]?.y ?? y));
    return { x, y, spread };
  };

  element.addEventListener(
    'pointerdown',
    (event) => {
      element.setPointerCapture(event.pointerId);
      if (fingers.size < 2) fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    },
    { signal },
  );
  element.addEventListener(
    'pointermove',
    (event) => {
      if (!fingers.has(event.pointerId)) return;
      const before = middle();
      fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      const after = middle();
      moves.drag(after.x - before.x, after.y - before.y);
      if (fingers.size === 2 && before.spread > 0) {
        moves.zoom(after.spread / before.spread, fromMiddle(after.x, after.y));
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
