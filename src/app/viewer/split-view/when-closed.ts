import { effect, type Signal, untracked } from '@angular/core';

/** Calls back each time that what was open beside a list has been closed. */
export function whenClosed({ isOpen }: { isOpen: Signal<boolean> }, work: () => void): void {
  let wasOpen = false;
  effect(() => {
    const isClosed = wasOpen && !isOpen();
    wasOpen = isOpen();
    if (isClosed) untracked(work);
  });
}
