let region: HTMLElement | undefined;

/** Has something told to who hears the screen; nobody sees it. */
export function announce(text: string): void {
  if (!region?.isConnected) {
    region = document.createElement('p');
    region.className = 'visually-hidden';
    region.ariaLive = 'polite';
    document.body.append(region);
  }
  region.textContent = text;
}
