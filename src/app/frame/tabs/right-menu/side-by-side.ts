import { fieldInUse } from '../../../core/focus/in-use';

/**
 * Returns the field in which the user is typing, or what they have focused by keyboard in the page.
 */
function inUse(): HTMLElement | undefined {
  const focused = document.activeElement;
  const isByKeys = focused instanceof HTMLElement && focused.matches('#tab-content :focus-visible');
  return fieldInUse() ?? (isByKeys ? focused : undefined);
}

export const isTypingInPage = (): boolean => !!fieldInUse()?.closest('#tab-content');

/**
 * Keeps a wide page usable beside an open menu. The toolkit would hide the page from screen readers
 * and block presses on it.
 */
export function keepPageInUse(page: HTMLElement): void {
  page.classList.remove('menu-content-open');
  page.removeAttribute('aria-hidden');
}

/**
 * Lets the focus leave an open menu. Call this when the menu reports that it is open: the toolkit
 * begins to hold the focus right after that.
 */
export function letFocusGo(menu: HTMLElement): void {
  const { handleFocus } = menu as { handleFocus?: (event: FocusEvent) => void };
  setTimeout(() => handleFocus && document.removeEventListener('focus', handleFocus, true));
}

/**
 * Call this just before a menu opens. The menu then doesn't take the focus from a field in which the
 * user is typing. If it opens by itself (`isUnasked`), it doesn't take it from a button or link that
 * was reached with the keyboard either. Call the returned function when the menu is open.
 */
export function keepFocusInPage(menu: HTMLElement, isUnasked: boolean): () => void {
  const field = isUnasked ? inUse() : undefined;
  if (field) Object.assign(field, { blur: () => undefined });
  const chosen = isUnasked ? inUse : fieldInUse;
  const focus = () => chosen() ?? HTMLElement.prototype.focus.call(menu);
  Object.assign(menu, { focus });
  return () => {
    if (field) Reflect.deleteProperty(field, 'blur');
    Reflect.deleteProperty(menu, 'focus');
  };
}
