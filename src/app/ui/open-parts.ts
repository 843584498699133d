import { effect, ElementRef, inject, signal, untracked } from '@angular/core';
import { LAYERS } from '../core/ionic/layers';

/** An editor or panel that is open within a page. */
interface Part {
  element: HTMLElement;
  isOpen: () => boolean;
  close: () => unknown;
  coversPage: boolean;
}

/** The part that was opened last comes first. */
const parts = signal<readonly Part[]>([]);

/**
 * Makes the Back button close what the calling component has opened within its page, before it
 * closes the page. `close` must not lose any text. What covers the page closes before everything on
 * it.
 */
export function closeOnBack(
  isOpen: () => boolean,
  close: () => unknown,
  { coversPage = false } = {},
): void {
  const part: Part = { element: inject(ElementRef).nativeElement, isOpen, close, coversPage };
  effect((onCleanup) => {
    if (!isOpen()) return;
    untracked(() => parts.update((others) => [part, ...others]));
    onCleanup(() => parts.update((all) => all.filter((one) => one !== part)));
  });
}

export const hasOpenParts = (): boolean => parts().length > 0;

/**
 * Returns functions that close what is open in the page of a dialog or menu, topmost first. `null`
 * stands for the page below them all.
 */
export const openParts = (layer: Element | null): Part['close'][] =>
  untracked(() =>
    parts()
      // An editor that has just closed stays in the list until the page is updated. Skip it.
      .filter(({ isOpen, element }) => isOpen() && layerOf(element) === layer && isInFront(element))
      .sort((one, other) => Number(other.coversPage) - Number(one.coversPage))
      .map(({ close }) => close),
  );

/** Returns the dialog or menu around an element. */
const layerOf = (element: Element): Element | null => element.closest(LAYERS);

/** False on a page that is under another one, and on a slide beside the shown one. */
const isInFront = (element: Element): boolean =>
  element.checkVisibility() && !element.closest('app-carousel [inert]');
