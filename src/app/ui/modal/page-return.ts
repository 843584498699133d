const KINDS = ['Modal', 'Popover', 'Alert', 'ActionSheet', 'Loading'];
const OPEN = ['ion-modal', 'ion-popover', 'ion-alert', 'ion-action-sheet', 'ion-loading']
  .map((name) => `${name}:not(.overlay-hidden)`)
  .join();

/** With it, a layer lets the page have the focus. */
const FREE_FOCUS = 'ion-disable-focus-trap';

/**
 * Gives the page back when dialogs go. While one slides away, the toolkit still takes the focus from
 * every field that somebody presses; and it hides the page from screen readers, which it forgets to
 * end where one dialog leaves while another one leaves or comes.
 */
export function returnPage(page: Document = document): void {
  const release = () => {
    if (page.querySelector(OPEN)) return;
    page.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
    page.body.classList.remove('backdrop-no-scroll');
  };
  const freeFocus = ({ target }: Event) => (target as Element).classList.add(FREE_FOCUS);
  const holdFocus = ({ target }: Event) => {
    const layer = target as Element & { focusTrap?: boolean };
    if (layer.focusTrap !== false) layer.classList.remove(FREE_FOCUS);
  };
  for (const kind of KINDS) {
    page.addEventListener(`ion${kind}WillDismiss`, freeFocus);
    // The dialog itself goes only after it has said so.
    page.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(release, 50));
    // Some are shown again.
    page.addEventListener(`ion${kind}WillPresent`, holdFocus);
  }
}
