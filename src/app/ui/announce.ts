/** How long a text stays in the document, in ms. */
const REMOVAL_DELAY_MS = 2000;

let region: HTMLElement | undefined;

/**
 * Returns the element in which screen readers say each new text. They ignore what is in it when it
 * appears, so call this when the app starts.
 */
export function liveRegion(): HTMLElement {
  if (region?.isConnected) return region;
  region = document.createElement('div');
  region.ariaLive = 'polite';
  document.body.append(region);
  return region;
}

/**
 * Makes screen readers say the text, which is not shown. Earlier texts stay for a while, so that two
 * in a row are both said, even if they are the same.
 */
export function announce(text: string): void {
  const paragraph = document.createElement('p');
  paragraph.className = 'visually-hidden';
  paragraph.textContent = text;
  liveRegion().append(paragraph);
  setTimeout(() => paragraph.remove(), REMOVAL_DELAY_MS);
}
