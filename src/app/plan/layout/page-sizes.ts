/* The paper sizes for plans. All lengths are points; the screen draws a point as a pixel. */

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
/** Width of the time column, on the screen and in print. The templates' own widths don't count. */
export const TIME_WIDTH = 60;
/** If there is less room than this beside a column's drawings, the text is below them. */
export const TEXT_WIDTH = 90;

export function pageSizes(orientation: string): { outerPage: Size; innerPage: Size } {
  const outerPage = PAGES[orientation.toLowerCase() as keyof typeof PAGES] ?? PAGES.landscape;
  const { top, right, bottom, left } = PAGE_MARGIN;
  const innerPage = {
    width: outerPage.width - left - right,
    height: outerPage.height - top - bottom,
  };
  return { outerPage, innerPage };
}
