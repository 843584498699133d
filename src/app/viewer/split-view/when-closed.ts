import { effect, type Signal, untracked } from '@angular/core';

/** Calls `work` each time `isOpen` changes from true to false. */
export function whenClosed({ isOpen }: { isOpen: Signal<boolean> }, work: () => void): void {
  let wasOpen = false;
  effect(() => {
    const isClosed = wasOpen && !isOpen();
    wasOpen = isOpen();
    if (isClosed) untracked(work);
  });
}
