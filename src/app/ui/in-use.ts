/** Whether it is seen and can be worked with: pages live on under others, and panels lie folded. */
export function isInUse(element: Element): boolean {
  return (
    element.isConnected &&
    element.checkVisibility({ visibilityProperty: true }) &&
    !element.closest('[inert], [aria-hidden="true"], .ion-page-hidden')
  );
}

/** The page that lies in front, of those which the outlets hold. */
export function frontPage(): Element | undefined {
  const pages = document.querySelectorAll('ion-router-outlet > .ion-page');
  return [...pages].filter(isInUse).at(-1);
}

/** What names a page or a part of it. */
export const headingIn = (place: Element): HTMLElement | undefined =>
  ['h1', 'h2, h3']
    .flatMap((level) => [...place.querySelectorAll<HTMLElement>(level)])
    .find(isInUse);
