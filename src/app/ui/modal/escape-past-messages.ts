import { openDialogs } from '../back-action.service';

const OVERLAYS = ['alert', 'action-sheet', 'loading', 'modal', 'popover', 'toast'];
const OPEN = OVERLAYS.map((name) => `ion-${name}:not(.overlay-hidden)`).join();

/** The toolkit hands the Escape key to what came last: a short message would swallow it. */
export function escapePastMessages({ key }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  const last = [...document.querySelectorAll(OPEN)].at(-1);
  const [top] = openDialogs();
  if (last?.localName === 'ion-toast' && top?.backdropDismiss) {
    void top.dismiss(undefined, 'backdrop');
  }
}
