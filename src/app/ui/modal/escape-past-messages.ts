import { type Dialog, DIALOGS, dialogsInUse } from '../../core/toolkit/layers';

const PRESENTED = `:is(${DIALOGS}, ion-toast):not(.overlay-hidden)`;

/**
 * The toolkit hands the Escape key to what came last, drawn or not: a short message, what only shows
 * itself, or what is leaving would swallow it.
 */
export function escapePastMessages({ key }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  const dialogs = dialogsInUse();
  const [top] = dialogs;
  const last = [...document.querySelectorAll<Dialog>(PRESENTED)].at(-1);
  if (last && top?.backdropDismiss && !dialogs.includes(last))
    void top.dismiss(undefined, 'backdrop');
}
