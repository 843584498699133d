let region: HTMLElement | undefined;

/** Makes screen readers say the text, which is not shown. */
export function announce(text: string): void {
  if (!region?.isConnected) {
    region = document.createElement('p');
    region.className = 'visually-hidden';
    region.ariaLive = 'polite';
    document.body.append(region);
  }
  region.textContent = text;
}
