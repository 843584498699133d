/*
 * The paper that plans are laid out on. All lengths are points, which the screen draws as pixels.
 */

export interface Size {
  width: number;
  height: number;
}

const PAGES = {
  landscape: { width: 842, height: 596 },
  portrait: { width: 596, height: 842 },
};
export const PAGE_MARGIN = { top: 15, right: 15, bottom: 35, left: 15 };
export const PADDING = { default: 5, header: 4 };
/** Of every template, whatever width its "Time" column has in print. */
export const TIME_WIDTH = 60;

export function pageSizes(orientation: string): { outerPage: Size; innerPage: Size } {
  const outerPage = PAGES[orientation.toLowerCase() as keyof typeof PAGES] ?? PAGES.landscape;
  const { top, right, bottom, left } = PAGE_MARGIN;
  const innerPage = {
    width: outerPage.width - left - right,
    height: outerPage.height - top - bottom,
  };
  return { outerPage, innerPage };
}
