import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideGuard } from '../renderers';
import { isInUse, PAGES } from './in-use';
import { hasClosed } from './opened';
import {
  buttonsIn,
  isAlike,
  isBefore,
  isFocusLost,
  lead,
  movesOfReader,
  readersPlace,
  wordsOf,
} from './reader';

/** Where something stood that has left the page, and the reader with it. */
interface Gap {
  element: HTMLElement;
  /** Of what the reader had chosen; lists are drawn anew in several goes. */
  words: string;
  moves: number;
  around: Element | null;
  before: Element | null;
}

let gap: Gap | undefined;

/** A long list finds its rows anew within some frames; ms. */
const REDRAWN = 300;

/**
 * Keeps the focus where the reader is while templates change the page around it: a row that moves takes
 * it along, one that goes hands it to the next, and a button that can't be pressed while it works keeps
 * it. Whoever knows a better place leads there at the same moment.
 */
export const provideKeptFocus = (): EnvironmentProviders => provideGuard(keepFocus);

function keepFocus(renderer: Renderer2): void {
  const { removeChild, setProperty } = renderer;
  renderer.removeChild = (parent, child, ...others) => {
    noteGap(child);
    removeChild.call(renderer, parent, child, ...others);
  };
  renderer.setProperty = (element, name, value) => {
    if (name === 'disabled' && element.localName === 'button' && isWorking(element, !!value))
      return;
    setProperty.call(renderer, element, name, value);
    // What was out of use for a moment had taken the focus with it.
    const isBack = name === 'inert' && !value;
    if (isBack && element.contains(gap?.around ?? readersPlace())) queueMicrotask(goOn);
    // It slides away with what is open there.
    if (name === 'inert' && value && 'column' in element.dataset)
      queueMicrotask(() => hasClosed(element));
  };
}

/** Only what is not disabled can have the focus; `one-press.ts` holds back what is pressed then. */
function isWorking(element: Element, isDisabled: boolean): boolean {
  const isKept = isDisabled && element === document.activeElement;
  if (isKept) element.ariaDisabled = 'true';
  else if (element.ariaDisabled) element.ariaDisabled = null;
  return isKept;
}

function noteGap(child: Element): void {
  const element = readersPlace();
  const words = gap?.moves === movesOfReader() ? gap.words : undefined;
  if (gap?.element !== element || element?.isConnected) gap = undefined;
  const place = gap?.around ?? element;
  if (!element || !place?.isConnected || !child.contains(place)) return;
  if (child.contains(place.closest(PAGES))) {
    gap = undefined;
    return;
  }
  gap = {
    element,
    words: words ?? wordsOf(element),
    moves: movesOfReader(),
    around: child.parentElement,
    before: child.previousElementSibling,
  };
  queueMicrotask(goOn);
}

/** In the same control, which may only have moved or been drawn anew, or else in the next one. */
function goOn(): void {
  const place = readersPlace();
  if (!place || !isFocusLost()) return;
  const words = gap?.words ?? wordsOf(place);
  if (isInUse(place) && isAlike(wordsOf(place), words)) return lead(place);
  if (!gap || gap.element !== place) return;
  const { around, moves } = gap;
  const same = () => sameIn(around, words);
  const again = same();
  lead(again ?? nextTo(gap));
  if (!again) setTimeout(() => moves === movesOfReader() && lead(same()), REDRAWN);
}

function sameIn(around: Element | null, words: string): HTMLElement | undefined {
  const page = around?.closest(PAGES) ?? document.body;
  const same = buttonsIn(page).filter((one) => isAlike(wordsOf(one), words));
  return same.length === 1 ? same[0] : undefined;
}

function nextTo({ around, before }: Gap): HTMLElement | undefined {
  let mark = before;
  for (let place = around; place?.isConnected; place = place.parentElement) {
    const buttons = buttonsIn(place);
    const isNext = (one: Element) =>
      !mark?.isConnected || (isBefore(mark, one) && !mark.contains(one));
    const found = buttons.find(isNext) ?? (mark && buttonsIn(mark)[0]);
    if (found || place.matches(PAGES)) return found ?? undefined;
    mark = place;
  }
  return undefined;
}
