import { DestroyRef, ElementRef, inject } from '@angular/core';
import { afterNextPaint, sleep } from '../timing';
import { focusedField, frontPage, isUsable, PAGES } from './in-use';
import {
  buttonsIn,
  entryOf,
  findAgain,
  isBefore,
  isFocusLost,
  moveFocus,
  setLastUsedElement,
  userMoves,
  lastUsedElement,
  takePress,
  titleIn,
} from './last-used-element';

/** Finds the element to focus; returns undefined until it exists. */
type FindTarget = () => HTMLElement | undefined;

/** An open item, page, dialog, menu or panel, and the element that opened it. */
interface Opened {
  element: HTMLElement;
  opener: HTMLElement | undefined;
  findOpener: FindTarget;
}

/** Everything that is open, in the order in which it was opened. */
let opened: Opened[] = [];
/** The current attempt to move the focus, until the target exists. */
let attempt: { to: HTMLElement | undefined; moves: number; end: () => void } | undefined;
/**
 * Set after the focus went to a neighbour, because the element itself was missing. `findTarget`
 * finds the element when it is drawn again.
 */
let missingTarget: { findTarget: FindTarget; moves: number } | undefined;

/** The last result of `createFinder`, for when an editor has already replaced the control. */
let lastFinder: { control: HTMLElement; findTarget: FindTarget } | undefined;

/** Time that a long list needs to draw its rows again; ms. */
const REDRAW_TIME_MS = 300;
/** How often to check whether the rows are drawn again. Slow devices need more than one check. */
const MAX_CHECKS = 5;
/** Attributes that tell whether an element can be used, or is still loading. */
const STATE_ATTRIBUTES = ['aria-busy', 'aria-hidden', 'class', 'hidden', 'inert'];

export const isOpen = (element: Element): boolean => opened.some((one) => one.element === element);

/**
 * Call this in the same tick in which something opens or is replaced by another of its kind. The
 * element itself has the focus until its heading appears. Don't call it for things that open by
 * themselves and leave the page usable.
 */
export function notifyOpened(element: HTMLElement): void {
  const before = opened.find((one) => one.element === element);
  const isPressed = takePress();
  const opener = lastUsedElement();
  const entry = { element, opener, findOpener: createFinder(opener) };
  if (!before) opened.push(entry);
  else if (isPressed) Object.assign(before, entry);
  const old = before && titleIn(element);
  const text = old?.textContent;
  const isNew = (title: HTMLElement) => title !== old || title.textContent !== text;
  enter(element, isPressed, () => {
    const title = titleIn(element);
    return title && isNew(title) ? title : undefined;
  });
}

/** For a component that exists only while it is open. */
export function openWithHost(): HTMLElement {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  host.dataset['opened'] = '';
  notifyOpened(host);
  // At that moment the templates around it are still changing.
  inject(DestroyRef).onDestroy(() => queueMicrotask(() => notifyClosed(host)));
  return host;
}

/**
 * Call this when something closes. Everything inside `area` counts as closed, and a focus inside it
 * returns to the opener.
 */
export function notifyClosed(area: Element, findTarget = entryInFront): void {
  const closed = opened.filter(({ element }) => area.contains(element));
  const [first] = closed;
  opened = opened.filter((one) => !closed.includes(one));
  for (const one of opened) {
    if (one.opener && area.contains(one.opener))
      Object.assign(one, first, { element: one.element });
  }
  // Something else has opened meanwhile, and has the focus.
  const next = attempt?.moves === userMoves() ? attempt.to : undefined;
  if (next && !area.contains(next)) return;
  // A heading that appears later would take the focus into the closed area.
  if (next) attempt?.end();
  const element = isFocusLost() ? lastUsedElement() : document.activeElement;
  // Some editors remove their own field before they close.
  const isLost = !element?.isConnected || !!element.closest('[data-leads-out]');
  if (!area.contains(element ?? null) && !(first && isLost)) return;
  setLastUsedElement(first?.opener);
  focusWhenReady(first?.findOpener ?? findTarget);
}

/**
 * Moves the focus into something that has opened, if the user pressed for it or has lost the focus.
 */
export function enter(element: HTMLElement, isPressed: boolean, findTarget: FindTarget): void {
  // The first page needs no focus, because screen readers read it anyway.
  if (!lastUsedElement()) return;
  element.tabIndex = -1;
  focusWhenReady(findTarget, element, isPressed);
}

/**
 * Call this when the contents of something that has opened are drawn. The focus goes to its heading,
 * or to its first control if it has none; it stays if the user has already gone to a control.
 */
