import { ElementRef, inject } from '@angular/core';

type Overlay = HTMLIonModalElement | HTMLIonPopoverElement;

/**
 * Closes the dialog or popover that a component stands in. A late answer for one that the user has
 * closed meanwhile closes nothing else.
 */
export function injectClose<Result = void>(): (result?: Result) => Promise<void> {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  return async (result) => {
    await host.closest<Overlay>('ion-modal, ion-popover')?.dismiss(result);
  };
}
