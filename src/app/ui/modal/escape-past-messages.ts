import { type Dialog, DIALOGS, dialogsInUse } from '../../core/ionic/layers';

const PRESENTED = `:is(${DIALOGS}, ion-toast):not(.overlay-hidden)`;

/**
 * Closes the top dialog on Escape where Ionic doesn't. Ionic passes the key to whatever
 * opened last, even if that is a short message or already closing.
 */
export function escapePastMessages({ key }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  const dialogs = dialogsInUse();
  const [top] = dialogs;
  const last = [...document.querySelectorAll<Dialog>(PRESENTED)].at(-1);
  if (last && top?.backdropDismiss && !dialogs.includes(last))
    void top.dismiss(undefined, 'backdrop');
}
