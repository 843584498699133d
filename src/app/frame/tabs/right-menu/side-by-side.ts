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
 * For a menu that is about to open by itself while the user types: it would take the focus, and the
 * text with it. Gives the way to end that once it is open.
 */
export function keepFocusIn(field: HTMLElement, menu: HTMLElement): () => void {
  Object.assign(field, { blur: () => undefined });
  Object.assign(menu, { focus: () => undefined });
  return () => {
    Reflect.deleteProperty(field, 'blur');
    Reflect.deleteProperty(menu, 'focus');
  };
}
