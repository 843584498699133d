import { CONTROL, controlsIn, frontPage, headingIn, isInUse } from './in-use';

/** What lies over the page; when it goes, the keys go on where they were before. */
const LAYERS = 'ion-modal, ion-popover, ion-alert, ion-action-sheet, ion-loading, ion-menu';
/** How far the ring around a focused element reaches; px. */
const RING = 5;
/** How often it is looked whether somebody has lost the focus; ms. */
const LOOK = 100;
/** For so many looks the page may take its time to give the focus back itself. */
const PATIENCE = 15;
/** What was opened on a stack waits for the focus. */
const HASTE = 3;

/** By then a page that was opened has its heading; ms. */
const ARRIVAL = 3000;

/** Where an element stood, from the inside out. */
interface Level {
  child: Element;
  parent: Element;
  before: Element | null;
  known: Set<Element>;
}

/** An element that had the focus, and where the focus was before its layer opened. */
interface Place {
  element: HTMLElement;
  levels: Level[];
  page: Element | undefined;
  layer: Element | null;
  opener: Place | undefined;
}

/**
 * Hands the focus on when the pressed control is disabled, replaced or removed: else the next key would
 * begin at the top of the page, and a screen reader would fall silent. It goes to the heading of what has
 * come in its place, to the row that follows, or back to where a dialog was opened. Only for who works by
 * keys: a finger needs no focus.
 */
export function keepFocus(page: Document = document): void {
  let last: Place | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;
  let isLeaving = false;
  let lostLooks = 0;
  /** Else somebody has taken the focus from it on purpose. */
  let wasGone = false;
  /** What was opened on a stack, whose move takes the focus from the pressed card. */
  let opened: { page: Element; until: number } | undefined;

  const look = () => {
    const isLost = !page.activeElement || page.activeElement === page.body;
    if (isLost && last && !hasStayed(last.element)) wasGone = true;
    lostLooks = isLost ? lostLooks + 1 : 0;
    const isOpened = opened && isInUse(opened.page);
    // What the app does itself comes first.
    if (lostLooks > (isOpened ? HASTE : PATIENCE) && last) {
      const front = frontPage();
      if (isLeaving) last = undefined;
      else if (opened && isOpened) {
        const isLate = performance.now() > opened.until;
        if (isLate || headingIn(opened.page)) entry(opened.page, false)?.focus();
        if (isLate) opened = undefined;
      } else if (front && front !== last.page && !last.layer) entry(front, false)?.focus();
      else if (wasGone) successor(last)?.focus();
    }
  };
  page.addEventListener('focusin', ({ target }) => {
    if (!timer || !(target instanceof HTMLElement)) return;
    last = placeOf(target, last);
    wasGone = false;
    opened = undefined;
    if (isCutOff(target)) target.dataset['ring'] = 'inside';
    else delete target.dataset['ring'];
  });
  const listen = { capture: true, passive: true };
  page.addEventListener(
    'ionNavDidChange',
    ({ target }) => {
      const stack = target as Element;
      // What lies in a panel beside the page has opened by itself.
      const isOpen = stack.childElementCount > 1 && !stack.closest('ion-menu');
      const top = isOpen && stack.lastElementChild;
      opened = top ? { page: top, until: performance.now() + ARRIVAL } : undefined;
    },
    listen,
  );
  page.addEventListener(
    'keydown',
    ({ key }) => {
      // From the last control Tab leads out of the page.
      isLeaving = key === 'Tab';
      const focused = page.activeElement;
      if (focused instanceof HTMLElement && focused !== page.body) last = placeOf(focused, last);
      timer ??= setInterval(look, LOOK);
      page.documentElement.dataset['keys'] = '';
    },
    listen,
  );
  page.addEventListener(
    'pointerdown',
    () => {
      clearInterval(timer);
      delete page.documentElement.dataset['keys'];
      timer = last = undefined;
    },
    listen,
  );
}

/** A heading, which had the focus only by being given it, can have it again. */
const hasStayed = (element: HTMLElement) =>
  canHave(element) || (isInUse(element) && element.matches('[tabindex]:not(:disabled)'));

const canHave = (element: Element) => element.matches(CONTROL) && isInUse(element);

/** Whether a ring around it would not be seen whole. */
function isCutOff(element: Element): boolean {
  const ring = element.getBoundingClientRect();
  const cuts = ({ top, left, right, bottom }: Pick<DOMRect, 'top' | 'left' | 'right' | 'bottom'>) =>
    ring.top - RING < top ||
    ring.left - RING < left ||
    ring.right + RING > right ||
    ring.bottom + RING > bottom;
  if (cuts({ top: 0, left: 0, right: innerWidth, bottom: innerHeight })) return true;
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (getComputedStyle(around).overflow !== 'visible' && cuts(around.getBoundingClientRect())) {
      return true;
    }
  }
  return false;
}

function placeOf(element: HTMLElement, last: Place | undefined): Place {
  const layer = element.closest(LAYERS);
  const page = frontPage();
  const levels: Level[] = [];
  let child: Element = element;
  // What lies around the page or the layer has not taken the place of anything in it.
  while (child.parentElement && child !== layer && !(page && child.contains(page))) {
    const parent = child.parentElement;
    const before = child.previousElementSibling;
    levels.push({ child, parent, before, known: new Set(parent.children) });
    child = parent;
  }
  return { element, levels, page, layer, opener: layer ? openerOf(layer, last) : undefined };
}

/** What had the focus before the layer opened; another one may have lain over it meanwhile. */
function openerOf(layer: Element, last: Place | undefined): Place | undefined {
  for (let one = last; one; one = one.opener) if (one.layer === layer) return one.opener;
  return last;
}

function successor({ element, levels, layer, opener }: Place): HTMLElement | undefined {
  if (hasStayed(element)) return element;
  if (layer && !isInUse(layer)) return opener && successor(opener);
  for (const { child, parent, before, known } of levels) {
    if (!isInUse(parent)) continue;
    const siblings = [...parent.children];
    const start = before?.parentElement === parent ? siblings.indexOf(before) + 1 : 0;
    const after = siblings.slice(start);
    const around = [...after, ...siblings.slice(0, start).reverse()];
    for (const one of around) {
      const found = one !== child && isInUse(one) && entry(one, known.has(one));
      if (found) return found;
    }
  }
  const around = layer ?? frontPage();
  return around && entry(around, false);
}

/** Into something new by its heading, into what was there before by its first control. */
function entry(place: Element, isKnown: boolean): HTMLElement | undefined {
  const heading = isKnown && !place.matches('.ion-page') ? undefined : headingIn(place);
  const tab = [...place.querySelectorAll<HTMLElement>('[aria-selected="true"]')].find(isInUse);
  // Below the tabs a heading names an entry, whose control the next key would miss.
  if (tab && heading && tab.compareDocumentPosition(heading) & Node.DOCUMENT_POSITION_FOLLOWING) {
    return tab;
  }
  if (heading) {
    heading.tabIndex = -1;
    return heading;
  }
  if (canHave(place)) return place as HTMLElement;
  return controlsIn(place)[0];
}

/** To the heading of the page in front, or to the first thing on it that can be used. */
export function skipToContent(): void {
  const page = frontPage();
  if (page) entry(page, false)?.focus();
}
