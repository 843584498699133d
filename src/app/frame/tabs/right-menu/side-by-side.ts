import { fieldInUse } from '../../../core/focus/in-use';

/** What somebody types in, or has come to by keys. */
function inUse(): HTMLElement | undefined {
  const focused = document.activeElement;
  const isByKeys = focused instanceof HTMLElement && focused.matches('#tab-content :focus-visible');
  return fieldInUse() ?? (isByKeys ? focused : undefined);
}

export const isTypingInPage = (): boolean => !!fieldInUse()?.closest('#tab-content');

/**
 * An open menu takes the page behind it out of use: it hides it from screen readers, lets no press
 * through and holds the focus. Beside a wide page both are worked with at once.
 */
export function keepPageInUse(page: HTMLElement): void {
  page.classList.remove('menu-content-open');
  page.removeAttribute('aria-hidden');
}

/** For a menu that has just told that it is open: it begins to hold the focus right after that. */
export function letFocusGo(menu: HTMLElement): void {
  const { handleFocus } = menu as { handleFocus?: (event: FocusEvent) => void };
  setTimeout(() => handleFocus && document.removeEventListener('focus', handleFocus, true));
}

/**
 * For a menu that is about to open by itself: it would take the focus from where the user types or
 * works by keys, or goes to meanwhile, and the text with it. Gives the way to end that once it is open.
 */
export function keepFocusInPage(menu: HTMLElement): () => void {
  const field = inUse();
  if (field) Object.assign(field, { blur: () => undefined });
  const focus = () => inUse() ?? HTMLElement.prototype.focus.call(menu);
  Object.assign(menu, { focus });
  return () => {
    if (field) Reflect.deleteProperty(field, 'blur');
    Reflect.deleteProperty(menu, 'focus');
  };
}