export function notifyLoaded(element: HTMLElement): void {
  if (!isAwaiting(element)) return;
  const isLoading = () => !!element.querySelector('[aria-busy="true"]');
  focusWhenReady(() => (isLoading() ? titleIn(element) : entryOf(element)), element);
}

/**
 * Moves the focus to the element that `findTarget` finds, once it exists, unless the user goes
 * elsewhere first.
 */
export function focusWhenReady(findTarget: FindTarget, to?: HTMLElement, isPressed = true): void {
  attempt?.end();
  const moves = userMoves();
  const watch = () =>
    changes.observe(document.body, {
      subtree: true,
      childList: true,
      attributeFilter: STATE_ATTRIBUTES,
    });
  // Wait until the changes are drawn: checking visibility earlier would force a layout of the whole
  // page.
  const changes = new MutationObserver(async () => {
    changes.disconnect();
    await afterNextPaint();
    if (attempt?.end !== end) return;
    watch();
    look();
  });
  const end = () => {
    changes.disconnect();
    attempt = undefined;
  };
  const look = () => {
    // The user has gone elsewhere, or is already in a field inside.
    if (userMoves() !== moves || to?.contains(focusedField() ?? null)) return end();
    const isHere = document.activeElement === to;
    if (!isPressed && !isHere && !isFocusLost()) return;
    const found = findTarget();
    if (found) end();
    if (found || (to && !isHere && isUsable(to))) moveFocus(found ?? to);
    if (missingTarget) void awaitRedrawn();
  };
  attempt = { to, moves, end };
  missingTarget = undefined;
  watch();
  look();
}

const isTargetMissing = (): boolean => missingTarget?.moves === userMoves();

/** Waits until a missing element is drawn again, and moves the focus back to it. */
async function awaitRedrawn(): Promise<void> {
  for (let check = 1; check <= MAX_CHECKS; check++) {
    await sleep(REDRAW_TIME_MS);
    const missing = missingTarget;
    if (!missing || !isTargetMissing()) return;
    const found = missing.findTarget();
    // While the element is still missing, `findTarget` returns one beside it and sets
    // `missingTarget` again.
    const isRedrawn = !!found && missingTarget === missing;
    // Later checks don't move the focus to yet another element beside it, because the user may
    // already be reading there.
    if (isRedrawn || check === 1) moveFocus(found);
    if (isRedrawn) return;
  }
}

/** Whether this dialog or page has opened, but the focus has not moved into it yet. */
export const isAwaiting = (element: Element): boolean =>
  attempt?.to === element && attempt.moves === userMoves();

/** Moves the focus if its element has gone, unless other code is already moving it. */
export function restoreFocus(findTarget: FindTarget): void {
  if (isFocusLost() && attempt?.moves !== userMoves()) focusWhenReady(findTarget);
}

/**
 * Returns a function that finds the control, or else the next one in its row, or the heading above.
 */
export function createFinder(
  control: HTMLElement | undefined,
  row: Element | undefined = control,
): FindTarget {
  if (!control || !row) return entryInFront;
  if (missingTarget && isTargetMissing()) return missingTarget.findTarget;
  if (!control.isConnected && lastFinder?.control === control) return lastFinder.findTarget;
  if (control.matches(PAGES)) return () => (isUsable(control) ? entryOf(control) : undefined);
  const ancestors: [container: Element, before: Element | null][] = [];
  const isNamed = (element: Element) =>
    element.matches(PAGES) || element.querySelector('h1, h2, h3');
  let container = row;
  do {
    const before = container.previousElementSibling;
    container = container.parentElement ?? document.body;
    ancestors.push([container, before]);
  } while (!isNamed(container) && container !== document.body);
  const findControl = findAgain(
    control,
    ancestors.map(([element]) => element),
  );
  const findTarget = (): HTMLElement | undefined => {
    const found = findControl();
    // The area may become visible in a moment, so wait.
    if (found || (container.isConnected && !isUsable(container))) return found;
    missingTarget = { findTarget, moves: userMoves() };
    const next = ancestors
      .filter(([element]) => element.isConnected)
      .map(([element, before]) => nextIn(element, before));
    return next.find((one) => !!one) ?? titleIn(container) ?? entryInFront();
  };
  lastFinder = { control, findTarget };
  return findTarget;
}

function nextIn(element: Element, before: Element | null): HTMLElement | undefined {
  const isNext = (one: Element) =>
    !before?.isConnected || (isBefore(before, one) && !before.contains(one));
  const buttons = buttonsIn(element);
  return buttons.find(isNext) ?? buttons.find((one) => before?.contains(one));
}

function entryInFront(): HTMLElement | undefined {
  const front = opened.filter(({ element }) => isUsable(element)).at(-1)?.element ?? frontPage();
  return front && entryOf(front);
}
