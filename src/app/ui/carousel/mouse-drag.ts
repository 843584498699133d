import { swallowClick } from '../swallow-click';

/** A mouse that moves less than this (px) has clicked. */
const MEANT = 5;

export interface DragHandlers {
  started(): void;
  ended(): void;
}

/** Lets the mouse drag a scrolling row, as fingers can. Returns a function that ends this. */
export function followMouse(row: HTMLElement, { started, ended }: DragHandlers): () => void {
  const stop = new AbortController();
  const { signal } = stop;
  let from: { x: number; scrolled: number; dragging: boolean } | undefined;

  const finish = (): void => {
    const dragged = from?.dragging;
    from = undefined;
    if (!dragged) return;
    swallowClick(row);
    ended();
  };
  row.addEventListener(
    'pointerdown',
    ({ button, clientX, pointerType }) => {
      if (pointerType !== 'mouse' || button) return;
      from = { x: clientX, scrolled: row.scrollLeft, dragging: false };
    },
    { signal },
  );
  row.addEventListener(
    'pointermove',
    ({ buttons, clientX, pointerId }) => {
      if (!from) return;
      // The release was missed, as in a context menu.
      if (!buttons) return finish();
      const dx = clientX - from.x;
      if (!from.dragging) {
        if (Math.abs(dx) < MEANT) return;
        from.dragging = true;
        row.setPointerCapture(pointerId);
        started();
      }
      row.scrollLeft = from.scrolled - dx;
    },
    { signal },
  );
  row.addEventListener('pointerup', finish, { signal });
  row.addEventListener('pointercancel', finish, { signal });
  // Otherwise the browser would drag links and pictures out of the page.
  row.addEventListener('dragstart', (event) => event.preventDefault(), { signal });
  return () => stop.abort();
}
