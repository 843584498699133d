/** What the keys can come to. */
export const CONTROL =
  'a[href], button:enabled, input:enabled, textarea:enabled, select:enabled, [contenteditable="true"], iframe, ion-item-option, [tabindex]:not([tabindex="-1"], ion-menu)';

/** Whether it has a place on a page in front, be it in a folded column: pages live on under others. */
const isLaidOut = (element: Element): boolean =>
  element.checkVisibility() && !element.closest('.ion-page-hidden');

/** The elements of that selector in front: headers, stacks and their buttons exist several times. */
export const findInFront = (selector: string): HTMLElement[] =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter(isLaidOut);

/** Whether it is seen, if only below a dialog. */
export const isShown = (element: Element): boolean =>
  isLaidOut(element) && element.checkVisibility({ visibilityProperty: true });

/** What the user types in. */
export const FIELD = 'input, textarea, [contenteditable="true"]';

/** The field that the user types in: what opens by itself must not take the focus from it. */
export function fieldInUse(): HTMLElement | undefined {
  const focused = document.activeElement as HTMLElement | null;
  return focused?.matches(FIELD) ? focused : undefined;
}

/** Whether it is seen and can be worked with. */
export const isInUse = (element: Element): boolean =>
  isShown(element) && !element.closest('[inert], [aria-hidden="true"]');

/** The page that lies in front, of those which the outlets hold; one that only holds pages is none. */
export function frontPage(isThere = isInUse): Element | undefined {
  const pages = document.querySelectorAll(
    'ion-router-outlet > .ion-page:not(:has(ion-router-outlet))',
  );
  return [...pages].filter(isThere).at(-1);
}

/** What opens and closes as a whole: whoever closes it leads the reader back. */
export const PAGES = '.ion-page, [data-opened]';

/** What names a page or a part of it. */
export const headingIn = (place: Element, isThere = isInUse): HTMLElement | undefined =>
  ['h1', 'h2, h3']
    .flatMap((level) => [...place.querySelectorAll<HTMLElement>(level)])
    .find(isThere);

export const controlsIn = (place: Element): HTMLElement[] =>
  [...place.querySelectorAll<HTMLElement>(CONTROL)].filter(isInUse);
