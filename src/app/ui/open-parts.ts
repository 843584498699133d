import { effect, ElementRef, inject, signal, untracked } from '@angular/core';
import { LAYERS } from '../core/toolkit/layers';

/** An editor or a panel that has opened within a page. */
interface Part {
  place: HTMLElement;
  close: () => unknown;
}

/** The last one opened comes first. */
const parts = signal<readonly Part[]>([]);

/**
 * Has a step back close what the calling component has opened within its page, before it closes the
 * page. Closing loses no words.
 */
export function closeByStepBack(isOpen: () => boolean, close: () => unknown): void {
  const part: Part = { place: inject(ElementRef).nativeElement, close };
  effect((onCleanup) => {
    if (!isOpen()) return;
    untracked(() => parts.update((others) => [part, ...others]));
    onCleanup(() => parts.update((all) => all.filter((one) => one !== part)));
  });
}

export const hasOpenParts = (): boolean => parts().length > 0;

/** What is open in the page of that dialog or menu, or in the page under them all, from the top down. */
export const openParts = (layer: Element | null): Part['close'][] =>
  untracked(parts)
    .filter(({ place }) => layerOf(place) === layer && isInFront(place))
    .map(({ close }) => close);

/** The dialog or menu in which something lies. */
export const layerOf = (place: Element): Element | null => place.closest(LAYERS);

/** Not on a page under others, nor on a slide beside the shown one. */
const isInFront = (place: Element): boolean =>
  place.checkVisibility() && !place.closest('app-carousel [inert]');
