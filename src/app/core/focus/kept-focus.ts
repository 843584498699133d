import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideGuard } from '../renderers';
import { PAGES } from './in-use';
import { goOn, hasClosed, wayBackTo } from './opened';
import { findAgain, readersPlace } from './reader';

/**
 * Keeps the focus where the reader is while templates change the page around it: a row that moves takes
 * it along, one that goes hands it to the next, and a button that can't be pressed while it works keeps
 * it. Whoever knows a better place leads there at the same moment.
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
    const place = readersPlace();
    // What was out of use for a moment had taken the focus with it.
    if (!value && element.contains(place ?? null)) queueMicrotask(() => goOn(findAgain(place)));
    // A column slides away with what is open there, and a menu folds into its button.
    if (value && 'part' in element.dataset)
      queueMicrotask(() => hasClosed(element, wayBackTo(place, element)));
  };
}

/** Only what is not disabled can have the focus; `one-press.ts` holds back what is pressed then. */
function isWorking(element: Element, isDisabled: boolean): boolean {
  const isKept = isDisabled && element === document.activeElement;
  if (isKept) element.ariaDisabled = 'true';
  else if (element.ariaDisabled) element.ariaDisabled = null;
  return isKept;
}

function keepPlace(child: Element): void {
  const place = readersPlace();
  if (!place?.isConnected || !child.contains(place)) return;
  // Whoever closes something leads the reader back.
  if (child.contains(place.closest(PAGES))) return;
  const way = wayBackTo(place, child);
  queueMicrotask(() => goOn(way));
}
