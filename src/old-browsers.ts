/*
 * Adds functions that supported browsers may lack: `URL.canParse` needs Chrome 120 or Safari 17,
 * `checkVisibility` needs Safari 17.4.
 */

URL.canParse ??= (address, base) => {
  try {
    return !!new URL(address, base);
  } catch {
    return false;
  }
};

Element.prototype.checkVisibility ??= function (this: Element, options) {
  if (!this.getClientRects().length) return false;
  return !options?.visibilityProperty || getComputedStyle(this).visibility === 'visible';
};
