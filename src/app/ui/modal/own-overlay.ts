import { DestroyRef, effect, ElementRef, inject } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { openDialogs } from '../../core/toolkit/layers';

type Overlay = HTMLIonModalElement | HTMLIonPopoverElement;

/**
 * Closes the dialog or menu that a component stands in, and tells whether it has closed: its reader may
 * want to stay. A late answer for one that the user has closed meanwhile closes nothing else.
 */
export function injectClose<Result = void>(): (result?: Result) => Promise<boolean> {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  return async (result) =>
    !!(await host.closest<Overlay>('ion-modal, ion-popover')?.dismiss(result));
}

const LOSSES = {
  saved: ['What you have changed is not saved yet.', 'Close Without Saving?'],
  sent: ['What you have written is not sent yet.', 'Close Without Sending?'],
} as const;

/**
 * Whichever way the dialog is closed: while that costs words, their writer is asked first. One that
 * closes with a result has taken them.
 */
export function askBeforeLoss(isWriting: () => boolean, aim: keyof typeof LOSSES = 'saved'): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const alerts = inject(AlertService);
  const [text, question] = LOSSES[aim];
  const ask = () => alerts.confirm(text, question, 'Close', 'Go back');
  effect((onCleanup) => {
    const dialog = host.closest<HTMLIonModalElement>('ion-modal');
    if (!dialog) return;
    const { canDismiss } = dialog;
    // Judged as it closes: the last letter may have been typed just before.
    dialog.canDismiss = async (result, role) => {
      if (result === undefined && isWriting()) return ask();
      return typeof canDismiss === 'function' ? canDismiss(result, role) : !!canDismiss;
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
