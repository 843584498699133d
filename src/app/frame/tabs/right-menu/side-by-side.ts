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
