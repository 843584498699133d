import { LAYERS } from '../toolkit/layers';
import { CONTROL, controlsIn, FIELD, frontPage, headingIn, isInUse } from './in-use';

/** What the reader came to or pressed last. Not every press gives the focus, as on phones. */
let place: HTMLElement | undefined;
/** Whether it was pressed, and nothing has come of that yet. */
let isPressed = false;
let moves = 0;
let isLed = false;

/** Has to listen before anybody asks where the reader is. */
export function followReader(): void {
  document.addEventListener('focusin', ({ target }) => {
    // The toolkit has it hold the focus until something in it has it.
    if ((target as Element).matches(LAYERS)) return;
    place = target as HTMLElement;
    if (isLed) return;
    isPressed = false;
    moves++;
  });
  document.addEventListener(
    'click',
    ({ target }) => {
      const control = (target as Element).closest<HTMLElement>(CONTROL);
      place = control ?? (isFocusLost() ? undefined : (document.activeElement as HTMLElement));
      // Whoever goes to a field opens nothing.
      isPressed = !!control && !control.matches(FIELD);
      if (control) moves++;
    },
    { capture: true },
  );
}

export const readersPlace = (): HTMLElement | undefined => place;

/** How often the reader has gone elsewhere. */
export const movesOfReader = (): number => moves;

/** Whether something was opened by a press, which opens nothing more then. */
export function takePress(): boolean {
  const wasPressed = isPressed;
  isPressed = false;
  return wasPressed;
}

/** What the reader was in has closed. */
export const leaveFor = (opener: HTMLElement | undefined): void => void (place = opener ?? place);

export const isFocusLost = (): boolean =>
  !document.activeElement || document.activeElement === document.body;

/** Leads the reader on, without scrolling; the press that has led there still counts. */
export function lead(to: HTMLElement | undefined): void {
  if (!to) return;
  isLed = true;
  const inside = to.shadowRoot?.querySelector<HTMLElement>('a, button, input');
  (inside ?? to).focus({ preventScroll: true });
  isLed = false;
}

/** Finds a control again, by what it says: lists are drawn anew while something else is open. */
export function findAgain(
  control: HTMLElement | undefined,
  around: ParentNode[] = [],
): () => HTMLElement | undefined {
  if (!control) return () => undefined;
  const words = wordsOf(control);
  const controls = (place: ParentNode) => [...place.querySelectorAll<HTMLElement>(CONTROL)];
  const itself = () => (isInUse(control) ? control : undefined);
  if (!words) return itself;
  const find = (isSame: (text: string) => boolean) =>
    [control, ...[...around, document].flatMap(controls)].find(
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
