/** Elements that the user can reach with the keyboard. */
export const CONTROL =
  'a[href], button:enabled, input:enabled, textarea:enabled, select:enabled, [contenteditable="true"], iframe, ion-item-option, [tabindex]:not([tabindex="-1"], ion-menu)';

/**
 * Whether the element is laid out on the page in front, even in a folded column. Pages under others
 * stay in the document.
 */
const isLaidOut = (element: Element): boolean =>
  element.checkVisibility() && !element.closest('.ion-page-hidden');

/**
 * Returns the matching elements of the page in front, because hidden pages have the same headers
 * and buttons.
 */
export const findInFront = (selector: string): HTMLElement[] =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter(isLaidOut);

/** One option under two names: Chrome before version 121 only knows the second. */
const VISIBLE = { visibilityProperty: true, checkVisibilityCSS: true };

/** Whether the element is visible, even if a dialog covers it. */
export const isShown = (element: Element): boolean =>
  isLaidOut(element) && element.checkVisibility(VISIBLE);

/** Elements that the user types in. */
export const FIELD = 'input, textarea, [contenteditable="true"]';

/**
 * Returns the field that the user types in. Whatever opens by itself must not take the focus from
 * it.
 */
export function focusedField(): HTMLElement | undefined {
  const focused = document.activeElement as HTMLElement | null;
  return focused?.matches(FIELD) ? focused : undefined;
}

/** Whether the element is visible and can be used. */
export const isUsable = (element: Element): boolean =>
  isShown(element) && !element.closest('[inert], [aria-hidden="true"]');

/** Returns the page in front. Pages that only contain other pages don't count. */
export function frontPage(isWanted = isUsable): Element | undefined {
  const pages = document.querySelectorAll(
    'ion-router-outlet > .ion-page:not(:has(ion-router-outlet))',
  );
  return [...pages].filter(isWanted).at(-1);
}

/** Elements that open and close as a whole. The code that closes one also returns the focus. */
export const PAGES = '.ion-page, [data-opened]';

/** Returns the heading of a page, or of a part of it. */
export const headingIn = (element: Element, isWanted = isUsable): HTMLElement | undefined =>
  ['h1', 'h2, h3']
    .flatMap((level) => [...element.querySelectorAll<HTMLElement>(level)])
    .find(isWanted);

export const controlsIn = (element: Element): HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>(CONTROL)].filter(isUsable);
