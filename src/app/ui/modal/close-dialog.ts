import type { Dialog } from '../../core/ionic/layers';

/** What the Back button does instead of closing a dialog. */
const backHandlers = new WeakMap<Element, () => unknown>();

/**
 * Makes the Back button call `leave` instead of closing the dialog around a component, because the
 * user may have to be asked about unsaved work. Call this when the component is in the page.
 */
export function leaveOnBack(host: Element, leave: () => unknown): void {
  const dialog = host.closest('ion-modal');
  if (dialog) backHandlers.set(dialog, leave);
}

/**
 * Closes a dialog or menu when the user goes back. Returns false if it may stay open, because it
 * handles Escape itself or asks first.
 */
export function closeDialog(dialog: Dialog): boolean {
  const leave = backHandlers.get(dialog);
  if (leave) {
    leave();
    return false;
  }
  const { backdropDismiss, canDismiss, style } = dialog;
  if (!backdropDismiss) {
    dialog.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    return false;
  }
  const mayStay = typeof canDismiss === 'function';
  // Marks the dialog as closing. Ionic does so too late for a quick second press of Back.
  if (!mayStay) style.pointerEvents = 'none';
  void dialog
    .dismiss(undefined, 'backdrop')
    .then((isClosed) => isClosed || style.removeProperty('pointer-events'));
  return !mayStay;
}
