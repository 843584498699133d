import { openDialogs } from '../back-action.service';
import { controlsIn } from '../in-use';

/**
 * Leads the keys from a dialog's last control back to its first one. The toolkit does so, too, but where
 * pages are stacked in the dialog it tries a control of one below, and lets the focus out.
 */
export function holdFocus(page: Document = document): void {
  let isBackwards = false;
  page.addEventListener('keydown', ({ shiftKey }) => (isBackwards = shiftKey), { capture: true });
  page.addEventListener('focusin', () => {
    const [dialog] = openDialogs();
    const focused = page.activeElement;
    const isFree = dialog?.matches('.ion-disable-focus-trap') || focused?.closest('ion-toast');
    if (!dialog || isFree || dialog.contains(focused)) return;
    controlsIn(dialog)
      .at(isBackwards ? -1 : 0)
      ?.focus();
  });
}
