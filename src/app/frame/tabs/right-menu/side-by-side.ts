import { focusedField } from '../../../core/focus/in-use';

export const isTypingInPage = (): boolean => !!focusedField()?.closest('#tab-content');

/**
 * Keeps a wide page usable beside an open menu. Ionic would hide the page from screen readers
 * and block presses on it, from the moment when the menu begins to open or to close.
 */
export function keepPageInUse(): void {
  const page = document.getElementById('tab-content');
  page?.classList.remove('menu-content-open');
  page?.removeAttribute('aria-hidden');
}

/**
 * Lets the focus leave an open menu. Call this when the menu reports that it is open: Ionic
 * begins to hold the focus right after that.
 */
export function letFocusGo(menu: HTMLElement): void {
  const { handleFocus } = menu as { handleFocus?: (event: FocusEvent) => void };
  // Not later: the browser may handle a press on the page before any timer.
  queueMicrotask(() => handleFocus && document.removeEventListener('focus', handleFocus, true));
}

/**
 * Call this just before a menu opens or closes. The menu then doesn't take the focus from a field in
 * which the user is typing. If the user didn't press for it (`isUnasked`), it never takes the focus,
 * not even from something that the user presses meanwhile. Call the returned function when the menu
 * has moved.
 */
export function keepFocusInPage(menu: HTMLElement, isUnasked: boolean): () => void {
  const held = new Set<Element>();
  const hold = (): void => {
    const focused = document.activeElement;
    if (focused) held.add(Object.assign(focused, { blur: () => undefined }));
  };
  if (isUnasked) {
    hold();
    document.addEventListener('focusin', hold);
  }
  const focus = () => isUnasked || focusedField() || HTMLElement.prototype.focus.call(menu);
  Object.assign(menu, { focus });
  return () => {
    document.removeEventListener('focusin', hold);
    for (const element of held) Reflect.deleteProperty(element, 'blur');
    Reflect.deleteProperty(menu, 'focus');
  };
}
