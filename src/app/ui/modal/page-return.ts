const KINDS = ['Modal', 'Popover', 'Alert', 'ActionSheet', 'Loading'];
const OPEN = ['ion-modal', 'ion-popover', 'ion-alert', 'ion-action-sheet', 'ion-loading']
  .map((name) => `${name}:not(.overlay-hidden)`)
  .join();

/**
 * Shows screen readers the page again when the last dialog has gone. The toolkit hides it from them
 * meanwhile, and forgets it where one dialog leaves while another one leaves or comes.
 */
export function returnPage(page: Document = document): void {
  const release = () => {
    if (page.querySelector(OPEN)) return;
    page.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
    page.body.classList.remove('backdrop-no-scroll');
  };
  // The dialog itself goes only after it has said so.
  for (const kind of KINDS)
    page.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(release, 50));
}
