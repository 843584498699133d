import { LAYERS, openDialogs } from '../../core/toolkit/layers';

const OPEN = `:is(${LAYERS}, ion-toast):not(.overlay-hidden)`;

/** The toolkit hands the Escape key to what came last: a short message would swallow it. */
export function escapePastMessages({ key }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  const last = [...document.querySelectorAll(OPEN)].at(-1);
  const [top] = openDialogs();
  if (last?.localName === 'ion-toast' && top?.backdropDismiss) {
    void top.dismiss(undefined, 'backdrop');
  }
}
