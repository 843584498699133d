/** Whether it is seen, if only below a dialog. */
export const isShown = (element: Element): boolean =>
  element.isConnected &&
  element.checkVisibility({ visibilityProperty: true }) &&
  !element.closest('.ion-page-hidden');

/** Whether it is seen and can be worked with: pages live on under others, and panels lie folded. */
export const isInUse = (element: Element): boolean =>
  isShown(element) && !element.closest('[inert], [aria-hidden="true"]');

/** The page that lies in front, of those which the outlets hold. */
export function frontPage(isThere = isInUse): Element | undefined {
  const pages = document.querySelectorAll('ion-router-outlet > .ion-page');
  return [...pages].filter(isThere).at(-1);
}

/** What names a page or a part of it. */
export const headingIn = (place: Element, isThere = isInUse): HTMLElement | undefined =>
  ['h1', 'h2, h3']
    .flatMap((level) => [...place.querySelectorAll<HTMLElement>(level)])
    .find(isThere);
