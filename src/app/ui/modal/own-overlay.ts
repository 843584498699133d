import { DestroyRef, effect, ElementRef, inject } from '@angular/core';
import { AlertService } from '../../core/alert.service';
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

/** Whichever way the dialog is closed: while that costs words, their writer is asked first. */
export function askBeforeLoss(isWriting: () => boolean): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const alerts = inject(AlertService);
  const ask = () =>
    alerts.confirm(
      'What you have changed is not saved yet.',
      'Close Without Saving?',
      'Close',
      'Go back',
    );
  effect((onCleanup) => {
    const dialog = host.closest<HTMLIonModalElement>('ion-modal');
    if (!dialog) return;
    const { canDismiss } = dialog;
    // Judged as it closes: the last letter may have been typed just before.
    dialog.canDismiss = async (...why) => {
      if (isWriting()) return ask();
      return typeof canDismiss === 'function' ? canDismiss(...why) : !!canDismiss;
    };
    onCleanup(() => (dialog.canDismiss = canDismiss));
  });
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
