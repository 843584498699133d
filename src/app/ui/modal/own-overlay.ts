import { DestroyRef, effect, ElementRef, inject } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { dialogsInUse } from '../../core/ionic/layers';
import { shareRunningCall } from '../../core/share-running-call';
import { LEAVING, leaveStack } from '../detail-stack';

type Overlay = HTMLIonModalElement | HTMLIonPopoverElement;

/**
 * Returns a function that closes the dialog or menu around the component. It resolves to whether
 * that has closed, because the user may want to stay. If the user has closed it already, no other
 * dialog is closed instead.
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
 * Asks the user before the dialog, the calling page of its stack or the window closes with unsaved or
 * unsent text, however it is closed. A dialog that closes with a result has saved the text.
 */
export function askBeforeLoss(isWriting: () => boolean, aim: keyof typeof LOSSES = 'saved'): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const alerts = inject(AlertService);
  const [text, question] = LOSSES[aim];
  const ask = shareRunningCall(() => alerts.confirm(text, question, 'Close', 'Go back'));
  // The browser asks before it closes the window.
  const holdWindow = (event: Event) => {
    if (isWriting()) event.preventDefault();
  };
  addEventListener('beforeunload', holdWindow);
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', holdWindow));
  effect((onCleanup) => {
    const dialog = host.closest<HTMLIonModalElement>('ion-modal');
    if (!dialog) return;
    const { canDismiss } = dialog;
    let isGone = false;
    // Checked only now, because the user may have typed a moment ago.
    const check: typeof canDismiss = async (result, role) => {
      if (!isGone && result === undefined && isWriting()) return ask();
      return typeof canDismiss === 'function' ? canDismiss(result, role) : !!canDismiss;
    };
    dialog.canDismiss = check;
    const stack = host.closest('ion-nav');
    const holdPage = async (event: Event) => {
      if (isGone || !stack?.lastElementChild?.contains(host) || !isWriting()) return;
      event.preventDefault();
      if (!(await ask()) || isGone) return;
      isGone = true;
      leaveStack(stack, 'pop');
    };
    stack?.addEventListener(LEAVING, holdPage);
    onCleanup(() => {
      isGone = true;
      stack?.removeEventListener(LEAVING, holdPage);
      // Another part of the dialog may have added its own check since.
      if (dialog.canDismiss === check) dialog.canDismiss = canDismiss;
    });
  });
}

/** Closes a dialog by the Escape key and by the Back button, even if a tap beside it doesn't. */
export function closeByKey(close: () => unknown): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  let isOnTop = false;
  // Checked before the press closes the dialog above, because one press must not close both.
  const aim = () => (isOnTop = !!dialogsInUse()[0]?.contains(host));
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'Escape' && isOnTop) close();
  };
  document.addEventListener('keydown', aim, true);
  document.addEventListener('keydown', press);
  inject(DestroyRef).onDestroy(() => {
    document.removeEventListener('keydown', aim, true);
    document.removeEventListener('keydown', press);
  });
}
