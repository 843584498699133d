import { LAYERS } from '../ionic/layers';
import { CONTROL, controlsIn, FIELD, frontPage, headingIn, isUsable } from './in-use';

/**
 * The element that the user focused or pressed last. A press does not always move the focus, for
 * example on phones.
 */
let lastUsed: HTMLElement | undefined;
/** Whether the user has pressed it, and nothing has opened since. */
let isPressed = false;
let moves = 0;
let isMovedByApp = false;

/** Adds the listeners that the other functions here depend on. */
export function trackLastUsedElement(): void {
  document.addEventListener('focusin', ({ target }) => {
    // A dialog itself has the focus only until something inside takes it.
    if ((target as Element).matches(LAYERS)) return;
    lastUsed = target as HTMLElement;
    if (isMovedByApp) return;
    isPressed = false;
    moves++;
  });
  document.addEventListener(
    'click',
    ({ target }) => {
      const control = (target as Element).closest<HTMLElement>(CONTROL);
      lastUsed = control ?? (isFocusLost() ? undefined : (document.activeElement as HTMLElement));
      // Pressing a field opens nothing.
      isPressed = !!control && !control.matches(FIELD);
      if (control) moves++;
    },
    { capture: true },
  );
}

export const lastUsedElement = (): HTMLElement | undefined => lastUsed;

/** How often the user has gone to another element. */
export const userMoves = (): number => moves;

/** Returns whether the user's last press opened this. A press counts only once. */
export function takePress(): boolean {
  const wasPressed = isPressed;
  isPressed = false;
  return wasPressed;
}

/** Lets the user's last press count again, if what it has opened leads on to another page. */
export const renewPress = (): void => void (isPressed = true);

/** Call this with the opener after the element around the last used one has closed. */
export const setLastUsedElement = (opener: HTMLElement | undefined): void =>
  void (lastUsed = opener ?? lastUsed);

export const isFocusLost = (): boolean =>
  !document.activeElement || document.activeElement === document.body;

/**
 * Moves the focus without scrolling. This doesn't count as a move of the user, and their last press
 * still counts.
 */
export function moveFocus(to: HTMLElement | undefined): void {
  if (!to) return;
  isMovedByApp = true;
  const inside = to.shadowRoot?.querySelector<HTMLElement>('a, button, input');
  (inside ?? to).focus({ preventScroll: true });
  isMovedByApp = false;
}

/**
 * Keeps Ionic from moving the focus right after the current event. It ends before the user can
 * press anything, so it never undoes a move of theirs.
 */
export async function refuseFocus(): Promise<void> {
  const refuse = (event: Event) => {
    if (isMovedByApp) return;
    event.stopImmediatePropagation();
    if (event.type === 'focus') (event.target as HTMLElement).blur();
  };
  const eventTypes = ['focus', 'focusin'];
  for (const eventType of eventTypes) addEventListener(eventType, refuse, { capture: true });
  // Ionic first awaits a few promises.
  for (let step = 0; step < 50; step++) await undefined;
  for (const eventType of eventTypes) removeEventListener(eventType, refuse, { capture: true });
}

/**
 * Returns a function that finds a control again by its text, because lists are drawn again while
 * something else is open.
 */
export function findAgain(
  control: HTMLElement | undefined,
  containers: ParentNode[] = [],
): () => HTMLElement | undefined {
  if (!control) return () => undefined;
  const label = labelOf(control);
  const controls = (container: ParentNode) => [...container.querySelectorAll<HTMLElement>(CONTROL)];
  const itself = () => (isUsable(control) ? control : undefined);
  const find = (isSame: (text: string) => boolean) =>
    [control, ...[...containers, document].flatMap(controls)].find(
      (one) => isSame(labelOf(one)) && isUsable(one),
    );
  // The number in a control's text may have changed, for example after the user read new entries.
  const named = () => find((text) => text === label) ?? find((text) => isAlike(text, label));
  return () => {
    const found = (label ? named() : undefined) ?? itself();
    // A disabled button can't take the focus, and its namesake in another row must not.
    return found?.matches(':disabled') ? undefined : found;
  };
}

/** Whether two texts differ only in their numbers, such as a count of views. */
export const isAlike = (one: string, other: string): boolean =>
  withoutNumbers(one) === withoutNumbers(other);

const withoutNumbers = (text: string): string => text.replace(/\d+/g, '');

export const labelOf = (control: Element): string =>
  control.ariaLabel ?? control.textContent.trim();

/**
 * Returns the element to focus when entering a page, dialog or menu: its heading, or else its first
 * control.
 */
export const entryOf = (container: Element): HTMLElement | undefined =>
  titleIn(container) ?? buttonsIn(container)[0];

/** Returns the heading of an element, or the selected tab above that. */
export function titleIn(container: Element): HTMLElement | undefined {
  const heading = headingIn(container);
  const tab = [...container.querySelectorAll<HTMLElement>('[aria-selected="true"]')].find(isUsable);
  // A heading below the tabs belongs to an entry. From there, the next press of Tab would skip the
  // entry's control.
  if (tab && (!heading || isBefore(tab, heading))) return tab;
  if (heading) heading.tabIndex = -1;
  return heading;
}

export const isBefore = (one: Element, other: Element): boolean =>
  !!(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING);

/** Leaves out text fields, because they would open a phone's keyboard. */
export const buttonsIn = (container: Element): HTMLElement[] =>
  controlsIn(container).filter((control) => !control.matches(FIELD));

/** Moves the focus past the bars and menus that are on every page. */
export function skipToContent(): void {
  const page = frontPage();
  if (page) moveFocus(entryOf(page));
}
