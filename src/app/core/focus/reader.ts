import { LAYERS } from '../toolkit/layers';
import { CONTROL, controlsIn, FIELD, frontPage, headingIn, isInUse, PAGES } from './in-use';

/** What the reader came to or pressed last. Not every press gives the focus, as on phones. */
let place: HTMLElement | undefined;
/** What was pressed since then; it may have made way for something else. */
let pressed: HTMLElement | undefined;
/** What was pressed last, and what before that, each with the page that it lies on. */
let presses: { control: HTMLElement; page: Element }[] = [];

/** Has to listen before anybody asks where the reader is. */
export function followReader(): void {
  document.addEventListener('focusin', ({ target }) => {
    // The toolkit has it hold the focus until something in it has it.
    if ((target as Element).matches(LAYERS)) return;
    place = target as HTMLElement;
    pressed = undefined;
  });
  document.addEventListener(
    'click',
    ({ target }) => {
      const control = (target as Element).closest<HTMLElement>(CONTROL);
      const focused = isFocusLost() ? undefined : (document.activeElement as HTMLElement);
      place = control ?? focused;
      pressed = place;
      const press = place && { control: place, page: place.closest(PAGES) ?? document.body };
      presses = press ? [...presses.slice(-1), press] : [];
    },
    { capture: true },
  );
}

export const readersPlace = (): HTMLElement | undefined => place;

/** What has just opened was opened by it. */
export const pressedControl = (): HTMLElement | undefined => pressed;

/**
 * Where the reader goes on when nothing has come of a press, or what came was closed at once: at what was
 * pressed, which may have been drawn anew and left the focus to what lay beside it.
 */
export function pressedAgain(): HTMLElement | undefined {
  const here = presses.filter(({ control, page }) => isInUse(page) && !control.matches(FIELD));
  const found = () => here.map(({ control }) => findAgain(control)());
  if (isFocusLost())
    return found()
      .filter((one) => !!one)
      .at(-1);
  const last = here.find(({ control }) => control === pressed && !control.isConnected);
  const again = findAgain(last?.control)();
  const isThere = again && isAlike(wordsOf(again), wordsOf(document.activeElement!));
  return isThere ? undefined : again;
}

export const isFocusLost = (): boolean =>
  !document.activeElement || document.activeElement === document.body;

/** Leads the reader on, without scrolling; the press that has led there still counts. */
export function lead(to: HTMLElement | undefined): void {
  if (!to) return;
  const before = pressed;
  const inside = to.shadowRoot?.querySelector<HTMLElement>('a, button, input');
  (inside ?? to).focus({ preventScroll: true });
  pressed = before;
}

/** Finds a control again, by what it says: lists are drawn anew while something else is open. */
export function findAgain(control: HTMLElement | undefined): () => HTMLElement | undefined {
  if (!control) return () => undefined;
  const words = wordsOf(control);
  const itself = () => (isInUse(control) ? control : undefined);
  if (!words) return itself;
  const find = (isSame: (text: string) => boolean) =>
    [control, ...document.querySelectorAll<HTMLElement>(CONTROL)].find(
      (one) => isSame(wordsOf(one)) && isInUse(one),
    );
  // Its own words may have changed: what was new has been read.
  return () => find((text) => text === words) ?? find((text) => isAlike(text, words)) ?? itself();
}

/** A card may count one more view by now. */
export const isAlike = (one: string, other: string): boolean =>
  withoutNumbers(one) === withoutNumbers(other);

const withoutNumbers = (text: string): string => text.replace(/\d+/g, '');

export const wordsOf = (control: Element): string =>
  control.ariaLabel ?? control.textContent.trim();

/** What the reader goes on from in a page, dialog or menu: its heading, or else its first control. */
export const entryOf = (around: Element): HTMLElement | undefined =>
  titleIn(around) ?? buttonsIn(around)[0];

/** What says where one is: the heading, or the chosen one of the tabs above it. */
export function titleIn(around: Element): HTMLElement | undefined {
  const heading = headingIn(around);
  const tab = [...around.querySelectorAll<HTMLElement>('[aria-selected="true"]')].find(isInUse);
  // Below the tabs a heading names an entry, whose control the next key would miss.
  if (tab && (!heading || isBefore(tab, heading))) return tab;
  if (heading) heading.tabIndex = -1;
  return heading;
}

export const isBefore = (one: Element, other: Element): boolean =>
  !!(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING);

/** A field would bring up a phone's keyboard. */
export const buttonsIn = (around: Element): HTMLElement[] =>
  controlsIn(around).filter((control) => !control.matches(FIELD));

/** Past the bars and menus, which stand on every page. */
export function skipToContent(): void {
  const page = frontPage();
  if (page) lead(entryOf(page));
}
