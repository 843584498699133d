/**
 * Tells people who hear the screen what opens over the page: a dialog or popover that doesn't bring
 * a name of its own ("aria-label" in its `htmlAttributes`) is called by its first heading.
 */
export function nameDialogs(): void {
  for (const kind of ['Modal', 'Popover']) {
    // What is drawn only when it stands there has its heading late.
    for (const moment of ['WillPresent', 'DidPresent']) {
      document.addEventListener(`ion${kind}${moment}`, ({ target }) => name(target as HTMLElement));
    }
  }
}

function name(layer: HTMLElement): void {
  const dialog = layer.shadowRoot?.querySelector('[role=dialog]') ?? layer;
  dialog.setAttribute('role', 'dialog');
  const heading = layer.querySelector('h1, h2, h3, ion-title')?.textContent?.trim();
  if (heading && !dialog.getAttribute('aria-label')) dialog.setAttribute('aria-label', heading);
}
