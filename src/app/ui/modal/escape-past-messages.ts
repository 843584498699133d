import { type Dialog, DIALOGS, openDialogs } from '../../core/toolkit/layers';

const PRESENTED = `:is(${DIALOGS}, ion-toast):not(.overlay-hidden)`;

/**
 * The toolkit hands the Escape key to what came last, drawn or not: a short message, or what only shows
 * itself, would swallow it.
 */
export function escapePastMessages({ key }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  const dialogs = openDialogs();
  const [top] = dialogs;
  const last = [...document.querySelectorAll<Dialog>(PRESENTED)].at(-1);
  if (last && top?.backdropDismiss && !dialogs.includes(last))
    void top.dismiss(undefined, 'backdrop');
}
