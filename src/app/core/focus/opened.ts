import { DestroyRef, ElementRef, inject } from '@angular/core';
import { painted } from '../pause';
import { fieldInUse, frontPage, isInUse, PAGES } from './in-use';
import {
  buttonsIn,
  entryOf,
  findAgain,
  isBefore,
  isFocusLost,
  lead,
  leaveFor,
  movesOfReader,
  readersPlace,
  takePress,
  titleIn,
} from './reader';

/** Finds the place where the reader goes on, once it is there. */
type Way = () => HTMLElement | undefined;

/** An item, page, dialog, menu or panel, and what has opened it. */
interface Opened {
  place: HTMLElement;
  opener: HTMLElement | undefined;
  back: Way;
}

/** What is open, in the order in which it was opened. */
let opened: Opened[] = [];
/** Where the reader is being led, until it stands there. */
let journey: { to: HTMLElement | undefined; moves: number; isOver: () => void } | undefined;
/** The way to where the reader was, who has been led to what lies beside it. */
let stray: { way: Way; moves: number } | undefined;

/** A long list finds its rows anew within some frames; ms. */
const REDRAWN = 300;
/** What lets something be seen, or be worked with. */
const SIGNS = ['aria-hidden', 'class', 'hidden', 'inert'];

export const isOpen = (place: Element): boolean => opened.some((one) => one.place === place);

/**
 * To be told in the tick in which something opens, or gives its place to the next of its kind. It holds
 * the focus itself until its heading stands there. What opens by itself is in nobody's way, and not told.
 */
export function hasOpened(place: HTMLElement): void {
  const before = opened.find((one) => one.place === place);
  const isPressed = takePress();
  const opener = readersPlace();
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

/** For a component that is built when it opens, and gone when it is closed. */
export function openWithHost(): HTMLElement {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  host.dataset['opened'] = '';
  hasOpened(host);
  // The templates around it are still at work then.
  inject(DestroyRef).onDestroy(() => queueMicrotask(() => hasClosed(host)));
  return host;
}

/** All that was open in that place is closed; whoever was inside goes on at what has opened it. */
export function hasClosed(area: Element, way = entryInFront): void {
  const closed = opened.filter(({ place }) => area.contains(place));
  const [first] = closed;
  opened = opened.filter((one) => !closed.includes(one));
  for (const one of opened) {
    if (one.opener && area.contains(one.opener)) Object.assign(one, first, { place: one.place });
  }
  // What has opened meanwhile has the reader.
  const next = journey?.moves === movesOfReader() ? journey.to : undefined;
  if (next && !area.contains(next)) return;
  // Its heading may still come, and would take the focus into what is closed.
  if (next) journey?.isOver();
  const place = isFocusLost() ? readersPlace() : document.activeElement;
  // Some editors take their field down themselves.
  const isLost = !place?.isConnected || !!place.closest('[data-leads-out]');
  if (!area.contains(place ?? null) && !(first && isLost)) return;
  leaveFor(first?.opener);
  goTo(first?.back ?? way);
}

/** Leads into what has opened: whoever pressed for it, or has lost their place. */
export function enter(place: HTMLElement, isPressed: boolean, way: Way): void {
  // The first page is read anyway.
  if (!readersPlace()) return;
  place.tabIndex = -1;
  goTo(way, place, isPressed);
}

/** Nothing more comes of what has opened: without a heading it begins at its first control. */
export function hasArrived(place: HTMLElement): void {
  if (journey?.to === place) goTo(() => entryOf(place), place);
}

/** Leads the reader there once it is there, unless they go elsewhere meanwhile. */
export function goTo(way: Way, to?: HTMLElement, isPressed = true): void {
  journey?.isOver();
  const moves = movesOfReader();
  const watch = () =>
    changes.observe(document.body, { subtree: true, childList: true, attributeFilter: SIGNS });
  // What is seen is asked once it is drawn: amid the work the whole page would be laid out for it.
  const changes = new MutationObserver(async () => {
    changes.disconnect();
    await painted();
    if (journey?.isOver !== isOver) return;
    watch();
    look();
  });
  const isOver = () => {
    changes.disconnect();
    journey = undefined;
  };
  const look = () => {
    // The reader has gone elsewhere, or into a field that waited for them.
    if (movesOfReader() !== moves || to?.contains(fieldInUse() ?? null)) return isOver();
    const isHere = document.activeElement === to;
    if (!isPressed && !isHere && !isFocusLost()) return;
    const found = way();
    if (found) isOver();
    if (found || (to && !isHere && isInUse(to))) lead(found ?? to);
    if (stray) setTimeout(() => isStray() && lead(stray?.way()), REDRAWN);
  };
  journey = { to, moves, isOver };
  stray = undefined;
  watch();
  look();
}

const isStray = (): boolean => stray?.moves === movesOfReader();

/** For a reader whose place has gone, unless somebody knows a better one. */
export function goOn(way: Way): void {
  if (isFocusLost() && journey?.moves !== movesOfReader()) goTo(way);
}

/** To a control, or else to the next one in its row, or to the heading above them. */
export function wayBackTo(
  control: HTMLElement | undefined,
  row: Element | undefined = control,
): Way {
  if (!control || !row) return entryInFront;
  if (stray && isStray()) return stray.way;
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
    // What lies there may still be on its way into use.
    if (found || (around.isConnected && !isInUse(around))) return found;
    stray = { way, moves: movesOfReader() };
    const next = gaps
      .filter(([place]) => place.isConnected)
      .map(([place, before]) => nextIn(place, before));
    return next.find((one) => !!one) ?? titleIn(around) ?? entryInFront();
  };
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
