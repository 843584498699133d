import { DestroyRef, effect, ElementRef, inject } from '@angular/core';
import { openDialogs } from '../../core/toolkit/layers';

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

/**
 * A tap beside the dialog closes it only while that costs no words. Who presses the Escape key or steps
 * back means it.
 */
export function holdWhile(isWriting: () => boolean): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  effect(() => {
    const backdropDismiss = !isWriting();
    const dialog = host.closest<Overlay>('ion-modal');
    if (dialog) Object.assign(dialog, { backdropDismiss });
  });
  closeByKey(() => isWriting() && void host.closest<Overlay>('ion-modal')?.dismiss());
}

/** A dialog that a tap beside it leaves open still closes by the Escape key and by a step back. */
export function closeByKey(close: () => unknown): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'Escape' && openDialogs()[0]?.contains(host)) close();
  };
  document.addEventListener('keydown', press);
  inject(DestroyRef).onDestroy(() => document.removeEventListener('keydown', press));
}
