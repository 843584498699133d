import { DestroyRef, ElementRef, inject } from '@angular/core';
import { painted, pause } from '../pause';
import { fieldInUse, frontPage, isInUse, PAGES } from './in-use';
import {
  buttonsIn,
  entryOf,
  findAgain,
  isBefore,
  isFocusLost,
  lead,
  leaveFor,
  userMoves,
  userPlace,
  takePress,
  titleIn,
} from './user-place';

/** Finds the element to focus; returns undefined until it exists. */
type Way = () => HTMLElement | undefined;

/** An open item, page, dialog, menu or panel, the element that opened it, and the way back. */
interface Opened {
  place: HTMLElement;
  opener: HTMLElement | undefined;
  back: Way;
}

/** Everything that is open, in the order in which it was opened. */
let opened: Opened[] = [];
/** The current attempt to move the focus, until the target exists. */
let journey: { to: HTMLElement | undefined; moves: number; end: () => void } | undefined;
/**
 * Set after the focus went to a neighbour, because the element itself was missing. `way` finds the
 * element when it is drawn again.
 */
let stray: { way: Way; moves: number } | undefined;

/** The last control and the way back to it, for when an editor has already replaced the control. */
let latest: { control: HTMLElement; way: Way } | undefined;

/** Time that a long list needs to draw its rows again; ms. */
const REDRAWN = 300;
/** How often to check whether the rows are there again. Slow devices need more than one check. */
const CHECKS = 5;
/** Attributes that tell whether an element can be used, or is still loading. */
const SIGNS = ['aria-busy', 'aria-hidden', 'class', 'hidden', 'inert'];

export const isOpen = (place: Element): boolean => opened.some((one) => one.place === place);

/**
 * Call this in the same tick in which something opens or is replaced by another of its kind. The
 * element itself has the focus until its heading appears. Don't call it for things that open by
 * themselves and leave the page usable.
 */
