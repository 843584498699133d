import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideGuard } from '../renderers';
import { CONTROL, PAGES } from './in-use';
import { goOn, notifyClosed, wayBackTo } from './opened';
import { findAgain, userPlace } from './user-place';

/**
 * Keeps the focus near the user's place while templates change the page. It stays with a row that
 * moves, goes to the next row when its own is removed, and stays on a button that is disabled while
 * it works. Code that knows a better place must move the focus there at the same moment.
 */
export const provideKeptFocus = (): EnvironmentProviders => provideGuard(keepFocus);

function keepFocus(renderer: Renderer2): void {
  const { removeChild, setProperty } = renderer;
  renderer.removeChild = (parent, child, ...others) => {
    keepPlace(child);
    removeChild.call(renderer, parent, child, ...others);
  };
  renderer.setProperty = (element, name, value) => {
    if (name === 'disabled' && element.localName === 'button' && isWorking(element, !!value))
      return;
    setProperty.call(renderer, element, name, value);
    if (name !== 'inert') return;
    const place = userPlace();
    // Return the focus that the element lost while it was inert.
    if (!value && element.contains(place ?? null)) queueMicrotask(() => goOn(findAgain(place)));
    // A column that slides away, or a menu that folds into its button, closes everything inside.
    if (value && 'part' in element.dataset)
      queueMicrotask(() => notifyClosed(element, wayBackTo(place, element)));
  };
}

/**
 * Marks a focused button as disabled without disabling it, because a disabled button can't keep the
 * focus. `one-press.ts` ignores presses on it.
 */
function isWorking(element: Element, isDisabled: boolean): boolean {
  const isKept = isDisabled && element === document.activeElement;
  if (isKept) element.ariaDisabled = 'true';
  else if (element.ariaDisabled) element.ariaDisabled = null;
  return isKept;
}

function keepPlace(child: Element): void {
  const place = userPlace();
  if (!place?.isConnected || !child.contains(place)) return;
  // The code that closes a page or dialog returns the focus itself.
  if (child.contains(place.closest(PAGES))) return;
  const way = wayBackTo(place, child);
  // Safari and older Chrome may focus an element around the pressed button instead.
  const focused = document.activeElement as HTMLElement | null;
  if (focused?.contains(child) && !focused.matches(CONTROL)) focused.blur();
  queueMicrotask(() => goOn(way));
}
