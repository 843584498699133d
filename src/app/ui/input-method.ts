/** Key code of a key press that an input method handles. Safari gives only this sign of some. */
const HANDLED = 229;

/**
 * Hides from the app the keys with which users choose among the suggestions of an input method, as
 * for Japanese and Chinese: Enter would also end the editing of a title, and Escape close a dialog.
 */
export function leaveKeysToInputMethods(): void {
  // Android's keyboards compose every word, so these keys are also meant for the app.
  if (/Android/.test(navigator.userAgent)) return;
  const hide = (event: KeyboardEvent) => {
    if (!event.isComposing && event.keyCode !== HANDLED) return;
    // The editor of formatted texts knows these keys, and needs them.
    const isRich = (event.target as HTMLElement).isContentEditable;
    if (!isRich || event.key === 'Escape') event.stopImmediatePropagation();
  };
  document.addEventListener('keydown', hide, true);
}
