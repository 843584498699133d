import type { Dialog } from '../../core/toolkit/layers';

/**
 * Closes a dialog or menu after a step back. Returns false if it may stay open, because it handles
 * Escape itself or asks first.
 */
export function closeDialog(dialog: Dialog): boolean {
  const { backdropDismiss, canDismiss, style } = dialog;
  if (!backdropDismiss) {
    dialog.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    return false;
  }
  const mayStay = typeof canDismiss === 'function';
  // Marks the dialog as closing. The toolkit does so too late for a quick second step back.
  if (!mayStay) style.pointerEvents = 'none';
  void dialog
    .dismiss(undefined, 'backdrop')
    .then((isClosed) => isClosed || style.removeProperty('pointer-events'));
  return !mayStay;
}
