import { DestroyRef, effect, inject, type Signal } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { topDialog } from '../../ui/back-action.service';

export interface Closable {
  /** Tells it from others in the browser's history. */
  name: () => string;
  isOpen: Signal<boolean>;
  /** False while another page lies over it. */
  isInFront: () => boolean;
  close: () => void;
}

/** Above the pages of the router, below dialogs. */
const PRIORITY = 11;

/**
 * Lets the phone's and the browser's way back close what is open before they leave the page. For the
 * browser it gets an entry in the history. An entry that is no longer needed stays, since a step back
 * could meet a page that is just being opened; who comes to it is led past it.
 */
export function closeOnWayBack({ name, isOpen, isInFront, close }: Closable): void {
  const isOnEntry = () => history.state?.detail === name();
  let wasOnEntry = false;
  const follow = () => {
    const cameFromEntry = wasOnEntry;
    wasOnEntry = isOnEntry();
    if (!cameFromEntry || wasOnEntry || !isInFront()) return;
    const dialog = topDialog();
    if (dialog) {
      // It lies over what is open, which stays.
      history.forward();
      if (dialog.backdropDismiss) void dialog.dismiss(undefined, 'backdrop');
    } else if (isOpen()) close();
    else history.back();
  };
  effect(() => {
    const needsEntry = isOpen() && isInFront() && !isOnEntry();
    if (needsEntry) history.pushState({ ...history.state, detail: name() }, '');
    wasOnEntry = isOnEntry();
  });
  addEventListener('popstate', follow);
  const button = inject(Platform).backButton.subscribeWithPriority(PRIORITY, (next) => {
    if (isOpen() && isInFront()) close();
    else next();
  });
  inject(DestroyRef).onDestroy(() => {
    removeEventListener('popstate', follow);
    button.unsubscribe();
  });
}