export function notifyOpened(place: HTMLElement): void {
  const before = opened.find((one) => one.place === place);
  const isPressed = takePress();
  const opener = userPlace();
  const entry = { place, opener, back: wayBackTo(opener) };
  if (!before) opened.push(entry);
  else if (isPressed) Object.assign(before, entry);
  const old = before && titleIn(place);
  const words = old?.textContent;
  const isNew = (title: HTMLElement) => title !== old || title.textContent !== words;
  enter(place, isPressed, () => {
    const title = titleIn(place);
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
export function notifyClosed(area: Element, way = entryInFront): void {
  const closed = opened.filter(({ place }) => area.contains(place));
  const [first] = closed;
  opened = opened.filter((one) => !closed.includes(one));
  for (const one of opened) {
    if (one.opener && area.contains(one.opener)) Object.assign(one, first, { place: one.place });
  }
  // Something else has opened meanwhile, and has the focus.
  const next = journey?.moves === userMoves() ? journey.to : undefined;
  if (next && !area.contains(next)) return;
  // A heading that appears later would take the focus into the closed area.
  if (next) journey?.end();
  const place = isFocusLost() ? userPlace() : document.activeElement;
  // Some editors remove their own field before they close.
  const isLost = !place?.isConnected || !!place.closest('[data-leads-out]');
  if (!area.contains(place ?? null) && !(first && isLost)) return;
  leaveFor(first?.opener);
  goTo(first?.back ?? way);
}

/**
 * Moves the focus into something that has opened, if the user pressed for it or has lost the focus.
 */
export function enter(place: HTMLElement, isPressed: boolean, way: Way): void {
  // The first page needs no focus, because screen readers read it anyway.
  if (!userPlace()) return;
  place.tabIndex = -1;
  goTo(way, place, isPressed);
}

/**
 * Call this when the contents of something that has opened are there. The focus goes to its heading,
 * or to its first control if it has none; it stays if the user has already gone to a control.
 */
export function notifyLoaded(place: HTMLElement): void {
  if (!isAwaiting(place)) return;
  const isLoading = () => !!place.querySelector('[aria-busy="true"]');
  goTo(() => (isLoading() ? titleIn(place) : entryOf(place)), place);
}

/**
 * Moves the focus to the element that `way` finds, once it exists, unless the user goes elsewhere
 * first.
 */
export function goTo(way: Way, to?: HTMLElement, isPressed = true): void {
  journey?.end();
  const moves = userMoves();
  const watch = () =>
    changes.observe(document.body, { subtree: true, childList: true, attributeFilter: SIGNS });
  // Wait until the changes are drawn: checking visibility earlier would force a layout of the whole
  // page.
  const changes = new MutationObserver(async () => {
    changes.disconnect();
    await painted();
    if (journey?.end !== end) return;
    watch();
    look();
  });
  const end = () => {
    changes.disconnect();
    journey = undefined;
  };
  const look = () => {
    // The user has gone elsewhere, or is already in a field inside.
    if (userMoves() !== moves || to?.contains(fieldInUse() ?? null)) return end();
    const isHere = document.activeElement === to;
    if (!isPressed && !isHere && !isFocusLost()) return;
    const found = way();
    if (found) end();
    if (found || (to && !isHere && isInUse(to))) lead(found ?? to);
    if (stray) void awaitRedrawn();
  };
  journey = { to, moves, end };
  stray = undefined;
  watch();
  look();
}

const isStray = (): boolean => stray?.moves === userMoves();

/** Waits until a missing element is drawn again, and moves the focus back to it. */
async function awaitRedrawn(): Promise<void> {
  for (let check = 1; check <= CHECKS; check++) {
    await pause(REDRAWN);
    const missing = stray;
    if (!missing || !isStray()) return;
    const found = missing.way();
    // While the element is still missing, `way` returns one beside it and sets `stray` again.
    const isBack = !!found && stray === missing;
    // Later checks don't move the focus to yet another element beside it, because the user may
    // already be reading there.
    if (isBack || check === 1) lead(found);
    if (isBack) return;
  }
}

/** Whether this dialog or page has opened, but the focus has not moved into it yet. */
export const isAwaiting = (place: Element): boolean =>
  journey?.to === place && journey.moves === userMoves();

/** Moves the focus if its element has gone, unless other code is already moving it. */
export function goOn(way: Way): void {
  if (isFocusLost() && journey?.moves !== userMoves()) goTo(way);
}

/**
 * Returns a function that finds the control, or else the next one in its row, or the heading above.
 */
export function wayBackTo(
  control: HTMLElement | undefined,
  row: Element | undefined = control,
): Way {
  if (!control || !row) return entryInFront;
  if (stray && isStray()) return stray.way;
  if (!control.isConnected && latest?.control === control) return latest.way;
  if (control.matches(PAGES)) return () => (isInUse(control) ? entryOf(control) : undefined);
  const gaps: [around: Element, before: Element | null][] = [];
  const isNamed = (place: Element) => place.matches(PAGES) || place.querySelector('h1, h2, h3');
  let around = row;
  do {
    const before = around.previousElementSibling;
    around = around.parentElement ?? document.body;
    gaps.push([around, before]);
  } while (!isNamed(around) && around !== document.body);
  const again = findAgain(
    control,
    gaps.map(([place]) => place),
  );
  const way = (): HTMLElement | undefined => {
    const found = again();
    // The area may become visible in a moment, so wait.
    if (found || (around.isConnected && !isInUse(around))) return found;
    stray = { way, moves: userMoves() };
    const next = gaps
      .filter(([place]) => place.isConnected)
      .map(([place, before]) => nextIn(place, before));
    return next.find((one) => !!one) ?? titleIn(around) ?? entryInFront();
  };
  latest = { control, way };
  return way;
}

function nextIn(place: Element, before: Element | null): HTMLElement | undefined {
  const isNext = (one: Element) =>
    !before?.isConnected || (isBefore(before, one) && !before.contains(one));
  const buttons = buttonsIn(place);
  return buttons.find(isNext) ?? buttons.find((one) => before?.contains(one));
}

function entryInFront(): HTMLElement | undefined {
  const front = opened.filter(({ place }) => isInUse(place)).at(-1)?.place ?? frontPage();
  return front && entryOf(front);
}
