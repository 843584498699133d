import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideRendererWrapper } from '../renderers';
import { CONTROL, PAGES } from './in-use';
import { findAgain, lastUsedElement } from './last-used-element';
import { restoreFocus, notifyClosed, createFinder } from './opened';

/**
 * Keeps the focus near the last used element while templates change the page. It stays with a row
 * that moves, goes to the next row when its own is removed, and stays on a button that is disabled
 * while it works. Code that knows a better target must move the focus there in the same tick.
 */
export const provideKeptFocus = (): EnvironmentProviders => provideRendererWrapper(keepFocus);

function keepFocus(renderer: Renderer2): void {
  const { removeChild, setProperty } = renderer;
  renderer.removeChild = (parent, child, ...others) => {
    keepFocusNear(child);
    removeChild.call(renderer, parent, child, ...others);
  };
  renderer.setProperty = (element, name, value) => {
    if (name === 'disabled' && element.localName === 'button' && isWorking(element, !!value))
      return;
    setProperty.call(renderer, element, name, value);
    if (name !== 'inert') return;
    const target = lastUsedElement();
    // Return the focus that the element lost while it was inert.
    if (!value && element.contains(target ?? null))
      queueMicrotask(() => restoreFocus(findAgain(target)));
    // A column that slides away, or a menu that folds into its button, closes everything inside.
    if (value && 'part' in element.dataset)
      queueMicrotask(() => notifyClosed(element, createFinder(target, element)));
  };
}

/**
 * Marks a focused button as disabled without disabling it, because a disabled button can't keep the
 * focus. `one-press.ts` ignores presses on it.
 */
function isWorking(element: Element, isDisabled: boolean): boolean {
  const keepsFocus = isDisabled && element === document.activeElement;
  if (keepsFocus) element.ariaDisabled = 'true';
  else if (element.ariaDisabled) element.ariaDisabled = null;
  return keepsFocus;
}

function keepFocusNear(child: Element): void {
  const element = lastUsedElement();
  if (!element?.isConnected || !child.contains(element)) return;
  // The code that closes a page or dialog returns the focus itself.
  if (child.contains(element.closest(PAGES))) return;
  const findTarget = createFinder(element, child);
  // Safari and older Chrome may focus an element around the pressed button instead.
  const focused = document.activeElement as HTMLElement | null;
  if (focused?.contains(child) && !focused.matches(CONTROL)) focused.blur();
  queueMicrotask(() => restoreFocus(findTarget));
}
