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
 * Keeps an opening menu from taking the focus from a field in which the user is typing. If the menu
 * opens by itself (`isUnasked`), it also leaves the focus to users of the keyboard in the page.
 * Returns a function to call when the menu is open.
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
