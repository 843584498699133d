import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import { ToastService } from '../core/toast.service';

/** The message that a dialog shows about a failure; empty if there was none. */
export interface ErrorMessage extends Signal<string> {
  show(message: string): void;
}

/**
 * Lets a dialog tell the user that something has failed. The message appears in the dialog. If the
 * user has already closed that, it appears over the page for a few seconds.
 */
export function injectErrorMessage(): ErrorMessage {
  const toasts = inject(ToastService);
  const destroyRef = inject(DestroyRef);
  const message = signal('');
  const show = (text: string): void => {
    if (destroyRef.destroyed) void toasts.presentToast(text, undefined, undefined, 6000);
    else message.set(text);
  };
  return Object.assign(message.asReadonly(), { show });
}
